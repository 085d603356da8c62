// One HTTP exchange. No answer is `null`, whatever the reason.
import { HOST_ANSWER, network } from './network';
import { serviceTime } from './service_time';

export const NETWORK_ERROR = '您的网络异常，请重试';
/** The host has lost the backend. */
export const SERVER_ERROR = '服务器异常，请稍后再试';
/** Of what was to be changed: it may have been done. */
export const UNCONFIRMED = '网络异常，暂未确认是否成功';
export const UNREADABLE = '数据异常，请稍后再试';

/**
 * What was asked for, or why it isn't there. A failure without a message is one that the user isn't told of; after one
 * that `isLost`, nobody knows whether the other side has done what it was asked for. `status` is that of HTTP.
 */
export type Answer<T> =
  Answered<T> | { ok: false; message: string; isLost?: boolean; status?: number; rowsSent?: number };

export interface Answered<T> {
  ok: true;
  value: T;
  isEarlier?: boolean;
  /** Of a list, together with those that couldn't be read. */
  rowsSent?: number;
}

/** Done and expected bytes; expected is 0 while unknown. */
export type Progress = (done: number, expected: number) => void;

export interface Exchange {
  method: string;
  url: string;
  headers: Record<string, string>;
  /** A file alone goes out bare, as the host takes it. */
  body?: FormData | Blob | string;
  progress?: Progress;
  /** Mustn't wait until the browser has noticed that a connection is dead. */
  isUrgent?: boolean;
}

export interface Reply {
  status: number;
  contentType: string;
  body: Blob;
  /** The host says that it has handed nothing on. */
  isUnreached?: boolean;
}

const NOT_REACHED = 'x-not-reached';
/** The credentials with which browsers use other connections than for the rest. */
const APART = 'omit';

/** How long nothing may move before the exchange counts as lost. */
const PATIENCE = 60_000;
/** The host works on a bare file before it answers. */
const PATIENCE_WITH_WORK = 5 * 60_000;
/** What is only read is answered sooner, or its network is gone. */
const PATIENCE_TO_BEGIN = 15_000;
/** In which a connection that isn't dead brings the host's answer to the smallest question. */
const PATIENCE_WITH_CONNECTION = 3000;
/** What is changed may take as long as the host waits for it: giving up earlier, nobody would know how it ended. */
const PATIENCE_WITH_CHANGES = 70_000;

export async function send(exchange: Exchange): Promise<Reply | null> {
  const { progress, body } = exchange;
  // A file may take long, as long as it moves.
  const isWatched = progress || (body && typeof body !== 'string');
  const reply = await (isWatched ? sendWatched(exchange, progress) : sendPlain(exchange));
  if (!reply || reply.status >= 500) void network.awaitReturn();
  return reply;
}

/**
 * Browsers go on using connections that have died without a word, for a minute and more. Requests without credentials
 * have connections of their own, a single one where they come one after another. A question that isn't answered soon
 * ends it if it is dead, and the next question finds out whether there is another.
 */
async function hasConnection(): Promise<boolean> {
  const signal = AbortSignal.timeout(PATIENCE_WITH_CONNECTION);
  try {
    const answer = await fetch(HOST_ANSWER, {
      method: 'HEAD',
      credentials: APART,
      cache: 'no-store',
      signal,
    });
    await answer.text();
    return true;
  } catch {
    return false;
  }
}

async function sendPlain({ method, url, headers, body, isUrgent }: Exchange): Promise<Reply | null> {
  if (isUrgent && !(await hasConnection()) && !(await hasConnection())) return null;
  const giveUp = new AbortController();
  const toBegin = method === 'GET' || isUrgent ? PATIENCE_TO_BEGIN : PATIENCE_WITH_CHANGES;
  let patience = setTimeout(() => giveUp.abort(), toBegin);
  try {
    const type: Record<string, string> =
      typeof body === 'string' ? { 'Content-Type': 'application/json; charset=utf-8' } : {};
    const response =
      (await takeFirstAnswer(url)) ??
      (await fetch(url, {
        method,
        headers: { ...headers, ...type },
        body,
        cache: 'no-store',
        credentials: isUrgent ? APART : undefined,
        signal: giveUp.signal,
      }));
    clearTimeout(patience);
    patience = setTimeout(() => giveUp.abort(), PATIENCE);
    // Who fails in the backend's place may have another clock, and what a cache has kept tells when it was made.
    const isKept = Number(response.headers.get('age')) > 0;
    if (response.status < 500 && !isKept) serviceTime.hear(response.headers.get('date'));
    return {
      status: response.status,
      contentType: response.headers.get('content-type') ?? '',
      body: await response.blob(),
      isUnreached: response.headers.has(NOT_REACHED),
    };
  } catch {
    return null;
  } finally {
    clearTimeout(patience);
  }
}

/** Asked for before the app was there, see `first_visit.ts`. */
async function takeFirstAnswer(url: string): Promise<Response | undefined> {
  const answer = globalThis.firstAnswers?.get(url);
  globalThis.firstAnswers?.delete(url);
  return answer?.catch(() => undefined);
}

/** `fetch` can't tell how much has been sent. */
function sendWatched(exchange: Exchange, progress?: Progress): Promise<Reply | null> {
  const { method, url, headers, body } = exchange;
  return new Promise((resolve) => {
    const request = new XMLHttpRequest();
    let patience: ReturnType<typeof setTimeout>;
    const wait = (time = PATIENCE) => {
      clearTimeout(patience);
      patience = setTimeout(() => request.abort(), time);
    };
    const report = (event: ProgressEvent) => {
      wait();
      progress?.(event.loaded, event.lengthComputable ? event.total : 0);
    };
    (body && typeof body !== 'string' ? request.upload : request).onprogress = report;
    if (body instanceof Blob) request.upload.onload = () => wait(PATIENCE_WITH_WORK);
    request.onloadend = () => {
      clearTimeout(patience);
      const answer: unknown = request.response;
      resolve(
        request.status && answer instanceof Blob
          ? {
              status: request.status,
              contentType: request.getResponseHeader('content-type') ?? '',
              body: answer,
              isUnreached: request.getResponseHeader(NOT_REACHED) !== null,
            }
          : null,
      );
    };
    request.open(method, url);
    request.responseType = 'blob';
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    wait();
    request.send(body ?? null);
  });
}
