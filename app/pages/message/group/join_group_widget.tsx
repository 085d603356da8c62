// Invites into a group.
import { ask } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import type { Group } from '../../../model/group';
import { usePage } from '../../../routers/page_context';
import type { PageEntry } from '../../../routers/page_stack';
import { whileLoading } from '../../../routers/waiting';
import { ownPicture } from '../../../utils/pictures';
import { ToastUtil } from '../../../utils/toast_util';
import { BigButton } from '../../../widget/buttons/big_button';
import { membersOf } from '../engine/group_cache';
import { GroupPicture } from './group_picture';
import { messaging } from '../messenger';
import { openGroupChat } from '../open_conversation';

interface Props {
  group: Group;
  command: string;
  btnStr: '加入群聊' | '已加入群聊' | '群口令失效';
}

const GROUNDS = {
  加入群聊: 'common/bigbutton2',
  已加入群聊: 'common/bigbutton_pressed',
  群口令失效: 'common/bigbutton2_forbid',
};

export function JoinGroupWidget({ group, command, btnStr }: Props) {
  const page = usePage();

  return (
    <section
      role="dialog"
      aria-label="加入群聊"
      className="relative flex min-h-230 flex-col items-center rounded-t-8 bg-white px-16 pt-24 pb-safe"
    >
      <button className="pressable absolute top-0 right-0 p-14" aria-label="关闭" onClick={page.close}>
        <img src={ownPicture('common/icon_delete')} alt="" className="size-18" />
      </button>
      <GroupPicture members={membersOf(group)} size={60} />
      <h2 className="mt-10 max-w-full truncate text-16 font-semibold">{group.name}</h2>
      <p className="mt-4 mb-20 text-12 text-slate">邀请您加入群聊</p>
      <BigButton
        picture={GROUNDS[btnStr]}
        size="h-44 w-full text-16"
        className="mb-16"
        onTap={() => btnStr === '加入群聊' && void joinGroup(page, group, command)}
      >
        {btnStr}
      </BigButton>
    </section>
  );
}

/** Leads from the invitation into the group's chat. */
export async function joinGroup(invitation: PageEntry, group: Group, command: string): Promise<void> {
  if (invitation.isClosing) return;
  const joined = await whileLoading(join(group, command));
  if (!joined.ok) {
    ToastUtil.show(joined.message);
    return;
  }
  invitation.close();
  openGroupChat(joined.value);
}

/** The group as every screen knows it from now on. */
async function join(group: Group, command: string) {
  const joined = await ask.post(ServiceUrl.DO_MEMBER, { command }, () => group, { ifLost: 'repeat' });
  if (!joined.ok) return joined;
  const groups = messaging.messenger?.groups;
  await groups?.fetch(group.id ?? '');
  return { ok: true as const, value: groups?.find(group.id) ?? group };
}
