// Tells the app about a web page that it is about to show: where it really lies, its title, and whether it lets itself
// be framed. A page can't find that out about another server's. Nobody looks into the operator's network this way.
import http, { type IncomingMessage } from 'node:http';
import https from 'node:https';
import type { FastifyInstance } from 'fastify';
import { type Caller, headersFor, outsideAddressOf } from './caller';
import type { KnownHosts } from './known_hosts';
import { lookupKnown } from './lookup';
import { Places } from './media/places';
import { isInside, lookupPublic } from './public_address';
import { texts } from './schema';

const PATIENCE = 5_000;
const MOST_REDIRECTS = 5;
const MOST_AT_ONCE = 200;
/** Many phones can share an address. */
const MOST_OF_AN_ADDRESS = 20;
/** Titles stand near the beginning. */
const ENOUGH = 128 * 1024;

// No tag reaches over the next one's beginning, so that a page made of beginnings takes no longer than others.
const TITLE = /<title(?:\s[^<>]*)?>([^<]*)/i;
/** A file of scripts or styles that the browser doesn't fetch over https by itself. */
const PLAIN_CODE =
  /<(?:script\b[^<>]*\ssrc|link\b(?=[^<>]*\bstylesheet\b)[^<>]*\shref)\s*=(?!\s*["']?(?:https:|\/\/))/i;
/** A picture or link that begins at the server's root, which behind the relay is the app's own. Icons aren't shown. */
const FROM_ROOT = /<(?!link\b)[^<>]*\s(?:src|href)\s*=\s*["']?\/(?!\/)/i;

export async function webPageRoutes(host: FastifyInstance, known: KnownHosts) {
  const places = new Places(MOST_AT_ONCE, MOST_OF_AN_ADDRESS);
  const schema = { querystring: texts('address') };
  host.get<{ Querystring: { address: string } }>(
    '/web-page',
    { schema },
    async ({ query: { address }, raw }) => {
      const leave = places.take(outsideAddressOf(raw));
      try {
        return await describe(raw, address, known);
      } catch {
        // Perhaps the phone's browser knows more about it.
        return { address, title: '', canFrame: false };
      } finally {
        leave();
      }
    },
  );
}

async function describe(caller: Caller, asked: string, known: KnownHosts) {
  let address = new URL(asked);
  for (let redirects = 0; redirects <= MOST_REDIRECTS; redirects++) {
    const isKnown = await known.has(address.host);
    const answer = await open(caller, address, isKnown);
    const { location } = answer.headers;
    if (location && answer.statusCode && answer.statusCode >= 300 && answer.statusCode < 400) {
      answer.destroy();
      address = new URL(location, address);
      continue;
    }
    // One in an unknown character set is done without.
    const text = await beginningOf(answer).catch(() => '');
    return {
      address: address.href,
      // Of plain http, the app's page reaches only what the relay knows, and no code: many pages would be blank.
      canFrame:
        allowsFrames(answer) &&
        (address.protocol === 'https:' || (isKnown && !PLAIN_CODE.test(text) && !FROM_ROOT.test(text))),
      // As written in the page: the app, which has a DOM, reads it.
      title: TITLE.exec(text)?.[1] ?? '',
    };
  }
  throw new Error('Too many redirects');
}

function open(caller: Caller, address: URL, isKnown: boolean): Promise<IncomingMessage> {
  if (!/^https?:$/.test(address.protocol) || (!isKnown && isInside(address))) {
    return Promise.reject(new Error('Not a public page'));
  }
  return new Promise((resolve, reject) => {
    const request = (address.protocol === 'https:' ? https : http).get(address, {
      agent: false,
      lookup: isKnown ? lookupKnown : lookupPublic,
      signal: AbortSignal.timeout(PATIENCE),
      headers: headersFor(caller, {
        accept: 'text/html',
        'accept-encoding': 'identity',
        'user-agent': 'Mozilla/5.0 (Mobile)',
      }),
    });
    request.on('response', resolve);
    request.on('error', reject);
  });
}

function allowsFrames({ headers }: IncomingMessage): boolean {
  const policy = String(headers['content-security-policy'] ?? '');
  const [, ancestors] = /frame-ancestors([^;]*)/i.exec(policy) ?? [];
  // Where both are given, the policy alone counts.
  if (ancestors !== undefined) return /(^|\s)(\*|https:)(\s|$)/.test(ancestors);
  return headers['x-frame-options'] === undefined;
}

async function beginningOf(answer: IncomingMessage): Promise<string> {
  const pieces: Buffer[] = [];
  let size = 0;
  try {
    for await (const piece of answer) {
      pieces.push(piece);
      size += piece.length;
      if (size >= ENOUGH) break;
    }
  } catch {
    // What has come of a slow page tells enough.
  }
  const bytes = Buffer.concat(pieces);
  const beginning = bytes.toString('latin1', 0, 2048);
  const [, charset = 'utf-8'] =
    /charset=["']?([\w-]+)/i.exec(`${answer.headers['content-type']} ${beginning}`) ?? [];
  return new TextDecoder(charset).decode(bytes);
}
