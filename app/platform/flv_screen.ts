// Shows a live FLV stream in a <video>.
import type Mpegts from 'mpegts.js';
import { reach } from './relay';
import { FlvSilence } from './flv_silence';
import type { Screen, ScreenEvents } from './live_player';
import { StreamLoader } from './stream_loader';

let loading: Promise<typeof Mpegts> | null = null;

function loadLibrary(): Promise<typeof Mpegts> {
  loading ??= import('mpegts.js').then(({ default: mpegts }) => {
    // What goes wrong is mended by the live player.
    mpegts.LoggingControl.enableAll = false;
    return mpegts;
  });
  loading.catch(() => (loading = null));
  return loading;
}

// On its way as soon as a page with a player is.
if (typeof document !== 'undefined') void loadLibrary().catch(() => {});

const LIVE: Mpegts.Config = {
  enableStashBuffer: false,
  liveSync: true,
  liveBufferLatencyChasing: true,
  liveBufferLatencyMaxLatency: 3,
  liveBufferLatencyMinRemain: 0.8,
  autoCleanupSourceBuffer: true,
  // In seconds. Nobody goes back in a live stream.
  autoCleanupMaxBackwardDuration: 20,
  autoCleanupMinBackwardDuration: 10,
};

/** In seconds: two lumps of sound, and some to spare. */
const LATENCY_OF_LUMPS = 6;

/** Two stops within so long (ms) are no single mishap. */
const LUMPS_WITHIN = 30_000;

export class FlvScreen implements Screen {
  readonly element = document.createElement('div');
  private readonly video = document.createElement('video');
  /** Holds the last frame while there is no stream. */
  private readonly still = document.createElement('canvas');
  private player: Mpegts.Player | null = null;
  private serial = 0;
  private events: ScreenEvents | null = null;
  private silence = new FlvSilence();
  /** Where a stream comes in lumps, the picture would stop before each, as long as it hurries to what is live. */
  private keepMore = () => {};
  private waitedAt = -Infinity;
  received = 0;

  constructor() {
    this.video.playsInline = true;
    this.video.disablePictureInPicture = true;
    this.element.append(this.still, this.video);
    this.video.addEventListener('playing', () => this.events?.onPicture());
    this.video.addEventListener('waiting', ({ timeStamp }) => {
      if (this.video.played.length === 0) return;
      if (timeStamp - this.waitedAt < LUMPS_WITHIN) this.keepMore();
      this.waitedAt = timeStamp;
    });
  }

  get frames(): number {
    return this.video.getVideoPlaybackQuality().totalVideoFrames;
  }

  get isStopped(): boolean {
    return this.player !== null && this.video.paused && !this.video.ended;
  }

  start(address: string, events: ScreenEvents): void {
    this.events = events;
    void this.load(address, events, ++this.serial);
  }

  clear(): void {
    this.serial += 1;
    this.events = null;
    if (!this.player) return;
    this.keepFrame();
    this.player.destroy();
    this.player = null;
    this.video.removeAttribute('src');
    this.video.load();
  }

  unmute(): void {
    this.video.muted = false;
  }

  dispose(): void {
    this.clear();
    this.element.remove();
  }

  private async load(address: string, events: ScreenEvents, serial: number): Promise<void> {
    const mpegts = await loadLibrary().catch(() => null);
    if (serial !== this.serial) return;
    if (!mpegts) {
      events.onFailure();
      return;
    }
    const note = (bytes: number) => void (this.received += bytes);
    const nextStore = (config: Mpegts.Config) =>
      (this.keepMore = () => (config.liveSyncMaxLatency = config.liveBufferLatencyMaxLatency));
    const nextSilence = (onLumps: () => void) => (this.silence = new FlvSilence(this.silence, onLumps));
    const customLoader = class extends StreamLoader {
      override note = note;
      constructor(_seeking: unknown, config: Mpegts.Config) {
        super();
        nextStore(config);
        // Any nearer to what is live, one lump of sound wouldn't last until the next.
        this.silence = nextSilence(
          () => (config.liveSyncMaxLatency = config.liveBufferLatencyMaxLatency = LATENCY_OF_LUMPS),
        );
      }
    };
    // Whatever the stream says of its sound, the loader gives it one.
    const source = { type: 'flv', isLive: true, url: reach(address), hasAudio: true };
    const player = mpegts.createPlayer(source, { ...LIVE, customLoader });
    this.player = player;
    player.on(mpegts.Events.ERROR, (_kind, detail) => {
      if (serial === this.serial) events.onFailure(detail === mpegts.ErrorDetails.NETWORK_EXCEPTION);
    });
    player.on(mpegts.Events.LOADING_COMPLETE, () => {
      if (serial === this.serial && this.frames === 0) events.onFailure();
    });
    player.attachMediaElement(this.video);
    player.load();
    try {
      await player.play();
    } catch (fault) {
      const isRefused = fault instanceof DOMException && fault.name === 'NotAllowedError';
      if (!isRefused || serial !== this.serial) return;
      this.video.muted = true;
      events.onSilenced();
      await this.video.play().catch(() => {});
    }
  }

  private keepFrame(): void {
    const { videoWidth, videoHeight } = this.video;
    if (videoWidth === 0) return;
    this.still.width = videoWidth;
    this.still.height = videoHeight;
    this.still.getContext('2d')?.drawImage(this.video, 0, 0);
  }
}
