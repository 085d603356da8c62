// Many servers lead on to machines of their own, where a stream or a picture really lies. If nobody has named those, a phone
// that came back with such an address couldn't be told from a stranger who has thought it up. So the host goes there itself,
// on the open internet alone.
import type { IncomingHttpHeaders } from 'node:http';
import { Agent, type Dispatcher } from 'undici';
import { ANSWER_TIMEOUT, CONNECTION, CONNECT_TIMEOUT, ENDLESS } from './connections';
import type { KnownHosts } from './known_hosts';
import { isInside, lookupPublic } from './public_address';

const MOST = 5;

const outside = new Agent({
  ...CONNECTION,
  connections: null,
  connect: { timeout: CONNECT_TIMEOUT, lookup: lookupPublic },
});

/** For streams; all other redirects go to the phone. */
export function followOutside(known: KnownHosts): Dispatcher.DispatcherComposeInterceptor {
  return (dispatch) => (request, handler) =>
    dispatch(request, request.bodyTimeout === ENDLESS ? following(known, request, handler) : handler);
}

function following(
  known: KnownHosts,
  request: Dispatcher.DispatchOptions,
  handler: Dispatcher.DispatchHandler,
  redirects = 0,
): Dispatcher.DispatchHandler {
  let next: URL | undefined;
  return {
    onRequestStart: (...start) => handler.onRequestStart?.(...start),
    onResponseStart(controller, status, headers, text) {
      const place = status >= 300 && status < 400 ? placeIn(headers, request) : undefined;
      if (place && !known.names(place.host) && !isInside(place)) {
        next = place;
        // What comes with a redirect may have no end.
        controller.abort(new Error('Redirected'));
      } else handler.onResponseStart?.(controller, status, headers, text);
    },
    onResponseData: (...data) => handler.onResponseData?.(...data),
    onResponseEnd: (...end) => handler.onResponseEnd?.(...end),
    onResponseError(controller, fault) {
      if (!next) handler.onResponseError?.(controller, fault);
      else if (redirects === MOST) handler.onResponseError?.(controller, new Error('Too many redirects'));
      else {
        const { origin, host, pathname, search } = next;
        const headers = { ...(request.headers as IncomingHttpHeaders), host, authorization: undefined };
        const there = {
          ...request,
          origin,
          path: pathname + search,
          headers,
          headersTimeout: ANSWER_TIMEOUT,
        };
        outside.dispatch(there, following(known, there, handler, redirects + 1));
      }
    },
  };
}

function placeIn({ location }: IncomingHttpHeaders, { origin, path }: Dispatcher.DispatchOptions) {
  const from = `${origin}${path}`;
  const place = location && URL.canParse(location, from) ? new URL(location, from) : undefined;
  return place?.protocol.startsWith('http') ? place : undefined;
}
