// The notice whose tap opened the app. It is taken out of the address before anything else: loading the page again would
// open it again, as would going back to an entry of the history that was made of that address.
import type { PushMessage } from './push_notice';

let notice = typeof location === 'undefined' ? null : takeFromAddress();

/** Once. */
export function takeOpeningNotice(): PushMessage | null {
  const taken = notice;
  notice = null;
  return taken;
}

function takeFromAddress(): PushMessage | null {
  const address = new URL(location.href);
  const text = address.searchParams.get('notice');
  if (text === null) return null;
  address.searchParams.delete('notice');
  history.replaceState(history.state, '', address);
  return readLinked(text);
}

/** Anybody can write a link: all that one can do is to open a room. */
function readLinked(text: string): PushMessage | null {
  try {
    const notice: unknown = JSON.parse(text);
    if (typeof notice !== 'object' || notice === null || !('type' in notice) || !('id' in notice))
      return null;
    const { type, id } = notice;
    return type === '1' && typeof id === 'string' ? { type, id, tapped: true } : null;
  } catch {
    return null;
  }
}
