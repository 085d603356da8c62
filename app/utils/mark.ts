// What the signed-in user sets and takes away again with a tap: a like, a collection, a follow, a reminder.
// One request at a time for each thing; the wish last tapped wins, and the backend's answer decides.
import { observable, runInAction, when } from 'mobx';
import type { Answer } from '../http/ask';
import { signedIn } from '../http/signed_in';
import type { Truth } from '../http/write';
import { ToastUtil } from './toast_util';
import { UserInfoUtil } from './user_info_util';

interface Options<T> {
  id: (thing: T) => string | null;
  isOn: (thing: T) => boolean | null;
  /** Asks for it, and answers how things stand afterwards. */
  send: (thing: T, on: boolean) => Promise<Answer<boolean>>;
  /** Notes it in the record, and tells whoever keeps another one. */
  take: (thing: T, isOn: boolean) => void;
}

export class Mark<T> {
  /** By id, from the tap until the last answer. */
  readonly #wishes = observable.map<string, boolean>();
  readonly #options: Options<T>;

  constructor(options: Options<T>) {
    this.#options = options;
  }

  /** How it will stand if nothing goes wrong; for buttons that don't wait for the answer. */
  isWanted(thing: T): boolean {
    return this.#wishes.get(this.#options.id(thing) ?? '') ?? this.#options.isOn(thing) === true;
  }

  isWaiting(thing: T): boolean {
    return this.#wishes.has(this.#options.id(thing) ?? '');
  }

  /** Resolves when every tap so far has been answered: for lists of what is marked. */
  settled(): Promise<void> {
    return when(() => this.#wishes.size === 0);
  }

  /**
   * Wishes for the other state than the one that its button shows. Unless the button follows `isWanted`, a
   * second tap before the answer means the same as the first.
   */
  async tap(thing: T, wish = this.#options.isOn(thing) !== true): Promise<void> {
    const id = this.#options.id(thing);
    if (!id || !UserInfoUtil.isLoginOrGotoLogin()) return;
    const isUnderWay = this.#wishes.has(id);
    runInAction(() => this.#wishes.set(id, wish));
    if (!isUnderWay) await this.#carryOut(thing, id, wish);
  }

  /** `isAgain`: the backend has just answered the opposite. */
  async #carryOut(thing: T, id: string, wish: boolean, isAgain = false): Promise<void> {
    const user = signedIn.id;
    const answer = await this.#options.send(thing, wish);
    if (user !== signedIn.id) {
      runInAction(() => this.#wishes.delete(id));
      return;
    }
    const latest = this.#wishes.get(id) ?? wish;
    // Another window had set it already, and a toggle has taken it away.
    const isTurnedBack = answer.ok && answer.value !== wish && latest === wish && !isAgain;
    // Tapped again meanwhile: on to what is wanted now.
    const isChanged = answer.ok && latest !== wish && latest !== answer.value;
    runInAction(() => {
      if (answer.ok && !isTurnedBack) this.#options.take(thing, answer.value);
      if (!isChanged && !isTurnedBack) this.#wishes.delete(id);
    });
    if (isChanged || isTurnedBack) await this.#carryOut(thing, id, latest, isTurnedBack);
    else if (!answer.ok) ToastUtil.show(answer.message);
  }
}

/** Reads the answer of the backend's toggles, which know no direction: "1" is on and "-1" is off. */
export function readToggled(json: unknown): boolean {
  if (json !== '1' && json !== '-1') throw new TypeError('neither on nor off');
  return json === '1';
}

/** After a lost answer of such a toggle, which sent again would turn back: `read` tells how it stands. */
export function standsAs(wish: boolean, read: () => Promise<Answer<boolean | null>>): Truth<boolean> {
  return {
    async find() {
      const now = await read();
      return now.ok ? { ok: true, value: now.value === wish ? wish : undefined } : now;
    },
  };
}
