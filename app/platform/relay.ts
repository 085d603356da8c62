// Addresses of other servers, as the page can reach them.

type Page = Pick<Location, 'protocol' | 'host' | 'origin'>;

/**
 * A secure page may not load plain http, and a browser drops the sockets of servers that don't repeat the offered
 * protocol: the host passes both on. Everything else is reached directly.
 */
export function reach(address: string, page: Page = location) {
  return /^https:/i.test(address) ? address : relay(address, page);
}

/** `path` may be a full address. */
export function reachPicture(folder: string, path: string) {
  return reach(/^(https?|data):/.test(path) ? path : folder + path.replace(/^\//, ''));
}

/** For requests whose answer the page reads: other servers needn't allow that to a page. */
export function reachForReading(address: string, page: Page = location) {
  return relay(address, page);
}

function relay(address: string, page: Page) {
  const [, scheme, rest] = /^(https?|wss?):\/\/(.*)$/is.exec(address) ?? [];
  if (!scheme || address.startsWith(`${page.origin}/`)) return address;
  const socket = scheme.toLowerCase().startsWith('ws');
  const origin = socket ? `${page.protocol === 'https:' ? 'wss' : 'ws'}://${page.host}` : page.origin;
  return `${origin}/relay/${scheme.toLowerCase()}/${rest}`;
}
