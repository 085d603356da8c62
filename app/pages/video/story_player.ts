// The one player of a page with short videos: whose video it plays, and the next one fetched ahead.
import { makeAutoObservable, observableRef, reaction, runInAction } from 'mobx';
import type { Video } from '../../model/video';
import { network } from '../../platform/network';
import { VideoPlayer } from '../../platform/video_player';
import { type PageEntry, CustomRoute, pageStack } from '../../routers/page_stack';
import { getMP4Str } from '../../utils/video_address';
import { FullVideoPage2 } from './pages';

/** The host signs addresses for a while only. */
const ADDRESS_KEPT = 5 * 60_000;
/** A video that was stopped so near (s) to its end begins anew. */
const END = 1;

export class StoryPlayer {
  /** Whose video it plays, or is about to. */
  video: Video | null = null;
  /** It is seen on the landscape page for now. */
  isLent = false;
  /** False while paused, also by who can't be seen. */
  #wantsToPlay = false;
  /** Of videos seen or expected; one that comes again then plays from what the browser has kept. */
  readonly #addresses = new Map<string, { address: string; until: number }>();
  #expected = '';
  /** The one that was shown last, and where it goes on after a stop. */
  #latest = { id: '', from: 0 };

  constructor(
    readonly player = new VideoPlayer(),
    readonly sign = getMP4Str,
  ) {
    makeAutoObservable(this, { player: false, sign: false, video: observableRef }, { autoBind: true });
  }

  // What the controls over it ask for.
  get isPlaying(): boolean {
    return this.player.isPlaying;
  }
  get currentPosition(): number {
    return this.player.currentPosition;
  }
  get duration(): number {
    return this.player.duration;
  }
  seekTo(seconds: number): void {
    this.player.seekTo(seconds);
  }

  /** Plays from now on this one, from its beginning or from where it was stopped. */
  async show(video: Video, from = this.#latest.id === video.id ? this.#latest.from : 0): Promise<void> {
    this.#latest = { id: video.id, from };
    this.video = video;
    this.#wantsToPlay = true;
    let address = this.knownAddress(video);
    if (!address) {
      this.player.clear();
      address = await this.findAddress(video);
      // Another one was asked for meanwhile, or none any more.
      if (this.video !== video) return;
    }
    this.player.setSource(address);
    if (from > 0) this.player.seekTo(from);
    if (!this.#wantsToPlay) this.player.pause();
  }

  /** Will probably be shown next. */
  async expect(video: Video): Promise<void> {
    if (this.#expected === video.id) return;
    this.#expected = video.id;
    const address = this.knownAddress(video) ?? (await this.findAddress(video));
    if (this.#expected === video.id) this.player.fetchAhead(address);
  }

  private knownAddress({ id }: Video): string | undefined {
    const known = this.#addresses.get(id);
    return known && Date.now() < known.until ? known.address : undefined;
  }

  private async findAddress({ id, video }: Video): Promise<string> {
    const address = await this.sign(video);
    this.#addresses.set(id, { address, until: Date.now() + ADDRESS_KEPT });
    return address;
  }

  /** None any more. */
  stop(): void {
    if (!this.video) return;
    const { hasPicture, currentPosition, duration } = this.player;
    // Otherwise it hadn't begun yet.
    if (hasPicture) this.#latest.from = currentPosition < duration - END ? currentPosition : 0;
    this.video = null;
    this.#wantsToPlay = false;
    this.player.clear();
  }

  pause(): void {
    this.#wantsToPlay = false;
    this.player.pause();
  }

  play(): void {
    this.#wantsToPlay = true;
    if (this.player.isBroken) void this.tryAgain();
    else this.player.play();
  }

  /** From where it broke off. */
  private async tryAgain(): Promise<void> {
    const { video, currentPosition } = this;
    if (!video) return;
    this.#addresses.delete(video.id);
    await this.show(video, currentPosition);
  }

  /** What broke off for want of a network. */
  resume(): void {
    if (this.#wantsToPlay && this.player.isBroken) void this.tryAgain();
  }

  playOrPause(): void {
    if (this.player.isPlaying) this.pause();
    else this.play();
  }

  /** On its side, without a break. */
  openFullScreen(): void {
    if (!this.video) return;
    this.isLent = true;
    const page = pageStack.push(CustomRoute(FullVideoPage2, { stories: this, video: this.video }));
    void page.closed.then(() => runInAction(() => (this.isLent = false)));
  }

  /** Other pages lie over this one: what plays here is neither seen nor heard. */
  isUnder(page: PageEntry): boolean {
    return page.isCovered && !this.isLent;
  }

  /** Pauses for as long as other pages lie over this one, and goes on when the network returns. */
  restUnder(page: PageEntry): () => void {
    const endWaiting = network.onReturn(this.resume);
    const endResting = this.restWhile(() => this.isUnder(page));
    return () => {
      endWaiting();
      endResting();
    };
  }

  /** Goes on afterwards, if it was playing. */
  restWhile(isAway: () => boolean): () => void {
    let wasPlaying = false;
    return reaction(isAway, (isResting) => {
      if (isResting) {
        wasPlaying =
          this.#wantsToPlay && (this.player.isPlaying || this.player.isBroken || !this.player.hasPicture);
        this.pause();
      } else if (wasPlaying) this.play();
    });
  }

  dispose(): void {
    this.video = null;
    this.#expected = '';
    this.player.dispose();
  }
}
