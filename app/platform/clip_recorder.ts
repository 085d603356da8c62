// Records what a camera shows, with its sound.

/** The first that the browser writes. Those that tell their length and are made by the phone's own chip come first. */
const FORMATS = [
  'video/mp4;codecs=avc1.42E01E,mp4a.40.2',
  'video/mp4;codecs=avc1.42E01E,opus',
  'video/webm;codecs=h264,opus',
  'video/webm;codecs=vp8,opus',
];
const QUALITY = 4_000_000;
/** What is there survives a recorder that breaks down. */
const SLICE = 1000;
const PATIENCE = 5000;

export interface Clip {
  file: Blob;
  seconds: number;
}

export class ClipRecorder {
  #recorder: MediaRecorder | null = null;
  #parts: Blob[] = [];
  #startedAt = 0;

  /** False when the browser refuses. `onEnd` is called when the camera is taken away meanwhile. */
  start(stream: MediaStream, onEnd: () => void): boolean {
    try {
      const mimeType = FORMATS.find((format) => MediaRecorder.isTypeSupported(format));
      const recorder = new MediaRecorder(stream, { mimeType, videoBitsPerSecond: QUALITY });
      const parts: Blob[] = [];
      recorder.ondataavailable = ({ data }) => parts.push(data);
      recorder.onstop = () => {
        if (this.#recorder === recorder) onEnd();
      };
      recorder.start(SLICE);
      this.#recorder = recorder;
      this.#parts = parts;
      this.#startedAt = performance.now();
      return true;
    } catch {
      return false;
    }
  }

  /** Null when nothing was recorded. */
  async stop(): Promise<Clip | null> {
    const recorder = this.#recorder;
    if (!recorder) return null;
    this.#recorder = null;
    const parts = this.#parts;
    const seconds = (performance.now() - this.#startedAt) / 1000;
    if (recorder.state !== 'inactive') {
      const ended = new Promise((resolve) => {
        recorder.addEventListener('stop', resolve, { once: true });
        setTimeout(resolve, PATIENCE);
      });
      recorder.stop();
      await ended;
    }
    const file = new Blob(parts, { type: recorder.mimeType });
    return file.size > 0 ? { file, seconds } : null;
  }
}
