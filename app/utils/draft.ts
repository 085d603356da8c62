// What a user has typed somewhere and not sent yet. It outlives the page, the sheet and the app.
import { signedIn } from '../http/signed_in';
import { SpUtil } from '../platform/sp_util';

/** The places where one could write since the app's start. */
const names = new Set<string>();

const keyOf = (userId: string, name: string) => `draft ${userId} ${name}`;

// What was typed before signing in goes on with whoever signs in, and is newer than what they left there.
signedIn.onChange(() => {
  if (signedIn.id) for (const name of names) takeOver(name);
});

function takeOver(name: string): void {
  const text = SpUtil.getString(keyOf('', name));
  if (!text) return;
  SpUtil.putString(keyOf(signedIn.id, name), text);
  SpUtil.putString(keyOf('', name), null);
}

export class Draft {
  readonly #name: string;

  /** Each place where one writes has a `name` of its own. */
  constructor(name: string) {
    this.#name = name;
    names.add(name);
  }

  /** A guest's may be from before the app's start. */
  get text(): string {
    return SpUtil.getString(keyOf(signedIn.id, this.#name)) || SpUtil.getString(keyOf('', this.#name));
  }

  type(text: string): void {
    if (signedIn.id && SpUtil.getString(keyOf('', this.#name))) SpUtil.putString(keyOf('', this.#name), null);
    SpUtil.putString(keyOf(signedIn.id, this.#name), text || null);
  }

  /** Whoever has sent this text needs it no more, also when somebody else is signed in by now. */
  drop(text: string, userId: string): void {
    for (const key of [keyOf(userId, this.#name), keyOf('', this.#name)]) {
      if (SpUtil.getString(key) === text) SpUtil.putString(key, null);
    }
  }
}
