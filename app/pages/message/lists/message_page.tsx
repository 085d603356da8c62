// The tab "消息": conversations, friends and groups, and the way to begin a group.
import { makeAutoObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { usePage } from '../../../routers/page_context';
import { CustomDownToTopRoute, PopRoute, pageStack } from '../../../routers/page_stack';
import { AddFriendPage } from '../pages';
import { ownPicture } from '../../../utils/pictures';
import { signedIn } from '../../../http/signed_in';
import { UserInfoUtil } from '../../../utils/user_info_util';
import { EmptyWidget } from '../../../widget/lists/empty_widget';
import { LoadingWidget } from '../../../widget/lists/loading_widget';
import { Popupwindow } from '../../../widget/dialogs/popupwindow';
import { TabBar, TabPager } from '../../../widget/bars/tabs';
import { GroupCommand } from '../group/group_command';
import { type Messenger, messaging } from '../messenger';
import { MyFriendPage } from './my_friend_page';
import { MyGroupPage } from './my_group_page';
import { MyMessagePage } from './my_message_page';

const TITLES = ['消息', '好友', '群组'];

class MessagePageState {
  tab = 0;

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  showTab(index: number): void {
    this.tab = index;
  }
}

export const MessagePage = observer(function MessagePage() {
  const [state] = useState(() => new MessagePageState());
  const { tab, showTab } = state;
  return (
    <div className="flex h-full flex-col bg-white pt-safe">
      <header className="flex h-40 shrink-0 items-center border-b-[0.5px] border-line">
        <TabBar titles={TITLES} index={tab} onSelect={showTab} isScrollable className="h-full grow" />
        <button className="pressable h-full shrink-0 px-16" aria-label="更多" onClick={openMenu}>
          <img src={ownPicture('video_message/icon_add2')} alt="" className="size-24" />
        </button>
      </header>
      <TabPager index={tab} onSettle={showTab}>
        <OfUser empty="您还没有消息哦~">{(messenger) => <MyMessagePage messenger={messenger} />}</OfUser>
        <OfUser empty="赶紧去添加好友吧~">{(messenger) => <MyFriendPage messenger={messenger} />}</OfUser>
        <OfUser empty="赶紧加入群聊吧~">{(messenger) => <MyGroupPage messenger={messenger} />}</OfUser>
      </TabPager>
    </div>
  );
});

interface OfUserProps {
  /** Said to guests. */
  empty: string;
  children: (messenger: Messenger) => ReactNode;
}

/** Begins anew with each user, so that nobody sees what was the last one's. */
const OfUser = observer(function OfUser({ empty, children }: OfUserProps) {
  const { messenger } = messaging;
  if (messenger) {
    return (
      <div key={messenger.userId} className="h-full">
        {children(messenger)}
      </div>
    );
  }
  return signedIn.id ? <LoadingWidget /> : <EmptyWidget image="video_message/blank_message" text={empty} />;
});

function openMenu(): void {
  pageStack.push(PopRoute(Popupwindow, { top: 'calc(var(--safe-top) + 40px)', children: <Menu /> }));
}

function Menu() {
  const page = usePage();
  const items = [
    {
      icon: 'video_message/icon_chat',
      text: '发起群聊',
      act: () => pageStack.push(CustomDownToTopRoute(AddFriendPage, { purpose: 'found' })),
    },
    { icon: 'video_message/icon_add', text: '口令进群', act: () => void GroupCommand.paste() },
  ];
  return (
    <div className="rounded-4 bg-white py-4 shadow-[0_2px_12px_rgb(0_0_0/16%)]">
      {items.map(({ icon, text, act }) => (
        <button
          key={text}
          className="pressable flex h-40 w-full items-center gap-8 px-14 text-14"
          onClick={() => {
            page.close();
            if (UserInfoUtil.isLoginOrGotoLogin()) act();
          }}
        >
          <img src={ownPicture(icon)} alt="" className="size-20 object-contain" />
          {text}
        </button>
      ))}
    </div>
  );
}
