// The signed-in user's own videos, by kind and by the state of their review.
import { makeAutoObservable, observable, reaction, runInAction } from 'mobx';
import { Lifetime } from '../../eventbus/lifetime';
import { type Answer, ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { Video } from '../../model/video';
import { network } from '../../platform/network';
import { carryOut } from '../../utils/carry_out';
import { Loaded } from '../../utils/loaded';
import { publishing } from './create/publishing';
import { loadVideoSettings } from './video_settings';
import { videos } from './videos';

export const KINDS = [
  { name: '即刻', type: 1 },
  { name: '视频', type: 2 },
] as const;

export const STATES: readonly { name: string; state: string; verify?: string }[] = [
  { name: '全部', state: 'all' },
  { name: '审核中', state: 'all', verify: '0' },
  { name: '已发布', state: 'true', verify: '1' },
  { name: '已下架', state: 'false', verify: '1' },
  { name: '审核失败', state: 'all', verify: '2' },
];

/** Only videos whose review is over can be deleted. */
const LAST_UNDER_REVIEW = 1;

export class MyCreateListController {
  /** Places in the lists above. */
  siftDataSelect1 = 0;
  siftDataSelect2 = 0;
  /** The choices are shown. */
  sift = true;
  deleteSelect = false;
  readonly ticked = observable.set<string>();
  readonly stories: Loaded<Video[]>;
  readonly #life = new Lifetime();

  constructor() {
    this.stories = new Loaded(() => this.getCreateListData());
    makeAutoObservable(this, { ticked: false, stories: false }, { autoBind: true });
  }

  get canDelete(): boolean {
    return this.siftDataSelect2 > LAST_UNDER_REVIEW && Boolean(this.stories.value?.length);
  }

  /** Ticked, and still there. */
  get chosen(): Video[] {
    return (this.stories.value ?? []).filter(({ id }) => this.ticked.has(id));
  }

  initState(): void {
    void this.stories.load();
    void publishing.restore();
    // Names categories, and who changes a video needs them.
    void loadVideoSettings();
    this.#life.add(network.onReturn(loadVideoSettings));
    this.#life.add(reaction(() => publishing.arrived, this.stories.load));
    this.#life.add(signedIn.onChange(this.stories.loadAnother));
  }

  dispose(): void {
    this.#life.end();
  }

  selectKind(index: number): void {
    this.siftDataSelect1 = index;
    this.ticked.clear();
    void this.stories.loadAnother();
  }

  selectState(index: number): void {
    this.siftDataSelect2 = index;
    this.endDeleting();
    void this.stories.loadAnother();
  }

  toggleSift(): void {
    this.sift = !this.sift;
    this.endDeleting();
  }

  toggleDeleteSelect(): void {
    if (this.deleteSelect) this.endDeleting();
    else this.deleteSelect = true;
  }

  tick({ id }: Video): void {
    if (!this.ticked.delete(id)) this.ticked.add(id);
  }

  async deleteStory(): Promise<void> {
    // A comma stands before each id.
    const id = this.chosen.map((video) => `,${video.id}`).join('');
    const ids = this.chosen.map((video) => video.id);
    const find = async () => {
      const left = await this.getCreateListData();
      if (!left.ok) return left;
      return { ok: true as const, value: !left.value.some((video) => ids.includes(video.id)) || undefined };
    };
    const deletion = ask.delete(ServiceUrl.GET_STORY, { id }, () => true, { ifLost: { find } });
    await carryOut(deletion.then(withOwnWords), () => {
      this.ticked.clear();
      void this.stories.load();
    });
  }

  private endDeleting(): void {
    this.deleteSelect = false;
    this.ticked.clear();
  }

  private async getCreateListData(): Promise<Answer<Video[]>> {
    const { type } = KINDS[this.siftDataSelect1] ?? KINDS[0];
    const { state, verify } = STATES[this.siftDataSelect2] ?? {};
    const fields = { type, userId: signedIn.id, verify, state };
    const stories = await videos.list(ask.get(ServiceUrl.GET_STORY_LIST, fields, rowsOf(Video)));
    // Who changes one sends it again.
    if (stories.ok) runInAction(() => stories.value.forEach((video) => (video.kind = type)));
    return stories;
  }
}

function withOwnWords<T>(answer: Answer<T>): Answer<T> {
  return answer.ok || answer.isLost ? answer : { ok: false, message: '删除失败' };
}
