// The one way to the backend: every request, upload and download, and what its outcome means. Screens use `ask`.
import { OnRefreshLoginStatusEvent } from '../eventbus/events';
import { files } from '../platform/files';
import { device } from '../platform/device';
import { debugLog } from '../platform/debug_log';
import { network } from '../platform/network';
import { randomId } from '../platform/random_id';
import { HotEventBusUtils } from '../eventbus/event_bus_util';
import { getErrorMsg, textUnder } from './error_code';
import { SpUtil } from '../platform/sp_util';
import { ServiceUrl } from './service_url';
import { signedIn } from './signed_in';
import {
  type Answer,
  NETWORK_ERROR,
  SERVER_ERROR,
  UNREADABLE,
  type Progress,
  type Reply,
  send,
} from '../platform/transport';

/** Fields of a request. Absent ones are left out. */
export type Fields = Readonly<Record<string, unknown>>;

interface Job {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE';
  url: string;
  body?: FormData | Blob | string;
  /** GET and uploads name the reason of a half-accepted request by a code. */
  explainsCodes: boolean;
  progress?: Progress;
}

type Accept<T> = (reply: Reply, job: Job) => Promise<Answer<T>>;

const FROZEN = '您的账号已被冻结，请联系工作人员进行解封';
const SIGNED_OUT = '请先登录';
/** The tokens of sessions that have ended on this phone only. */
const ENDED = 'endedSessions';

/**
 * After so long (ms) each, what was refused for its session is asked again, before that counts as over: one of several
 * servers may not have heard of it yet, or have lost it while it starts anew.
 */
const ASKS_AGAIN_AFTER = [200, 300, 500];

export class DioManager {
  static #instance: DioManager | undefined;

  static getInstance(): DioManager {
    return (this.#instance ??= new DioManager());
  }

  constructor(private readonly isUrgent = false) {}

  get(url: string, data?: Fields): Promise<Answer<unknown>> {
    return this.#run({ method: 'GET', url: withQuery(url, data), explainsCodes: true }, readAnswer);
  }

  postMap(url: string, data?: Fields): Promise<Answer<unknown>> {
    return this.#run(
      { method: 'POST', url, body: data && JSON.stringify(data), explainsCodes: false },
      readAnswer,
    );
  }

  put(url: string, data?: Fields): Promise<Answer<unknown>> {
    return this.#run({ method: 'PUT', url, body: unlessEmpty(data), explainsCodes: false }, readAnswer);
  }

  delete(url: string, data?: Fields): Promise<Answer<unknown>> {
    return this.#run({ method: 'DELETE', url, body: unlessEmpty(data), explainsCodes: false }, readAnswer);
  }

  fileMap(url: string, data: FormData | Blob, progress?: Progress): Promise<Answer<unknown>> {
    return this.#run({ method: 'POST', url, body: data, explainsCodes: true, progress }, readAnswer);
  }

  /** Answers the path under which `files` keeps the download; '' when there is no room for it. */
  downloadFile(url: string, progress: Progress = () => {}): Promise<Answer<string>> {
    // Many storages call every file the same.
    const path = `${this.getPhoneLocalPath()}/Pictures/${randomId()}_${fileNameOf(url)}`;
    return this.#run({ method: 'GET', url, explainsCodes: true, progress }, async (reply) => {
      if (!(await isMedia(reply.body))) return { ok: false, message: UNREADABLE };
      try {
        await files.write(path, reply.body);
        return { ok: true, value: path };
      } catch (fault) {
        console.error(fault);
        return { ok: true, value: '' };
      }
    });
  }

  /** Forgets the user at once; the backend hears of it as soon as it can be reached. */
  signOut(): void {
    const { token } = signedIn;
    signedIn.forget();
    if (!token) return;
    SpUtil.putStringList(ENDED, [...SpUtil.getStringList(ENDED), token]);
    void this.#tellEnded(token);
  }

  /** Those of which the backend hasn't heard yet, perhaps since an earlier run of the app. */
  tellEndedSessions(): void {
    for (const token of SpUtil.getStringList(ENDED)) void this.#tellEnded(token);
  }

  getPhoneLocalPath(): string {
    return '/documents';
  }

  async #tellEnded(token: string): Promise<void> {
    const job: Job = { method: 'GET', url: ServiceUrl.DO_LOGOUT, explainsCodes: true };
    // A backend may give who signs in again the same one.
    const answer = token === signedIn.token ? null : await this.#run(job, readAnswer, token);
    if (answer?.ok === false && (answer.isLost || (answer.status ?? 0) >= 500)) return;
    SpUtil.putStringList(
      ENDED,
      SpUtil.getStringList(ENDED).filter((each) => each !== token),
    );
  }

  async #run<T>(job: Job, accept: Accept<T>, token = signedIn.token, refusals = 0): Promise<Answer<T>> {
    const headers: Record<string, string> = { Authorization: token, 'X-Client-Platform': device.platform };
    // Where a connection breaks, browsers send it again by themselves: the host knows it by this.
    if (job.method !== 'GET') headers['X-Client-Try'] = randomId();
    const reply = await send({ ...job, headers, isUrgent: this.isUrgent });
    debugLog('请求url:', `${job.method} ${job.url}`);
    debugLog('请求头:', headers);
    if (job.body) debugLog('请求参数:', job.body);
    if (reply?.status !== 200) debugLog('请求异常:', reply?.status ?? 'no answer');
    if (!reply) return { ok: false, message: NETWORK_ERROR, isLost: true };
    if ((reply.status >= 200 && reply.status < 300) || reply.status === 304) return accept(reply, job);
    const pause = ASKS_AGAIN_AFTER[refusals];
    if (reply.status === 401 && token && pause !== undefined && isCurrent(token, job)) {
      await new Promise((done) => setTimeout(done, pause));
      // A file would go out whole each time. This small question signs out where the session is over. Asked before each
      // try, it would get the good one of two servers that take turns, and the file the other.
      if (typeof job.body === 'object' && refusals === 0) await this.get(ServiceUrl.DO_USER);
      if (isCurrent(token, job)) return this.#run(job, accept, token, refusals + 1);
    }
    const failure = await this.#failure(reply, job, token);
    // A token that has expired is refused also where none is needed.
    const mayNeedNone = job.method === 'GET' && job.url !== ServiceUrl.DO_LOGOUT;
    return reply.status === 401 && token && mayNeedNone ? this.#run(job, accept, '') : failure;
  }

  async #failure({ status, body, isUnreached }: Reply, job: Job, token: string): Promise<Answer<never>> {
    // What stands between says these, and may have handed the request on.
    const failure = { ok: false, status, isLost: status >= 500 && !isUnreached } as const;
    switch (status) {
      case 400:
        return { ...failure, message: readable(textUnder('message', await body.text())) };
      case 401:
        // Whoever reads without a token has just signed out, and wants no sign-in page.
        if (isCurrent(token, job) && (token || job.method !== 'GET')) {
          HotEventBusUtils.fire(new OnRefreshLoginStatusEvent(false, true, SIGNED_OUT));
        }
        return { ...failure, message: SIGNED_OUT };
      case 420:
        return { ...failure, message: '' };
      case 423:
        if (isCurrent(token, job)) {
          this.signOut();
          HotEventBusUtils.fire(new OnRefreshLoginStatusEvent(false, true, FROZEN));
        }
        return { ...failure, message: FROZEN };
      case 502:
      case 503:
        return { ...failure, message: SERVER_ERROR };
      default:
        return { ...failure, message: `Http status error [${status}]` };
    }
  }
}

/**
 * A late answer to somebody who has signed out must not touch whoever is signed in now. The configuration is read
 * while one watches, or is on the air, and needs no user.
 */
const isCurrent = (token: string, { url }: Job) =>
  token === signedIn.token && url !== ServiceUrl.DO_LOGOUT && url !== ServiceUrl.GET_CONFIG;

/** The rest of an address may hold a credential. */
function fileNameOf(url: string): string {
  const { pathname, searchParams } = new URL(url, 'http://host');
  const path = searchParams.get('path') ?? pathname;
  return path.slice(path.lastIndexOf('/') + 1);
}

/** Only 200 is a success. Any other status that comes here is a refusal if it names a reason; if not, nobody knows. */
async function readAnswer({ status, contentType, body }: Reply, job: Job): Promise<Answer<unknown>> {
  const text = await body.text();
  if (status !== 200) {
    const reason = getErrorMsg(textUnder('code', text) ?? '');
    return {
      ok: false,
      status,
      message: job.explainsCodes ? reason : '请求失败，请重试！',
      isLost: reason === '',
    };
  }
  const isJson = contentType.includes('application/json') && text !== '';
  try {
    const value: unknown = isJson ? JSON.parse(text) : text;
    debugLog('返回参数:', value);
    if (isJson ? !isFault(value) : !isWebPage(text)) return { ok: true, value };
  } catch {
    // Cut off on its way.
  }
  // What stands between has answered: 200 doesn't tell that the backend is there.
  void network.awaitReturn();
  return { ok: false, message: UNREADABLE, isLost: true };
}

/** Not the backend's: something before it is being mended, or a network asks its user to pay. */
const isWebPage = (text: string) => /^\s*<(!|html|\?xml)/i.test(text);

/** Storages being mended, and what guards them, answer 200 too: kept, their page would be the picture for good. */
async function isMedia(file: Blob): Promise<boolean> {
  return file.size > 0 && !/^\s*[<{]/.test(await file.slice(0, 100).text());
}

/** Gateways that can't reach the backend may say so in an answer like its own, with the status as a number in it. */
const isFault = (value: unknown) =>
  value instanceof Object &&
  'code' in value &&
  typeof value.code === 'number' &&
  value.code >= 400 &&
  value.code < 600;

/** Texts of the backend's own broken connections aren't meant for users. */
function readable(message: string): string {
  return /timed out|SocketException/.test(message) ? '' : message;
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
