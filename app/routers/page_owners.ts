// What one user has open isn't for the next one on the same phone: once its user has gone, every page, sheet and dialog
// closes by itself, unless it is declared as a `publicPage`. What was opened before signing in leads on, and is from
// then on that user's.
import { reaction } from 'mobx';
import { Constant } from '../constant/constant';
import { signedIn } from '../http/signed_in';
import type { PageEntry, PageStack } from './page_stack';

export function closeWithOwners(stack: PageStack): void {
  reaction(
    () => [signedIn.id, Constant.openLogin],
    () => {
      // Lowest first: what lies under another one leaves unseen.
      for (const entry of stack.open) {
        if (isLeftBehind(entry)) entry.close();
        else if (!entry.route.isPublic) entry.owner ||= signedIn.id;
      }
    },
  );
}

/** Whoever is only asked to sign in again goes on there. What is half written waits until somebody else comes. */
function isLeftBehind({ owner, loss }: PageEntry): boolean {
  if (!owner || owner === signedIn.id) return false;
  return signedIn.id !== '' || (!Constant.openLogin && !loss());
}
