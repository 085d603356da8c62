// Under the title of a chat: offers to follow the partner.
import { observer } from 'mobx-react-lite';
import { usePageState } from '../../../routers/page_context';
import { ownPicture } from '../../../utils/pictures';
import { buttonGround } from '../../../widget/buttons/button_ground';
import { FollowHint } from './follow_hint';

export const FollowPrompt = observer(function FollowPrompt({ partnerId }: { partnerId: string }) {
  const hint = usePageState(() => new FollowHint(partnerId));
  if (!hint.isShown) return null;
  return (
    <aside className="m-12 mb-0 flex shrink-0 animate-[fade-in_.2s] items-center gap-8 rounded-8 bg-white px-12 py-10 text-12 shadow-[0_1px_4px_rgb(0_0_0/6%)]">
      <img src={ownPicture('video_message/icon_warning')} alt="" className="size-18" />
      <p className="min-w-0 grow truncate">回关以后便于联系哦~</p>
      <button className="pressable -my-10 shrink-0 px-4 py-10 text-mist" onClick={hint.ignore}>
        忽略
      </button>
      <button
        className="pressable h-28 w-60 shrink-0 rounded-4 text-white"
        style={buttonGround('common/button_default')}
        onClick={hint.follow}
      >
        {hint.button}
      </button>
    </aside>
  );
});
