// What one user has open isn't for the next one on the same phone.
import { reaction } from 'mobx';
import { signedIn } from '../../http/signed_in';
import type { PageEntry } from '../../routers/page_stack';

/** Closes the page once somebody else signs in; returns what ends it. Who only signs in again goes on there. */
export function closeWithUser(page: PageEntry): () => void {
  let owner = signedIn.id;
  return reaction(
    () => signedIn.id,
    (id) => {
      if (owner && id && id !== owner) page.close();
      owner ||= id;
    },
  );
}
