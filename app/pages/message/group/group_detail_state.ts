// What members see of their group and its owner decides about it.
import { makeAutoObservable, runInAction } from 'mobx';
import { Lifetime } from '../../../eventbus/lifetime';
import { type Fields } from '../../../http/dio_manager';
import { ServiceUrl } from '../../../http/service_url';
import { signedIn } from '../../../http/signed_in';
import { type Group, isGroupFlagOn } from '../../../model/group';
import type { PrivateMessage } from '../../../model/private_message';
import type { PageEntry } from '../../../routers/page_stack';
import { ToastUtil } from '../../../utils/toast_util';
import { askFirst } from '../../../widget/dialogs/show_confirm_dialog';
import { type GroupCache, askMembers, changeMember, membersOf, setMembers } from '../engine/group_cache';
import { messaging } from '../messenger';
import { carryOut } from '../../../utils/carry_out';
import { leaveGroup } from './own_groups';
import { GroupInvitation } from './group_invitation';
import { ask } from '../../../http/ask';

export class GroupDetailState {
  readonly invitation: GroupInvitation;
  readonly #id: string;
  readonly #page: PageEntry;
  readonly #opened: Group;
  readonly #life = new Lifetime();

  constructor(page: PageEntry, opened: Group) {
    this.#id = opened.id ?? '';
    this.#page = page;
    this.#opened = opened;
    this.invitation = new GroupInvitation(page, opened);
    makeAutoObservable(this, { invitation: false }, { autoBind: true });
  }

  initState(): void {
    this.invitation.initState();
    const groups = messaging.messenger?.groups;
    if (!groups) return;
    this.#life.add(groups.onEnd(this.#id, this.#page.close));
    void this.load(groups);
  }

  dispose(): void {
    this.#life.end();
  }

  private async load(groups: GroupCache): Promise<void> {
    const failure = await groups.fetch(this.#id);
    if (!this.#page.isClosing) ToastUtil.show(failure);
  }

  get group(): Group {
    return messaging.messenger?.groups.find(this.#id) ?? this.#opened;
  }

  get members(): PrivateMessage[] {
    return membersOf(this.group);
  }

  get self(): PrivateMessage | undefined {
    return this.members.find(({ userId }) => userId === signedIn.id);
  }

  get isOwner(): boolean {
    return this.members[0]?.userId === signedIn.id;
  }

  get takesInvitations(): boolean {
    return isGroupFlagOn(this.group.invite);
  }

  get isMuted(): boolean {
    return isGroupFlagOn(this.group.ban);
  }

  async doGroupInvite(): Promise<void> {
    const invite = !this.takesInvitations;
    const toast = `${invite ? '' : '不'}允许用户邀请好友进入群聊`;
    await this.change(ServiceUrl.DO_GROUP_INVITE, { id: this.#id, invite }, toast, (group) => {
      group.invite = invite;
    });
  }

  doGroupName(name: string): Promise<boolean> {
    return this.change(ServiceUrl.DO_GROUP_NAME, { id: this.#id, name }, '群昵称修改成功', (group) => {
      group.name = name;
    });
  }

  async doGroupBan(): Promise<void> {
    const ban = !this.isMuted;
    const toast = ban ? '全体禁言成功' : '全体解禁成功';
    await this.change(ServiceUrl.DO_GROUP_BAN, { id: this.#id, ban }, toast, (group) => {
      group.ban = ban;
    });
  }

  doGroupRemark(nickname: string): Promise<boolean> {
    return this.changeSelf(ServiceUrl.DO_MEMBER_NICKNAME, { nickname }, '群备注修改成功', { nickname });
  }

  async doGroupMute(): Promise<void> {
    const mute = !this.self?.mute;
    const toast = mute ? '设置消息免打扰成功' : '取消消息免打扰成功';
    await this.changeSelf(ServiceUrl.DO_MEMBER_MUTE, { mute }, toast, { mute });
  }

  setNotice(notice: string): void {
    this.take((group) => {
      group.notice = notice;
    });
  }

  async askToLeave(): Promise<void> {
    // Its members tell whether the group ends with it. Where the user isn't among them, they aren't known yet.
    if (!this.self && !(await this.findMembers())) return;
    // The group may have ended meanwhile.
    if (this.#page.isClosing) return;
    const { isOwner } = this;
    const question = isOwner ? '群主删除并推出群聊该群自动解散，您确认执行该操作？' : '您是否退出该群？';
    askFirst(question, () => void leaveGroup(this.#id, isOwner));
  }

  private findMembers(): Promise<boolean> {
    return carryOut(askMembers(this.#id), (members) => runInAction(() => setMembers(this.group, members)));
  }

  private async change(url: string, fields: Fields, toast: string, take: (group: Group) => void) {
    const isDone = await carryOut(ask.put(url, fields), () => this.take(take));
    if (isDone) ToastUtil.show(toast);
    return isDone;
  }

  private changeSelf(url: string, fields: Fields, toast: string, news: Partial<PrivateMessage>) {
    const { id } = signedIn;
    return this.change(url, { groupId: this.#id, ...fields }, toast, (group) =>
      changeMember(group, id, news),
    );
  }

  private take(change: (group: Group) => void): void {
    const { group } = this;
    runInAction(() => change(group));
    void messaging.messenger?.groups.save(group);
  }
}
