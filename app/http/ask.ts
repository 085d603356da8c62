// Requests as state classes make them: the answer read into a record, or the reason why there is none.
import type { Reader } from '../platform/host';
import { type Answer, UNREADABLE } from '../platform/transport';
import { DioManager, type Fields, type Request } from './dio_manager';

export type { Answer };

/** Reads the text of a settled request; an answer of the wrong form is a failure, and never throws. */
export async function answer<T>(request: Request, read: (json: unknown) => T): Promise<Answer<T>> {
  const outcome = await request.settled;
  if (!outcome.ok) return { ok: false, message: outcome.message ?? '' };
  try {
    return { ok: true, value: read(JSON.parse(outcome.text ?? 'null')) };
  } catch (fault) {
    console.warn('Unreadable answer:', fault instanceof Error ? fault.message : fault);
    return { ok: false, message: UNREADABLE };
  }
}

export function askOne<T>(url: string, data: Fields, record: Reader<T>): Promise<Answer<T>> {
  return answer(DioManager.getInstance().get(url, data), (json) => record.fromJson(json));
}

export function askList<T>(url: string, data: Fields, record: Reader<T>): Promise<Answer<T[]>> {
  return answer(DioManager.getInstance().get(url, data), (json) => {
    if (!Array.isArray(json)) throw new TypeError('not a list');
    return json.map((each) => record.fromJson(each));
  });
}
