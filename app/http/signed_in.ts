// Who is signed in. The preference store holds it; services and screens watch `signedIn`.
import { makeAutoObservable, reaction } from 'mobx';
import { HotEventBusUtils } from '../eventbus/event_bus_util';
import { OnRefreshLoginStatusEvent } from '../eventbus/events';
import { UserInfo, toStoredUser } from '../model/user_info';
import { preferences } from '../platform/preferences';
import { SpUtil } from '../platform/sp_util';

class SignedIn {
  user: UserInfo | null = null;

  constructor() {
    // A computed value would wait for the news of what another tab has stored.
    makeAutoObservable(this, { token: false });
  }

  /** The id, or the empty text. */
  get id(): string {
    return this.user?.id ?? '';
  }

  /** What requests prove the user by; read from the store, which another tab may have changed. */
  get token(): string {
    return SpUtil.getString('userToken');
  }

  save(user: UserInfo): void {
    keepUnread(this.id, user.id);
    // First, since other tabs begin to ask as the user once they hear of the id.
    SpUtil.putString('userToken', user.token);
    SpUtil.putObject('userinfo', toStoredUser(user));
    SpUtil.putString('userId', user.id);
    this.reload();
  }

  /**
   * Stores a newer record of the signed-in user. An answer for somebody who has signed out meanwhile
   * changes nothing. The stored token stays, whatever the record says: only signing in brings another.
   */
  refresh(askedFor: string, user: UserInfo, token?: string): boolean {
    // Another tab may have signed somebody else in, which the store knows sooner than `user`.
    if (!askedFor || askedFor !== SpUtil.getString('userId') || user.id !== askedFor) return false;
    if (token) SpUtil.putString('userToken', token);
    SpUtil.putObject('userinfo', toStoredUser({ ...user, token: this.token }));
    this.reload();
    return true;
  }

  forget(): void {
    keepUnread(this.id, '');
    // First, or other tabs would show for a moment somebody without a name.
    SpUtil.putString('userId', '');
    SpUtil.putObject('userinfo', null);
    SpUtil.putString('userToken', '');
    this.reload();
  }

  /** A copy of its own for every caller; empty when nobody is signed in. */
  copy(): UserInfo {
    const id = SpUtil.getString('userId');
    const stored = SpUtil.getObject('userinfo');
    // On a full phone the record may be missing, or be another window's last user's. The backend has it.
    return stored?.id === id ? UserInfo.fromJson(stored) : UserInfo.create({ id, token: this.token });
  }

  /** Shows at once what something has cost; the record that the backend sends next says it for good. */
  spend(userId: string, currency: 'gold' | 'silver', amount: number): void {
    if (!this.user || this.id !== userId) return;
    this.user[currency] = Math.max(0, this.user[currency] - amount);
  }

  /** Runs `act` whenever somebody else is signed in, or nobody any more; returns what ends it. */
  onChange(act: () => void): () => void {
    return reaction(() => this.id, act);
  }

  /** Takes over what the store says, after its opening or a change in another tab. */
  reload(): void {
    this.user = SpUtil.getString('userId') ? this.copy() : null;
  }
}

/** What one user hasn't read yet waits for them; the next one has their own. */
function keepUnread(before: string, now: string): void {
  if (before === now) return;
  const counters = ['showReddot', 'fansCount', 'systemCount'];
  const keyOf = (counter: string, id: string) => `${counter} ${id}`;
  for (const counter of counters) {
    if (before) SpUtil.putInt(keyOf(counter, before), SpUtil.getInt(counter));
    SpUtil.putInt(counter, now ? SpUtil.getInt(keyOf(counter, now)) : 0);
  }
}

export const signedIn = new SignedIn();

preferences.onForeignChange((key) => {
  if (key !== 'userId' && key !== 'userinfo') return;
  const before = signedIn.id;
  signedIn.reload();
  if (signedIn.id && signedIn.id !== before)
    HotEventBusUtils.fire(new OnRefreshLoginStatusEvent(true, false));
});
