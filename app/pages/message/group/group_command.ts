// The text that invites into a group. It is found on the clipboard, or pasted, and offers to join.
import type { ComponentProps } from 'react';
import { type Answer, ask } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import { one, record, truth } from '../../../model/codec';
import { Group } from '../../../model/group';
import { clipboard } from '../../../platform/clipboard';
import { SpUtil } from '../../../platform/sp_util';
import { FunctionUtil, showSheet } from '../../../routers/page_stack';
import { whileLoading } from '../../../routers/waiting';
import { ToastUtil } from '../../../utils/toast_util';
import { ModifyValueDialog } from '../../../widget/dialogs/modify_value_dialog';
import { askMembers, setMembers } from '../engine/group_cache';
import { JoinGroupWidget } from './join_group_widget';
import { signedIn } from '../../../http/signed_in';

const INVITATION = '【长按口令，点击复制或加群即可进入群聊】';
/** The last text of the clipboard that was dealt with. */
const DEALT_WITH = 'commandValue';

const CommandInfo = record('CommandInfo', { state: truth, data: one(() => Group) });

/** What `findCommand` reads the command from. */
export const invitationTo = ({ name }: Group, command: string) =>
  `${INVITATION}\n邀请你加入群聊“${name}”${command}`;

type Invitation = Pick<ComponentProps<typeof JoinGroupWidget>, 'group' | 'btnStr'>;

interface Found {
  command: string;
  /** Nothing but an invitation looks like this. */
  isCertain: boolean;
}

/** Any other text is the user's own business: all but a single word stays on the phone. */
export function findCommand(text: string): Found | null {
  // The group's name may hold quotes too.
  const command = text.slice(text.lastIndexOf('”') + 1).trim();
  if (text.startsWith(INVITATION)) return { command, isCertain: true };
  return text.includes('”') && /^\S{1,32}$/.test(command) ? { command, isCertain: false } : null;
}

export const GroupCommand = {
  /** At the start and on each return to the app, or after a message was copied. */
  async check(isFromStart: boolean): Promise<void> {
    if (!signedIn.user) return;
    if (isFromStart && !(await clipboard.canReadUnasked())) return;
    const text = isFromStart ? await clipboard.read() : clipboard.written;
    const found = text && findCommand(text);
    if (!found) return;
    const isKnown = SpUtil.getString(DEALT_WITH) === text;
    if (!isFromStart || !found.isCertain) SpUtil.putString(DEALT_WITH, text);
    if (isFromStart && found.isCertain) await clipboard.write('');
    if (!isFromStart || !isKnown) await GroupCommand.getGroupCommand(found);
  },

  /** For phones on which an app may not look at the clipboard by itself. */
  async paste(): Promise<void> {
    const text = await clipboard.read();
    const found = text && findCommand(text);
    if (found) {
      await GroupCommand.getGroupCommand({ ...found, isCertain: true }, true);
      return;
    }
    FunctionUtil.popDialog(ModifyValueDialog, {
      title: '口令进群',
      hint: '粘贴群口令',
      action: '加入',
      value: (typed) => {
        const command = findCommand(typed)?.command ?? typed;
        return GroupCommand.getGroupCommand({ command, isCertain: true }, true);
      },
    });
  },

  /** False when it invites into no group. `isAwaited`: the user has just asked for it. */
  async getGroupCommand({ command, isCertain }: Found, isAwaited = false): Promise<boolean> {
    const asked = lookUp(command, isCertain);
    const found = await (isAwaited ? whileLoading(asked) : asked);
    if (found.ok && found.value) {
      showSheet(JoinGroupWidget, { ...found.value, command });
      return true;
    }
    if (!found.ok && isCertain) ToastUtil.show(found.message);
    if (found.ok && isAwaited) ToastUtil.show('群口令失效');
    return false;
  },
};

/** The group with its members; null for a text that invites into none. */
async function lookUp(command: string, isCertain: boolean): Promise<Answer<Invitation | null>> {
  const info = await ask.post(ServiceUrl.GET_GROUP_COMMANDINFO, { command }, CommandInfo.fromJson, {
    ifLost: 'retry',
  });
  if (!info.ok) return info;
  const { state, data: group } = info.value;
  if (!group || !(state || isCertain)) return { ok: true, value: null };
  const members = await askMembers(group.id);
  // Members that can't be read keep nobody out.
  if (!members.ok && !members.rowsSent) return members;
  const known = members.ok ? members.value : [];
  const own = known.find(({ userId }) => userId === signedIn.id);
  setMembers(group, known);
  if (own) group.mute = own.mute;
  return { ok: true, value: { group, btnStr: !state ? '群口令失效' : own ? '已加入群聊' : '加入群聊' } };
}
