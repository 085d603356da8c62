// Who is picked for a new group, to join one, or to leave it.
import { makeAutoObservable, observable, runInAction, when } from 'mobx';
import { HotEventBusUtils } from '../../../eventbus/event_bus_util';
import { OnPrivateMessageEvent, OnRefreshGroupEvent } from '../../../eventbus/events';
import { type Answer, ask } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import { signedIn } from '../../../http/signed_in';
import { Group } from '../../../model/group';
import { PrivateMessage, newMessageId } from '../../../model/private_message';
import { CustomRoute, type PageEntry, pageStack } from '../../../routers/page_stack';
import { ChatRoomGroupPage } from '../pages';
import { whileLoading } from '../../../routers/waiting';
import { ToastUtil } from '../../../utils/toast_util';
import { askFirst } from '../../../widget/dialogs/show_confirm_dialog';
import { Search } from '../../../widget/lists/searched_list';
import { membersOf, setMembers } from '../engine/group_cache';
import { MessageType } from '../engine/message_types';
import { serviceClock } from '../engine/service_clock';
import { leaveGroup, newGroup } from './own_groups';
import type { Messenger } from '../messenger';
import { carryOut } from '../../../utils/carry_out';

/** Named in the name of a new group, its founder among them. */
const MOST_NAMED = 4;

/** People are picked to found a group, to be added to one, or to be removed from it. */
export type PickPurpose = 'found' | 'add' | 'remove';

export class AddFriendState {
  readonly search = new Search<PrivateMessage>({
    rows: () => this.candidates,
    nameOf: ({ nickname }) => nickname,
  });
  readonly purpose: PickPurpose;
  /** By id, so that they stay when the list comes anew. */
  readonly #picked = observable.set<string>();
  readonly #page: PageEntry;
  readonly #messenger: Messenger;
  readonly #group: Group | undefined;
  /** Made already; only its members may be missing yet. */
  #founded: Group | null = null;
  #stopWatching = () => {};

  constructor(page: PageEntry, messenger: Messenger, purpose: PickPurpose, group?: Group) {
    this.purpose = purpose;
    this.#page = page;
    this.#messenger = messenger;
    this.#group = group;
    makeAutoObservable(this, { search: false, purpose: false }, { autoBind: true });
  }

  initState(): void {
    if (!this.removes) this.#messenger.friends.refresh();
    if (this.#group) this.#stopWatching = this.#messenger.groups.onEnd(this.#group.id, this.#page.close);
  }

  dispose(): void {
    this.#stopWatching();
  }

  get candidates(): readonly PrivateMessage[] {
    if (this.removes) return this.members.slice(1);
    return this.#messenger.friends.all.filter(({ userId }) => userId !== signedIn.id);
  }

  /** Why there is nobody to pick; `retry` asks again. */
  get failure(): string {
    return this.candidates.length === 0 && !this.removes ? this.#messenger.friends.answer.failure : '';
  }

  get isLoading(): boolean {
    return !this.removes && this.#messenger.friends.isUnknown;
  }

  async retry(): Promise<void> {
    await this.#messenger.friends.answer.load();
  }

  /** Is in the group already. */
  isLocked({ userId }: PrivateMessage): boolean {
    return !this.removes && this.members.some((member) => member.userId === userId);
  }

  isPicked(person: PrivateMessage): boolean {
    return this.#picked.has(person.userId ?? '') || this.isLocked(person);
  }

  toggle(person: PrivateMessage): void {
    if (this.isLocked(person)) return;
    const id = person.userId ?? '';
    if (!this.#picked.delete(id)) this.#picked.add(id);
  }

  get count(): number {
    return this.candidates.filter(this.isPicked).length;
  }

  async act(): Promise<void> {
    if (this.chosen.length === 0) return;
    const group = this.#group;
    if (!group) await this.create();
    else if (!this.removes) await this.add(group);
    else if (this.chosen.length < this.candidates.length) await this.remove(group);
    else askFirst('移除后该群自动解散，您确认执行该操作？', () => void this.remove(group));
  }

  /** The user has signed out, and somebody else perhaps in. */
  private get isOver(): boolean {
    return this.#messenger.userId !== signedIn.id;
  }

  private get removes(): boolean {
    return this.purpose === 'remove';
  }

  private get members(): PrivateMessage[] {
    return this.#group ? membersOf(this.#group) : [];
  }

  /** Whom the button is about to act on. */
  get chosen(): PrivateMessage[] {
    return this.candidates.filter((person) => !this.isLocked(person) && this.isPicked(person));
  }

  private async create(): Promise<void> {
    const founded = await whileLoading(this.found());
    if (this.isOver) return;
    if (!founded.ok) {
      ToastUtil.show(founded.message);
      return;
    }
    const chat = pageStack.push(CustomRoute(ChatRoomGroupPage, { group: founded.value, isNew: true }));
    // Not before the chat covers it.
    void when(() => chat.isSettled).then(this.#page.close);
  }

  /** Goes on to its end though nobody waits any more. */
  private async found(): Promise<Answer<Group>> {
    const { chosen } = this;
    const made: Answer<Group> = this.#founded ? { ok: true, value: this.#founded } : await this.make(chosen);
    if (!made.ok) return made;
    this.#founded = made.value;
    const joined = await this.bringIn(made.value, chosen);
    return joined.ok ? made : joined;
  }

  private async make(chosen: readonly PrivateMessage[]): Promise<Answer<Group>> {
    const { id: userId, username, face } = signedIn.copy();
    const founder = PrivateMessage.create({ userId, nickname: username, face, mute: false });
    const name = [founder, ...chosen]
      .slice(0, MOST_NAMED)
      .map(({ nickname }) => nickname)
      .join('、');
    const founded = await ask.post(ServiceUrl.DO_GROUP, { name }, Group.fromJson, { ifLost: newGroup(name) });
    if (!founded.ok) return founded;
    // The closed database would never answer.
    if (this.isOver) return { ok: false, message: '' };
    const group = { ...founded.value, name, ban: false, notice: '', mute: false, invite: true };
    setMembers(group, [founder]);
    const { groups } = this.#messenger;
    await groups.save(group);
    return { ok: true, value: groups.find(group.id) ?? group };
  }

  private async add(group: Group): Promise<void> {
    const joined = await whileLoading(this.bringIn(group, this.chosen));
    if (joined.ok) this.#page.close();
    else ToastUtil.show(joined.message);
  }

  private async bringIn(group: Group, chosen: readonly PrivateMessage[]): Promise<Answer<unknown>> {
    const fields = { groupId: group.id, userId: idsOf(chosen) };
    const joined = await ask.post(ServiceUrl.DO_GROUP_MEMBER, fields, String, { ifLost: 'repeat' });
    if (joined.ok) this.setMembers(group, [...membersOf(group), ...chosen]);
    return joined;
  }

  private async remove(group: Group): Promise<void> {
    const { chosen, members } = this;
    const left = members.filter(({ userId }) => !this.#picked.has(userId ?? ''));
    // Nobody keeps a group alone.
    if (left.length === 1) return leaveGroup(group.id ?? '', true);
    const fields = { groupId: group.id, userId: idsOf(chosen) };
    const request = ask.delete(ServiceUrl.DO_GROUP_REMOVE, fields);
    const isDone = await carryOut(request, () => {
      this.setMembers(group, left);
      void this.tellRemoved(group, chosen);
    });
    if (isDone) this.#page.close();
  }

  private setMembers(group: Group, members: readonly PrivateMessage[]): void {
    runInAction(() => setMembers(group, members));
    void this.#messenger.groups.save(group);
    HotEventBusUtils.fire(new OnRefreshGroupEvent(group.id ?? ''));
  }

  /** A line in the group's chat, on this phone only. */
  private async tellRemoved({ id: roomId }: Group, removed: readonly PrivateMessage[]): Promise<void> {
    const notice = PrivateMessage.create({
      id: newMessageId(),
      roomId,
      type: MessageType.MEMBERS_REMOVED,
      time: serviceClock.now,
      nickname: '管理员',
      body: JSON.stringify(removed.map((person) => PrivateMessage.toJson(person))),
    });
    await this.#messenger.store.addReceived([notice]);
    HotEventBusUtils.fire(new OnPrivateMessageEvent('im.receive', [notice]));
  }
}

const idsOf = (people: readonly PrivateMessage[]) => people.map(({ userId }) => userId).join();
