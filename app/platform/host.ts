// Questions to the host itself, beside those that it forwards to the backend.
import { type Answer, NETWORK_ERROR, UNREADABLE, send } from './transport';

export interface Reader<T> {
  fromJson(json: unknown): T;
}

/** With something to tell, it is told as the body of a POST. */
export async function askHost<T>(url: string, record: Reader<T>, tell?: object): Promise<Answer<T>> {
  const reply = await send({
    method: tell ? 'POST' : 'GET',
    url,
    headers: {},
    body: tell && JSON.stringify(tell),
  });
  if (!reply) return { ok: false, message: NETWORK_ERROR };
  if (reply.status !== 200) return { ok: false, message: '' };
  try {
    return { ok: true, value: record.fromJson(JSON.parse(await reply.body.text())) };
  } catch (fault) {
    console.warn('Unreadable answer of the host:', fault instanceof Error ? fault.message : fault);
    return { ok: false, message: UNREADABLE };
  }
}
