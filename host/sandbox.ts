// What other servers answer stands under the app's own origin. A document of theirs that is opened there must not act
// with the app's rights, and read its token.
import type { IncomingHttpHeaders } from 'node:http';
import { without } from './forward';

export function sandboxed(headers: IncomingHttpHeaders): IncomingHttpHeaders {
  return {
    ...without(headers, 'set-cookie', 'service-worker-allowed'),
    'content-security-policy': 'sandbox allow-scripts allow-forms allow-popups',
    'x-content-type-options': 'nosniff',
  };
}
