// The backend of unit tests. It answers as told:
//
//   vi.mock('../platform/transport');
//   backendAnswers({ 'GET live': room, 'POST follow': [400, { message: '不行' }], 'GET gift/list': null });
import { vi } from 'vitest';
import { reply } from '../platform/reply_for_test';
import { type Exchange, type Reply, send } from '../platform/transport';

/** Requests as "METHOD path", with what they sent. */
export const asked: { request: string; body: unknown }[] = [];

type Answers = Record<string, unknown>;
let answers: Answers;
let answerToOthers: unknown;

/**
 * By "METHOD path", with or without its query: a body, `[status, body]`, or null for no network; a promise of one to
 * answer later, or a function that makes it of what was sent. 503 is the host's own: it couldn't reach the backend.
 */
export function backendAnswers(next: Answers, toOthers: unknown = 'ok'): void {
  answers = next;
  answerToOthers = toOthers;
  vi.mocked(send).mockImplementation(answer);
}

const isReply = (value: unknown): value is [number, unknown] =>
  Array.isArray(value) && value.length === 2 && typeof value[0] === 'number';

async function answer({ method, url, body }: Exchange): Promise<Reply | null> {
  const request = `${method} ${url.replace('/api/', '')}`;
  const sent: unknown = typeof body === 'string' ? JSON.parse(body) : body;
  asked.push({ request, body: sent });
  const known = [request, request.replace(/\?.*/, '')].find((each) => each in answers);
  const given = known ? answers[known] : answerToOthers;
  const found: unknown = await (typeof given === 'function' ? given(sent) : given);
  if (found === null) return null;
  const [status, content] = isReply(found) ? found : [200, found];
  return { ...reply(content, status), isUnreached: status === 503 };
}
