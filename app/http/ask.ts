// The one way in which state classes ask the backend, for reads and writes alike:
//
//   const room = await ask.get(ServiceUrl.GET_LIVE, { roomId }, AnchorEntity.fromJson);
//   const rooms = await ask.get(ServiceUrl.GET_CLASSIFY, { page }, rowsOf(AnchorEntity));
//   const saved = await ask.put(ServiceUrl.DO_ROOM_NAME, { id, name });
//
// The answer is there, or says why not; it never throws. An answer of the wrong form is a failure.
import type { Reader } from '../platform/host';
import { type Answer, NETWORK_ERROR, type Progress, SERVER_ERROR, UNREADABLE } from '../platform/transport';
import { DioManager, type Fields, type Request } from './dio_manager';

export type { Answer, Fields };

type Read<T> = (json: unknown) => T;
type Ask = {
  (url: string, fields?: Fields): Promise<Answer<unknown>>;
  <T>(url: string, fields: Fields, read: Read<T>): Promise<Answer<T>>;
};

const requests = DioManager.getInstance();

export const ask = {
  get: asking((url, fields) => requests.get(url, fields)),
  post: asking((url, fields) => requests.postMap(url, fields)),
  put: asking((url, fields) => requests.put(url, fields)),
  delete: asking((url, fields) => requests.delete(url, fields)),
  upload<T>(url: string, body: FormData | Blob, read: Read<T>, progress?: Progress): Promise<Answer<T>> {
    return answered(requests.fileMap(url, body, undefined, undefined, progress), read);
  },
};

/** Nobody knows whether the backend has done what it was asked for. */
export function isLost(answer: Answer<unknown>): boolean {
  return !answer.ok && (answer.message === NETWORK_ERROR || answer.message === SERVER_ERROR);
}

/** Reads a list. A row that can't be read is left out, and takes no other row with it. */
export function rowsOf<T>(record: Reader<T>): Read<T[]> {
  return (json) => {
    if (!Array.isArray(json)) throw new TypeError('not a list');
    return json.flatMap((row) => {
      try {
        return [record.fromJson(row)];
      } catch (fault) {
        warn('Unreadable row', fault);
        return [];
      }
    });
  };
}

function asking(send: (url: string, fields?: Fields) => Request): Ask {
  return (url: string, fields?: Fields, read: Read<unknown> = String) => answered(send(url, fields), read);
}

async function answered<T>(request: Request, read: Read<T>): Promise<Answer<T>> {
  const outcome = await request.settled;
  if (!outcome.ok) return { ok: false, message: outcome.message ?? '' };
  try {
    return { ok: true, value: read(JSON.parse(outcome.text ?? 'null')) };
  } catch (fault) {
    warn('Unreadable answer', fault);
    return { ok: false, message: UNREADABLE };
  }
}

function warn(what: string, fault: unknown): void {
  console.warn(`${what}:`, fault instanceof Error ? fault.message : fault);
}
