// Finds the addresses of servers. The system's own way, which knows the machine's list of hosts too, keeps one of Node's
// threads until there is an answer, of which two at a time look up names. Every new connection needs one: a single name
// without an answer, asked for again and again, would cut off all other servers.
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

const underWay = new Map<string, Set<Promise<LookupAddress[]>>>();
const answered = new Set<string>();

/** For servers that the operator or the backend has named. Who comes while a name is looked up shares the answer. */
export function findKnown(hostname: string, { family, hints }: LookupOptions = {}): Promise<LookupAddress[]> {
  const question = JSON.stringify([hostname, family, hints]);
  const asked = underWay.get(question) ?? new Set();
  underWay.set(question, asked);
  // A question can get lost on its way, and hold up its server for seconds. Where there was an answer, it is asked twice.
  if (asked.size < (answered.has(question) ? 2 : 1)) {
    const answer = lookup(hostname, { family, hints, all: true });
    asked.add(answer);
    answer
      .then(
        () => answered.add(question),
        () => answered.delete(question),
      )
      .finally(() => asked.delete(answer));
  }
  return Promise.any(asked).catch(({ errors: [fault] }: AggregateError) => {
    throw fault;
  });
}

export const lookupKnown = lookupBy(findKnown);
