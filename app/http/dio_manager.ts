// The one way to the backend: every request, upload and download, and what its outcome means.
import { OnRefreshLoginStatusEvent } from '../eventbus/events';
import { files } from '../platform/files';
import { device } from '../platform/device';
import { debugLog } from '../platform/debug_log';
import { HotEventBusUtils } from '../eventbus/event_bus_util';
import { getErrorMsg } from './error_code';
import { ServiceUrl } from './service_url';
import { signedIn } from './signed_in';
import { NETWORK_ERROR, SERVER_ERROR, type Progress, type Reply, send } from '../platform/transport';

/** Fields of a request. Absent ones are left out. */
export type Fields = Readonly<Record<string, unknown>>;

type Success = (text: string | null) => void;
type Failure = (message: string) => void;

/** How a request ended. Some failures carry no message, since nobody is to be told. */
export type Outcome =
  { ok: true; text: string | null } | { ok: false; message: string | null; isLost?: boolean };

export interface Request {
  /** Always resolves, also where neither callback runs: overlays and spinners end on it. */
  readonly settled: Promise<Outcome>;
}

type Method = 'GET' | 'POST' | 'PUT' | 'DELETE';

interface Job {
  method: Method;
  url: string;
  body?: FormData | Blob | string;
  /** GET and uploads name the reason of a half-accepted request by a code. */
  explainsCodes: boolean;
  progress?: Progress;
}

const FAILED: Outcome = { ok: false, message: null };

export class DioManager {
  static #instance: DioManager | undefined;

  static getInstance(): DioManager {
    return (this.#instance ??= new DioManager());
  }

  get(url: string, data?: Fields, success?: Success, error?: Failure): Request {
    return this.#run({ method: 'GET', url: withQuery(url, data), explainsCodes: true }, success, error);
  }

  postMap(url: string, data?: Fields, success?: Success, error?: Failure): Request {
    const body = data && JSON.stringify(data);
    return this.#run({ method: 'POST', url, body, explainsCodes: false }, success, error);
  }

  put(url: string, data?: Fields, success?: Success, error?: Failure): Request {
    return this.#run({ method: 'PUT', url, body: unlessEmpty(data), explainsCodes: false }, success, error);
  }

  delete(url: string, data?: Fields, success?: Success, error?: Failure): Request {
    return this.#run(
      { method: 'DELETE', url, body: unlessEmpty(data), explainsCodes: false },
      success,
      error,
    );
  }

  fileMap(
    url: string,
    data: FormData | Blob,
    success?: Success,
    error?: Failure,
    progress?: Progress,
  ): Request {
    return this.#run({ method: 'POST', url, body: data, explainsCodes: true, progress }, success, error);
  }

  /** Success gets the path under which `files` keeps the download. */
  downloadFile(url: string, success?: Success, error?: Failure, progress: Progress = () => {}): Request {
    const path = `${this.getPhoneLocalPath()}/Pictures/${Date.now()}_${fileNameOf(url)}`;
    const job: Job = { method: 'GET', url, explainsCodes: true, progress };
    return this.#run(job, success, error, async (reply) => {
      await files.write(path, reply.body);
      return { ok: true, text: path };
    });
  }

  /** Tells the backend while the token is still known, and forgets the user whatever it answers. */
  signOut(): void {
    if (signedIn.token) this.get(ServiceUrl.DO_LOGOUT);
    signedIn.forget();
  }

  getPhoneLocalPath(): string {
    return '/documents';
  }

  #run(job: Job, success?: Success, error?: Failure, accept = readAnswer): Request {
    const token = signedIn.token;
    const settled = this.#outcome(job, token, accept)
      .then((outcome) => {
        if (outcome.ok) success?.(outcome.text);
        else if (outcome.message !== null) error?.(outcome.message);
        return outcome;
      })
      .catch((fault: unknown) => {
        // A fault of this request, or of its caller's callback, is nobody else's.
        console.error(fault);
        return FAILED;
      });
    return { settled };
  }

  async #outcome(job: Job, token: string, accept: typeof readAnswer): Promise<Outcome> {
    const headers = { Authorization: token, 'X-Client-Platform': device.platform };
    const reply = await send({ ...job, headers });
    debugLog('请求url:', `${job.method} ${job.url}`);
    debugLog('请求头:', headers);
    if (job.body) debugLog('请求参数:', job.body);
    if (reply?.status !== 200) debugLog('请求异常:', reply?.status ?? 'no answer');
    if (!reply) return { ok: false, message: NETWORK_ERROR, isLost: true };
    if ((reply.status >= 200 && reply.status < 300) || reply.status === 304) return accept(reply, job);
    const failure = await this.#failure(reply, job, token);
    // A token that has expired is refused also where none is needed.
    const mayNeedNone = job.method === 'GET' && job.url !== ServiceUrl.DO_LOGOUT;
    return reply.status === 401 && token && mayNeedNone ? this.#outcome(job, '', accept) : failure;
  }

  async #failure(reply: Reply, job: Job, token: string): Promise<Outcome> {
    // A late answer to somebody who has signed out must not touch whoever is signed in now.
    const isCurrent = token === signedIn.token && job.url !== ServiceUrl.DO_LOGOUT;
    switch (reply.status) {
      case 400:
        return { ok: false, message: readable(textUnder('message', await reply.body.text())) };
      case 401:
        // Whoever reads without a token has just signed out, and wants no sign-in page.
        if (isCurrent && (token || job.method !== 'GET')) {
          HotEventBusUtils.fire(new OnRefreshLoginStatusEvent(false, true));
        }
        return { ok: false, message: '请先登录' };
      case 420:
        return FAILED;
      case 423:
        if (isCurrent) {
          this.signOut();
          HotEventBusUtils.fire(new OnRefreshLoginStatusEvent(false, true));
        }
        return { ok: false, message: '您的账号已被冻结，请联系工作人员进行解封' };
      case 502:
        return { ok: false, message: SERVER_ERROR, isLost: true };
      case 503:
        return { ok: false, message: SERVER_ERROR };
      default:
        return { ok: false, message: `Http status error [${reply.status}]` };
    }
  }
}

/** The rest of an address may hold a credential. */
function fileNameOf(url: string): string {
  const { pathname, searchParams } = new URL(url, 'http://host');
  const path = searchParams.get('path') ?? pathname;
  return path.slice(path.lastIndexOf('/') + 1);
}

/** 200 is the only success; its body reaches the caller as JSON text. */
async function readAnswer(reply: Reply, job: Job): Promise<Outcome> {
  const text = await reply.body.text();
  if (reply.status === 200) {
    const isJson = reply.contentType.includes('application/json') && text !== '';
    const value: unknown = isJson ? JSON.parse(text) : text;
    debugLog('返回参数:', value);
    return { ok: true, text: value === null ? null : JSON.stringify(value) };
  }
  if (!job.explainsCodes) return { ok: false, message: '请求失败，请重试！' };
  const code = textUnder('code', text);
  return { ok: false, message: code === null ? null : getErrorMsg(code) };
}

/** Texts of the backend's own broken connections aren't meant for users. */
function readable(message: string | null): string | null {
  return message !== null && /timed out|SocketException/.test(message) ? null : message;
}

function textUnder(key: string, json: string): string | null {
  try {
    const body: unknown = JSON.parse(json);
    if (typeof body !== 'object' || body === null) return null;
    const value: unknown = Object.entries(body).find(([name]) => name === key)?.[1];
    return typeof value === 'string' ? value : null;
  } catch {
    return null;
  }
}

function unlessEmpty(data: Fields | undefined): string | undefined {
  return data && Object.keys(data).length > 0 ? JSON.stringify(data) : undefined;
}

function withQuery(url: string, data: Fields = {}): string {
  const query = new URLSearchParams();
  for (const [key, value] of Object.entries(data)) {
    if (value !== null && value !== undefined) query.set(key, String(value));
  }
  if (query.size === 0) return url;
  return `${url}${url.includes('?') ? '&' : '?'}${query}`;
}
