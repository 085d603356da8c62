// Who stands in one of the host's own networks: the TVs there are theirs to use, and nobody else's.
import type { IncomingMessage } from 'node:http';
import { BlockList, isIP } from 'node:net';
import { networkInterfaces } from 'node:os';
import { listAddresses } from '../caller';

export function isNeighbour(request: IncomingMessage): boolean {
  const own = new BlockList();
  for (const { cidr, family } of Object.values(networkInterfaces()).flatMap((each) => each ?? [])) {
    const [network, prefix] = (cidr ?? '').split('/');
    if (prefix) own.addSubnet(network, Number(prefix), family === 'IPv4' ? 'ipv4' : 'ipv6');
  }
  // Proxies in between count too: a caller can only add to the list.
  return listAddresses(request).every(
    (address) => isIP(address) !== 0 && own.check(address, isIP(address) === 4 ? 'ipv4' : 'ipv6'),
  );
}
