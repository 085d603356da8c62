// Addresses of other servers, as the page can reach them.

/**
 * A secure page may not load plain http, and a browser drops the sockets of servers that don't repeat the offered
 * protocol: the host passes both on. Everything else is reached directly.
 */
export function reach(address: string, page: Pick<Location, 'protocol' | 'host' | 'origin'> = location) {
  const [, scheme, rest] = /^(http|ws|wss):\/\/(.*)$/is.exec(address) ?? [];
  if (!scheme || address.startsWith(`${page.origin}/`)) return address;
  const socket = scheme.toLowerCase() !== 'http';
  const origin = socket ? `${page.protocol === 'https:' ? 'wss' : 'ws'}://${page.host}` : page.origin;
  return `${origin}/relay/${scheme.toLowerCase()}/${rest}`;
}
