// Finds the addresses of servers. The system's own way, which knows the machine's list of hosts too, keeps one of Node's
// few threads until there is an answer, and every new connection needs one: a single name without an answer, asked for
// again and again, would cut off all other servers.
import type { LookupAddress, LookupOptions } from 'node:dns';
import { lookup } from 'node:dns/promises';
import type { LookupFunction } from 'node:net';

/** For `lookup` among the options of a connection. */
export function lookupBy(
  find: (hostname: string, options: LookupOptions) => Promise<LookupAddress[]>,
): LookupFunction {
  return (hostname, options, done) => {
    find(hostname, options).then(
      (found) => (options.all ? done(null, found) : done(null, found[0].address, found[0].family)),
      (fault) => done(fault, []),
    );
  };
}

const underWay = new Map<string, Promise<LookupAddress[]>>();

/** For servers that the operator or the backend has named. Whoever asks for the same name meanwhile shares the answer. */
export const lookupOnce = lookupBy((hostname, { family, hints }) => {
  const question = JSON.stringify([hostname, family, hints]);
  const asked =
    underWay.get(question) ??
    lookup(hostname, { family, hints, all: true }).finally(() => underWay.delete(question));
  underWay.set(question, asked);
  return asked;
});
