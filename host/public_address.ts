// For addresses that strangers name: they lead to the open internet, never into the operator's network.
//
//   if (isInside(address)) …                        // names a machine there by its number
//   https.get(address, { lookup: lookupPublic })    // fails when its name leads there
import { Resolver } from 'node:dns/promises';
import { BlockList, isIP } from 'node:net';
import { networkInterfaces } from 'node:os';
import { findKnown, lookupBy } from './lookup';

/** In milliseconds. Each name server is asked twice, the second time with more patience. */
const PATIENCE = 1_000;
const LONGEST = 5_000;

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

export function isInside({ hostname }: URL): boolean {
  const name = withoutBrackets(hostname);
  return isIP(name) !== 0 && !isPublicAddress(name);
}

/**
 * For programs that look the name up again by themselves. Its owner could change it in between, so it must be the
 * backend's word, never a stranger's. Rejects where it can't be looked up just now.
 */
export async function isPublicName(hostname: string): Promise<boolean> {
  const addresses = await findKnown(withoutBrackets(hostname)).catch((fault) => {
    if (fault.code === 'ENOTFOUND') return [];
    throw fault;
  });
  return addresses.length > 0 && addresses.every(({ address }) => isPublicAddress(address));
}

/** The check stands where the name is looked up for the connection, so that the name can't change in between. */
export const lookupPublic = lookupBy(async (hostname) => {
  const addresses = (await askServers(hostname)).filter(({ address }) => isPublicAddress(address));
  if (addresses.length === 0) throw new Error('No public address', { cause: new Error(hostname) });
  return addresses;
});

/** Takes none of Node's threads, see lookup.ts: strangers can think of as many names as they like. */
async function askServers(hostname: string) {
  const resolver = new Resolver({ timeout: PATIENCE, tries: 2 });
  const late = setTimeout(() => resolver.cancel(), LONGEST);
  const answers = await Promise.allSettled([
    resolver.resolve4(hostname),
    // Where the machine has no such network, the connection would be tried in vain.
    hasIPv6() ? resolver.resolve6(hostname) : [],
  ]);
  clearTimeout(late);
  return answers
    .flatMap((answer) => (answer.status === 'fulfilled' ? answer.value : []))
    .map((address) => ({ address, family: isIP(address) }));
}

/** Around an IPv6 address in a URL. */
const withoutBrackets = (hostname: string) => hostname.replace(/^\[|\]$/g, '');

function hasIPv6() {
  const networks = Object.values(networkInterfaces()).flatMap((each) => each ?? []);
  return networks.some(({ family, internal }) => family === 'IPv6' && !internal);
}
