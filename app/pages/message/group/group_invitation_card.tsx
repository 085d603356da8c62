// In a group that was just created: how to bring others in.
import { observer } from 'mobx-react-lite';
import type { Group } from '../../../model/group';
import { usePageState } from '../../../routers/page_context';
import { BigButton } from '../../../widget/buttons/big_button';
import { IconButton } from '../../../widget/buttons/icon_button';
import { GroupInvitation } from './group_invitation';

interface Props {
  group: Group;
  onClose: () => void;
}

export const GroupInvitationCard = observer(function GroupInvitationCard({ group, onClose }: Props) {
  const invitation = usePageState((page) => new GroupInvitation(page, group));
  return (
    <aside className="relative m-12 mb-0 no-scrollbar flex max-h-1/2 shrink-0 flex-col gap-10 overflow-y-auto rounded-8 bg-white p-16 shadow-[0_1px_4px_rgb(0_0_0/6%)]">
      <h2 className="text-18 font-semibold">邀请群成员</h2>
      <p className="line-clamp-6 shrink-0 text-14 wrap-anywhere whitespace-pre-line">{invitation.text}</p>
      <BigButton size="h-44 w-full text-16" onTap={invitation.copy}>
        复制群口令
      </BigButton>
      <p className="text-12 text-mist">
        用户通过私信或评论发送群口令，对方“长按”—“复制”，即可进入该群。
        站外用户（微信、QQ等）复制该口令至本平台，即可进入该群。
      </p>
      <div className="absolute top-12 right-12">
        <IconButton icon="mobile_Live/icon_delete2" label="关闭" size="size-34" onClick={onClose} />
      </div>
    </aside>
  );
});
