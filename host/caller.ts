// Whom the host asks other servers for. These may trust the host's own machine more than strangers, so everything that
// leaves for a caller passes here and says for whom:
//
//   fetchFor(request.raw, `${apiUrl}live`)
//   https.get(address, { headers: headersFor(request.raw, { accept: 'text/html' }) })
import type { IncomingMessage, OutgoingHttpHeaders } from 'node:http';
import { type RequestInit, fetch } from 'undici';
import { connections } from './connections';
import { isPublicAddress } from './public_address';

/** Pages can't set `User-Agent`, by which the backend tells the platforms apart; this header stands in for it. */
const PLATFORM = 'x-client-platform';
/** For those whose platform isn't known. The backend knows this one and "IOS". */
export const ANY_PLATFORM = 'Android';

export type Caller = Pick<IncomingMessage, 'headers' | 'socket'>;

export function headersFor<T extends OutgoingHttpHeaders>(caller: Caller, headers: T) {
  return { ...headers, 'x-forwarded-for': addressesOf(caller) };
}

/** The `User-Agent` with which the caller's request goes on; undefined for a browser's own. */
export function platformOf({ headers }: Pick<Caller, 'headers'>): string | undefined {
  return headers[PLATFORM]?.toString();
}

export function fetchFor(
  caller: Caller,
  address: string | URL,
  { headers, ...request }: Omit<RequestInit, 'headers'> & { headers?: Record<string, string> } = {},
) {
  return fetch(address, {
    ...request,
    headers: headersFor(caller, { 'user-agent': platformOf(caller) ?? ANY_PLATFORM, ...headers }),
    dispatcher: connections,
  });
}

/** The caller's, after those that proxies in between have named. Never empty: one that has hung up has none. */
export function addressesOf({ headers, socket }: Caller) {
  return [headers['x-forwarded-for'], socket.remoteAddress ?? 'unknown'].filter(Boolean).join(', ');
}

/** The same one by one, as `isIP` knows them. */
export function listAddresses(caller: Caller): string[] {
  return addressesOf(caller)
    .split(',')
    .map((address) => address.trim().replace(/^::ffff:|%.*$/g, ''));
}

/** For limits: the nearest address outside the operator's network. A caller can make up those before it. */
export function outsideAddressOf(caller: Caller): string {
  const addresses = listAddresses(caller);
  return addresses.findLast(isPublicAddress) ?? addresses.join();
}
