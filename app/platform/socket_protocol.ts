// What a socket offers as its protocol. Browsers take only letters, digits and some signs for one, and a token may hold
// others: those go to the host in letters, and it gives the other server the very text.
import { base64url } from './base64url';

const ALLOWED = /^[\w!#$%&'*+.^`|~-]+$/;
const IN_LETTERS = 'base64url.';

export function toProtocol(text: string): string {
  return ALLOWED.test(text) && !text.startsWith(IN_LETTERS) ? text : IN_LETTERS + base64url(text);
}

export function fromProtocol(protocol: string): string {
  if (!protocol.startsWith(IN_LETTERS)) return protocol;
  const letters = protocol.slice(IN_LETTERS.length);
  return atob(letters.replaceAll('-', '+').replaceAll('_', '/'));
}
