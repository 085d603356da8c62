// Fetches a live stream for the player's library. Its own loader leaves the connection open in some browsers when the
// stream has ended before its viewer leaves, and after six of them the page reaches the host no more.
import type Mpegts from 'mpegts.js';
import { FlvSilence } from './flv_silence';
import { reachForReading } from './relay';

// By the library's numbers.
const IDLE = 0;
const CONNECTING = 1;
const BUFFERING = 2;
const FAILED = 3;
const COMPLETE = 4;

export class StreamLoader implements Mpegts.BaseLoader {
  readonly type = 'stream-loader';
  readonly needStashBuffer = true;
  readonly _needStash = true;
  _status = IDLE;
  onContentLengthKnown: Mpegts.BaseLoader['onContentLengthKnown'] = () => {};
  onURLRedirect: Mpegts.BaseLoader['onURLRedirect'] = () => {};
  onDataArrival: Mpegts.BaseLoader['onDataArrival'] = () => {};
  /** The library's types have the kind wrong. */
  onError: (kind: unknown, reason: Mpegts.LoaderErrorMessage) => void = () => {};
  onComplete: Mpegts.BaseLoader['onComplete'] = () => {};
  /** Hears how many bytes have just come. */
  protected note: (bytes: number) => void = () => {};
  protected silence = new FlvSilence();
  readonly #end = new AbortController();

  get status(): number {
    return this._status;
  }

  isWorking(): boolean {
    return this._status === CONNECTING || this._status === BUFFERING;
  }

  open({ url }: Mpegts.MediaSegment): void {
    this._status = CONNECTING;
    this.#load(url).catch((fault: unknown) => {
      // A server that has answered was reached.
      this.#fail(this._status === CONNECTING ? 'Exception' : 'UnrecoverableEarlyEof', -1, String(fault));
    });
  }

  abort(): void {
    this._status = COMPLETE;
    this.#end.abort();
  }

  destroy(): void {
    this.abort();
  }

  async #load(url: string): Promise<void> {
    const { signal } = this.#end;
    const { ok, status, statusText, body } = await reachStream(url, signal);
    if (!ok || !body) {
      this.#fail('HttpStatusCodeInvalid', status, statusText);
      return;
    }
    this._status = BUFFERING;
    const reader = body.getReader();
    let received = 0;
    for (;;) {
      const { done, value } = await reader.read();
      if (signal.aborted) return;
      if (done) break;
      this.note(value.byteLength);
      for (const part of this.silence.fill(value)) {
        const start = received;
        received += part.byteLength;
        this.onDataArrival(part.buffer, start, received);
      }
    }
    this._status = COMPLETE;
    this.onComplete(0, received - 1);
  }

  #fail(kind: string, code: number, msg: string): void {
    if (this.#end.signal.aborted) return;
    this._status = FAILED;
    this.onError(kind, { code, msg });
  }
}

/** Many servers don't let a page read their answers, which then look like none. The host may read them. */
async function reachStream(url: string, signal: AbortSignal): Promise<Response> {
  try {
    return await fetch(url, { signal });
  } catch (fault) {
    const byHost = reachForReading(url);
    if (signal.aborted || byHost === url) throw fault;
    return fetch(byHost, { signal });
  }
}
