// The conversations as a sheet over a live room, for the anchor who broadcasts.
import { observer } from 'mobx-react-lite';
import { ownPicture } from '../../../utils/pictures';
import { EmptyWidget } from '../../../widget/lists/empty_widget';
import { ConversationList } from './conversation_list';
import { messaging } from '../messenger';

export const PrivatemessageListWidget = observer(function PrivatemessageListWidget() {
  const { messenger } = messaging;
  return (
    <section
      className="flex h-350 max-h-[56.25dvh] flex-col overflow-hidden rounded-t-8 bg-white pb-safe"
      aria-label="我的私信"
    >
      <h2 className="flex h-44 shrink-0 items-center gap-6 border-b-[0.5px] border-line px-16 text-12 font-semibold">
        <img src={ownPicture('mobile_Live/icon_message2')} alt="" className="size-20" />
        我的私信
      </h2>
      <div className="min-h-0 grow">
        {messenger ? (
          <ConversationList messenger={messenger} isInRoom />
        ) : (
          <EmptyWidget image="video_message/blank_message" text="您还没有消息哦~" />
        )}
      </div>
    </section>
  );
});
