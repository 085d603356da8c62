// What other servers answer stands under the app's own origin. A document of theirs that is opened there must not act
// with the app's rights, and read its token.
import type { IncomingHttpHeaders } from 'node:http';
import { only } from './forward';

/**
 * Of all others, some speak for the whole origin: they empty its storage, have the browser ask for a password in its
 * name, or have a proxy in front of the host send files of the operator's.
 */
const ANSWERED = [
  'accept-ranges',
  // For fonts of a sandboxed page, which has no origin.
  'access-control-allow-origin',
  'age',
  'cache-control',
  'content-disposition',
  'content-encoding',
  'content-length',
  'content-range',
  'content-type',
  'date',
  'etag',
  'expires',
  'last-modified',
  'location',
  'vary',
  // Has such a proxy pass a stream on as it comes.
  'x-accel-buffering',
];

export function sandboxed(headers: IncomingHttpHeaders): IncomingHttpHeaders {
  return {
    ...only(headers, ...ANSWERED),
    'content-security-policy': 'sandbox allow-scripts allow-forms allow-popups',
    'x-content-type-options': 'nosniff',
  };
}
