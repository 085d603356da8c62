// What a user has typed somewhere and not sent yet. It outlives the page, the sheet and the app.
import { signedIn } from '../http/signed_in';
import { SpUtil } from '../platform/sp_util';

export class Draft {
  readonly #name: string;

  /** `name` tells the places where one writes apart. */
  constructor(name: string) {
    this.#name = name;
  }

  /** What was typed before signing in goes on with whoever signs in. */
  get text(): string {
    return SpUtil.getString(this.#keyOf(signedIn.id)) || SpUtil.getString(this.#keyOf(''));
  }

  type(text: string): void {
    if (signedIn.id && SpUtil.getString(this.#keyOf(''))) SpUtil.putString(this.#keyOf(''), null);
    SpUtil.putString(this.#keyOf(signedIn.id), text || null);
  }

  /** Whoever has sent this text needs it no more, also when somebody else is signed in by now. */
  drop(text: string, userId: string): void {
    for (const key of [this.#keyOf(userId), this.#keyOf('')]) {
      if (SpUtil.getString(key) === text) SpUtil.putString(key, null);
    }
  }

  #keyOf(userId: string): string {
    return `draft ${userId} ${this.#name}`;
  }
}
