// Camera and microphone as one stream whose tracks stay the same: recorders give up when a track is exchanged, which
// the other camera, a missing one and a muted microphone would ask of them.
import { Lifetime } from '../eventbus/lifetime';

const WIDTH = 720;
const HEIGHT = 1280;
/** Milliseconds. Browsers tell of no frames while another page covers the preview, or while the app is hidden. */
const UNSEEN_FRAME_EVERY = 60;

export class PublisherMix {
  readonly preview = document.createElement('video');
  readonly output: MediaStream;
  private readonly canvas = document.createElement('canvas');
  private readonly pen = this.canvas.getContext('2d', { alpha: false });
  private readonly audio = new AudioContext();
  private readonly volume = this.audio.createGain();
  private drawnAt = 0;
  private microphone: { track: MediaStreamTrack; source: MediaStreamAudioSourceNode } | null = null;
  private readonly life = new Lifetime();
  private readonly rolling = new Lifetime();

  constructor() {
    const { preview, canvas, audio, volume } = this;
    preview.muted = true;
    preview.autoplay = true;
    preview.playsInline = true;
    preview.disablePictureInPicture = true;
    canvas.width = WIDTH;
    canvas.height = HEIGHT;
    const sound = audio.createMediaStreamDestination();
    volume.connect(sound);
    this.output = new MediaStream([...canvas.captureStream().getTracks(), ...sound.stream.getTracks()]);
    // Phones stop both while the app is out of sight.
    this.life.listen(document, 'visibilitychange', () => {
      void audio.resume();
      if (preview.srcObject) preview.play().catch(() => {});
    });
  }

  show(stream: MediaStream | null): void {
    this.preview.srcObject = stream;
    const track = stream?.getAudioTracks()[0];
    if (track === this.microphone?.track) return;
    this.microphone?.source.disconnect();
    this.microphone = null;
    if (!track) return;
    const source = this.audio.createMediaStreamSource(new MediaStream([track]));
    source.connect(this.volume);
    this.microphone = { track, source };
    void this.audio.resume();
  }

  /** While nobody takes the picture, mixing it would only warm the phone. */
  roll(isRolling: boolean): void {
    this.rolling.end();
    if (!isRolling) return;
    this.draw();
    this.drawNext();
    this.rolling.every(UNSEEN_FRAME_EVERY, () => {
      if (performance.now() - this.drawnAt > 2 * UNSEEN_FRAME_EVERY) this.draw();
    });
  }

  setSound(isOn: boolean): void {
    this.volume.gain.value = isOn ? 1 : 0;
  }

  dispose(): void {
    this.life.end();
    this.rolling.end();
    for (const track of this.output.getTracks()) track.stop();
    void this.audio.close();
    this.preview.remove();
  }

  private drawNext(): void {
    // Older browsers leave it to the timer.
    if (!('requestVideoFrameCallback' in this.preview)) return;
    const frame = this.preview.requestVideoFrameCallback(() => {
      this.draw();
      end();
      this.drawNext();
    });
    const end = this.rolling.add(() => this.preview.cancelVideoFrameCallback(frame));
  }

  /** Upright and without borders, whatever the camera's form. */
  private draw(): void {
    const { videoWidth, videoHeight } = this.preview;
    if (videoWidth === 0) return;
    this.drawnAt = performance.now();
    const scale = Math.max(WIDTH / videoWidth, HEIGHT / videoHeight);
    const [width, height] = [videoWidth * scale, videoHeight * scale];
    this.pen?.drawImage(this.preview, (WIDTH - width) / 2, (HEIGHT - height) / 2, width, height);
  }
}
