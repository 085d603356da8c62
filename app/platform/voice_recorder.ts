// Records the microphone, and makes the MP3 of it that other phones play.

export interface Recording {
  file: Blob;
  seconds: number;
}

export class VoiceRecorder {
  /** Null where the browser or the user refuses. */
  private recorder: Promise<MediaRecorder | null> | null = null;
  private parts: Blob[] = [];
  private startedAt = 0;

  /** False when there is no microphone to record. */
  async start(): Promise<boolean> {
    this.recorder ??= this.record();
    const isRecording = (await this.recorder) !== null;
    if (!isRecording) this.recorder = null;
    return isRecording;
  }

  /** Null when nothing was recorded. Also ends a start that still waits for the user's permission. */
  async stop(): Promise<Recording | null> {
    const starting = this.recorder;
    this.recorder = null;
    const recorder = await starting;
    if (!recorder) return null;
    const seconds = (performance.now() - this.startedAt) / 1000;
    // It has ended by itself when the microphone was taken away.
    if (recorder.state !== 'inactive') {
      const ended = new Promise((resolve) => recorder.addEventListener('stop', resolve, { once: true }));
      recorder.stop();
      await ended;
    }
    for (const track of recorder.stream.getTracks()) track.stop();
    return { file: new Blob(this.parts, { type: recorder.mimeType }), seconds };
  }

  private async record(): Promise<MediaRecorder | null> {
    try {
      const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
      const recorder = new MediaRecorder(stream);
      this.parts = [];
      recorder.addEventListener('dataavailable', ({ data }) => this.parts.push(data));
      recorder.start();
      this.startedAt = performance.now();
      return recorder;
    } catch {
      return null;
    }
  }
}

/** `token` is the user's. Null without a network. */
export async function makeMp3(recording: Blob, token: string): Promise<Blob | null> {
  try {
    const headers = { Authorization: token };
    const answer = await fetch('/voice/mp3', { method: 'POST', headers, body: recording });
    return answer.ok ? await answer.blob() : null;
  } catch {
    return null;
  }
}
