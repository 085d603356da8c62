// Answers of a server, for tests that replace `transport.ts`.
import type { Reply } from './transport';

export function reply(body: unknown, status = 200): Reply {
  return replyText(JSON.stringify(body), status);
}

export function replyText(text: string, status = 200): Reply {
  // The Blob of the tests' page can't be read as text; a Response can, once.
  const body = Object.assign(new Blob([text]), { text: () => new Response(text).text() });
  return { status, contentType: 'application/json', body };
}
