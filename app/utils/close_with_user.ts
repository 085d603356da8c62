// What one user has open isn't for the next one on the same phone.
import { reaction, when } from 'mobx';
import { Constant } from '../constant/constant';
import { signedIn } from '../http/signed_in';
import type { PageEntry } from '../routers/page_stack';

/**
 * Closes the page once its user has signed out, or somebody else has signed in; returns what ends it. Whoever is only
 * asked to sign in again goes on there. With a `loss`, the question before leaving, it stays until somebody else comes.
 */
export function closeWithUser(page: PageEntry, loss = () => ''): () => void {
  let owner = signedIn.id;
  return reaction(
    () => signedIn.id || (Constant.openLogin ? owner : ''),
    (id) => {
      if (owner && id !== owner && (id || !loss())) leave(page);
      owner ||= id;
    },
  );
}

/** As `closeWithUser`, for a page that shows the next user what is theirs. */
export function closeWithoutUser(page: PageEntry): void {
  const stop = when(
    () => signedIn.user === null && !Constant.openLogin,
    () => leave(page),
  );
  void page.closed.then(stop);
}

function leave(page: PageEntry): void {
  page.closeSheets();
  page.close();
}
