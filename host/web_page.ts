// Tells the app about a web page that it is about to show: where it really lies, its title, and whether it lets itself
// be framed. A page can't find that out about another server's. Nobody looks into the operator's network this way.
import { lookup } from 'node:dns';
import http, { type IncomingMessage } from 'node:http';
import https from 'node:https';
import { BlockList, isIP, type LookupFunction } from 'node:net';
import type { FastifyInstance } from 'fastify';
import type { KnownHosts } from './known_hosts';
import { texts } from './schema';

const PATIENCE = 5_000;
const MOST_REDIRECTS = 5;
/** Titles stand near the beginning. */
const ENOUGH = 128 * 1024;

const inside = new BlockList();
for (const [network, prefix] of [
  ['0.0.0.0', 8],
  ['10.0.0.0', 8],
  ['100.64.0.0', 10],
  ['127.0.0.0', 8],
  ['169.254.0.0', 16],
  ['172.16.0.0', 12],
  ['192.0.0.0', 24],
  ['192.168.0.0', 16],
  ['198.18.0.0', 15],
  ['224.0.0.0', 3],
] as const) {
  inside.addSubnet(network, prefix);
}
// Only global unicast is outside; of that, 6to4 and NAT64 addresses hold others.
const outside = new BlockList();
outside.addSubnet('2000::', 3, 'ipv6');
inside.addSubnet('2002::', 16, 'ipv6');

export function isPublicAddress(address: string): boolean {
  if (isIP(address) === 6) return outside.check(address, 'ipv6') && !inside.check(address, 'ipv6');
  return isIP(address) === 4 && !inside.check(address);
}

export async function webPageRoutes(host: FastifyInstance, known: KnownHosts) {
  const schema = { querystring: texts('address') };
  host.get<{ Querystring: { address: string } }>('/web-page', { schema }, async ({ query: { address } }) => {
    try {
      return await describe(address, known);
    } catch {
      // Perhaps the phone's browser knows more about it.
      return { address, title: '', canFrame: false };
    }
  });
}

async function describe(asked: string, known: KnownHosts) {
  let address = new URL(asked);
  for (let redirects = 0; redirects <= MOST_REDIRECTS; redirects++) {
    const isKnown = await known.has(address.host);
    const answer = await open(address, isKnown);
    const { location } = answer.headers;
    if (location && answer.statusCode && answer.statusCode >= 300 && answer.statusCode < 400) {
      answer.destroy();
      address = new URL(location, address);
      continue;
    }
    return {
      address: address.href,
      // Of plain http, the app's page reaches only what the relay knows.
      canFrame: allowsFrames(answer) && (address.protocol === 'https:' || isKnown),
      // One that comes too slowly, or in an unknown script, is done without.
      title: await titleOf(answer).catch(() => ''),
    };
  }
  throw new Error('Too many redirects');
}

/** The check stands where the name is looked up for the connection, so that the name can't change in between. */
const lookupPublic: LookupFunction = (hostname, options, done) => {
  lookup(hostname, { ...options, all: true }, (fault, found) => {
    const addresses = (found ?? []).filter(({ address }) => isPublicAddress(address));
    if (fault || addresses.length === 0) done(fault ?? new Error('Not a public address'), []);
    else if (options.all) done(null, addresses);
    else done(null, addresses[0].address, addresses[0].family);
  });
};

function open(address: URL, isKnown: boolean): Promise<IncomingMessage> {
  const name = address.hostname.replace(/^\[|\]$/g, '');
  if (!/^https?:$/.test(address.protocol) || (!isKnown && isIP(name) && !isPublicAddress(name))) {
    return Promise.reject(new Error('Not a public page'));
  }
  return new Promise((resolve, reject) => {
    const request = (address.protocol === 'https:' ? https : http).get(address, {
      agent: false,
      lookup: isKnown ? undefined : lookupPublic,
      signal: AbortSignal.timeout(PATIENCE),
      headers: { accept: 'text/html', 'accept-encoding': 'identity', 'user-agent': 'Mozilla/5.0 (Mobile)' },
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

/** As written in the page: the app, which has a DOM, reads it. */
async function titleOf(answer: IncomingMessage): Promise<string> {
  const pieces: Buffer[] = [];
  let size = 0;
  for await (const piece of answer) {
    pieces.push(piece);
    size += piece.length;
    if (size >= ENOUGH) break;
  }
  const bytes = Buffer.concat(pieces);
  const beginning = bytes.toString('latin1', 0, 2048);
  const [, charset = 'utf-8'] =
    /charset=["']?([\w-]+)/i.exec(`${answer.headers['content-type']} ${beginning}`) ?? [];
  // No tag reaches over the next one's beginning, so that a page made of beginnings takes no longer than others.
  const [, title = ''] = /<title(?:\s[^<>]*)?>([^<]*)/i.exec(new TextDecoder(charset).decode(bytes)) ?? [];
  return title;
}
