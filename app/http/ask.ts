// The one way in which state classes ask the backend, for reads and writes alike:
//
//   const room = await ask.get(ServiceUrl.GET_LIVE, { roomId }, AnchorEntity.fromJson);
//   const rooms = await ask.get(ServiceUrl.GET_CLASSIFY, { page }, rowsOf(AnchorEntity));
//   const saved = await ask.put(ServiceUrl.DO_ROOM_NAME, { id, name }, String, { ifLost: 'repeat' });
//
// The answer is there, or says why not; it never throws. An answer of the wrong form is a failure.
// What changes something says what follows when its answer is lost, see `write.ts`.
import { readList } from '../model/codec';
import type { Reader } from '../platform/host';
import { type Answer, type Progress, UNREADABLE } from '../platform/transport';
import { DioManager, type Fields } from './dio_manager';
import { type WriteOptions, write } from './write';

export type { Answer, Fields };

type Read<T> = (json: unknown) => T;
type Send = (url: string, fields?: Fields) => Promise<Answer<unknown>>;
interface Get {
  (url: string, fields?: Fields): Promise<Answer<unknown>>;
  <T>(url: string, fields: Fields, read: Read<T>): Promise<Answer<T>>;
}
interface Change {
  (url: string, fields?: Fields): Promise<Answer<unknown>>;
  <T>(url: string, fields: Fields, read: Read<T>, options?: WriteOptions<T>): Promise<Answer<T>>;
}

const askBy = (requests: DioManager) => ({
  get: reading((url, fields) => requests.get(url, fields)),
  post: changing('POST', (url, fields) => requests.postMap(url, fields)),
  put: changing('PUT', (url, fields) => requests.put(url, fields)),
  delete: changing('DELETE', (url, fields) => requests.delete(url, fields)),
  upload<T>(url: string, body: FormData | Blob, read: Read<T>, progress?: Progress): Promise<Answer<T>> {
    return answered(requests.fileMap(url, body, progress), read);
  },
  /** Answers the path under which `files` keeps it; '' when there is no room for it. */
  download: (url: string, progress?: Progress) => requests.downloadFile(url, progress),
});

export const ask = askBy(DioManager.getInstance());
/** Finds out within seconds that a connection is dead, which costs a question each time. */
export const askUrgently = askBy(new DioManager(true));

/** Reads a list, without the rows that can't be read. One of which none can be read isn't empty: that is a failure. */
export function rowsOf<T>(record: Reader<T>): Read<T[]> {
  return (json) => {
    const rows = readList(json, record.fromJson);
    if (rows.length === 0 && Array.isArray(json) && json.length > 0) throw new TypeError('no readable row');
    return rows;
  };
}

function reading(send: Send): Get {
  return (url: string, fields?: Fields, read: Read<unknown> = String) => answered(send(url, fields), read);
}

function changing(method: string, send: Send): Change {
  return (
    url: string,
    fields: Fields = {},
    read: Read<unknown> = String,
    options: WriteOptions<unknown> = {},
  ) => {
    // What is gone can't be deleted again.
    const whenRefusedAgain = method === 'DELETE' ? () => read(null) : undefined;
    return write({ method, url, fields }, () => answered(send(url, fields), read), {
      whenRefusedAgain,
      ...options,
    });
  };
}

async function answered<T>(request: Promise<Answer<unknown>>, read: Read<T>): Promise<Answer<T>> {
  const answer = await request;
  if (!answer.ok) return answer;
  const sent = Array.isArray(answer.value) ? { rowsSent: answer.value.length } : {};
  try {
    return { ok: true, value: read(answer.value), ...sent };
  } catch (fault) {
    console.warn('Unreadable answer:', fault instanceof Error ? fault.message : fault);
    return { ok: false, message: UNREADABLE, isLost: true, ...sent };
  }
}
