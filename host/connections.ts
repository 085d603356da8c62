// The connections on which the host sends its callers' requests to other servers.
import type { IncomingHttpHeaders } from 'node:http';
import { setDefaultAutoSelectFamilyAttemptTimeout } from 'node:net';
import { Agent, Client, type Dispatcher } from 'undici';
import { lookupKnown } from './lookup';

export const CONNECT_TIMEOUT = 5_000;
// Of a name's addresses Node would give each 250 ms, and a distant server needs more. Several may be dead.
setDefaultAutoSelectFamilyAttemptTimeout(600);
/** A little longer than the app waits for an answer. */
export const ANSWER_TIMEOUT = 65_000;
/** As much of a body as any server takes in, also of a request that it refuses unread. */
const TAKEN_ANYWAY = 16 * 1024;

export const CONNECTION: Client.Options = {
  connect: { timeout: CONNECT_TIMEOUT, lookup: lookupKnown },
  headersTimeout: ANSWER_TIMEOUT,
  // Streams pause for as long as their anchor does. Other answers get a limit below.
  bodyTimeout: 0,
};

/**
 * A server may refuse a request before it has read the body, and never read the rest: whoever came next on that
 * connection would wait for ever. So long bodies have a connection of their own. The server isn't told that it is the
 * last request there, or it would hang up on the body, and the answer be lost.
 */
const longBodiesApart: Dispatcher.DispatcherComposeInterceptor = (dispatch) => (request, handler) => {
  const { 'content-length': length = Infinity } = request.headers as IncomingHttpHeaders;
  if (!request.body || !request.origin || Number(length) <= TAKEN_ANYWAY) return dispatch(request, handler);
  const own = new Client(request.origin, CONNECTION);
  const isTaken = own.dispatch(request, handler);
  // Once it has its answer.
  void own.close();
  return isTaken;
};

/** The time limit of an answer that goes on for as long as its viewer stays. */
export const ENDLESS = 0;

// Every viewer of a stream keeps one busy.
const streams = new Agent({ ...CONNECTION, connections: null });

/** Whoever looks for a free connection looks past all busy ones, and streams are busy for hours. */
const streamsApart: Dispatcher.DispatcherComposeInterceptor = (dispatch) => (request, handler) => {
  if (request.bodyTimeout !== ENDLESS) return dispatch(request, handler);
  return streams.dispatch({ ...request, headersTimeout: ANSWER_TIMEOUT }, handler);
};

export const connections = new Agent({ ...CONNECTION, connections: null }).compose(
  longBodiesApart,
  streamsApart,
);
