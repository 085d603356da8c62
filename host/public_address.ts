// For addresses that strangers name: they lead to the open internet, never into the operator's network.
//
//   if (isInside(address)) …                        // names a machine there by its number
//   https.get(address, { lookup: lookupPublic })    // fails when its name leads there
import { lookup } from 'node:dns';
import { BlockList, isIP, type LookupFunction } from 'node:net';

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
  const name = hostname.replace(/^\[|\]$/g, '');
  return isIP(name) !== 0 && !isPublicAddress(name);
}

/** The check stands where the name is looked up for the connection, so that the name can't change in between. */
export const lookupPublic: LookupFunction = (hostname, options, done) => {
  lookup(hostname, { ...options, all: true }, (fault, found) => {
    const addresses = (found ?? []).filter(({ address }) => isPublicAddress(address));
    if (fault || addresses.length === 0) done(fault ?? new Error('Not a public address'), []);
    else if (options.all) done(null, addresses);
    else done(null, addresses[0].address, addresses[0].family);
  });
};
