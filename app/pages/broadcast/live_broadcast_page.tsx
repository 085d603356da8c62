// The anchor's screen: the camera's picture, and over it first what can be set up, then the broadcast with its chat.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { useCallback, useLayoutEffect, useRef } from 'react';
import { usePage, useBack, usePageState } from '../../routers/page_context';
import { askFirst } from '../../widget/dialogs/show_confirm_dialog';
import { RoomChatList } from '../livingroom/chat/chat_list';
import { CountDownWidget } from './count_down_widget';
import { Broadcast } from './broadcast';
import { LiveBottom, LiveTitle, NetworkAndTimeWidget } from './live_controls';
import { SetUp } from './set_up';

/** What differs from phone to phone. */
export interface Looks {
  startButton: string;
  /** A new cover is cut to the form of covers first. */
  cropsCover: boolean;
  /** The chat can be read while the broadcast pauses. */
  chatsWhilePaused: boolean;
  isInputBlack: boolean;
}

const ANDROID: Looks = {
  startButton: 'common/bigbutton2',
  cropsCover: true,
  chatsWhilePaused: false,
  isInputBlack: true,
};
const OTHERS: Looks = {
  startButton: 'mobile_Live/button',
  cropsCover: false,
  chatsWhilePaused: true,
  isInputBlack: false,
};

export const LiveBroadcastPage = () => <BroadcastPage looks={ANDROID} />;
export const LiveBroadcastPage2 = () => <BroadcastPage looks={OTHERS} />;

const BroadcastPage = observer(function BroadcastPage({ looks }: { looks: Looks }) {
  const broadcast = usePageState((page) => new Broadcast(page));
  const page = usePage();
  const { phase, isPaused } = broadcast;
  const isPreparing = phase === 'preparing';
  const askToFinish = useCallback(() => {
    if (broadcast.phase === 'preparing' || page.isClosing) return false;
    askFirst('您确认关闭直播？', broadcast.finish);
    return true;
  }, [broadcast, page]);
  useBack(askToFinish);
  return (
    <div className="relative h-full overflow-hidden bg-midnight" data-look="night">
      <Preview publisher={broadcast.publisher} />
      {isPaused && (
        <CountDownWidget onFinish={(isTimeUp) => (isTimeUp ? broadcast.finish() : void broadcast.resume())} />
      )}
      {phase === 'counting' && (
        <p
          key={broadcast.count}
          className="pointer-events-none absolute inset-0 flex animate-[grow-in_1s_linear] items-center justify-center text-[120px] font-bold text-white"
          role="timer"
        >
          {broadcast.count}
        </p>
      )}
      {isPreparing ? (
        <SetUp broadcast={broadcast} looks={looks} />
      ) : (
        <div className="pointer-events-none absolute inset-0 flex flex-col pt-safe pb-safe *:pointer-events-auto">
          <LiveTitle broadcast={broadcast} />
          <NetworkAndTimeWidget broadcast={broadcast} />
          <div className={clsx('flex min-h-0 grow flex-col', isPaused && 'pointer-events-none!')}>
            {(!isPaused || looks.chatsWhilePaused) && <RoomChatList session={broadcast} isOverVideo />}
          </div>
          <LiveBottom broadcast={broadcast} isInputBlack={looks.isInputBlack} askToFinish={askToFinish} />
        </div>
      )}
      <CameraButton broadcast={broadcast} />
    </div>
  );
});

/** While there is no picture, although it was asked for. */
const CameraButton = observer(function CameraButton({ broadcast }: { broadcast: Broadcast }) {
  const { problem, stream } = broadcast.publisher.camera;
  // Going on after a pause asks for it again by itself.
  if (stream || !problem || broadcast.isPaused) return null;
  return (
    <button
      className="pressable absolute inset-x-0 top-[38%] mx-auto h-36 w-160 rounded-full border border-white/60 text-14 text-white"
      onClick={() => void broadcast.openCamera()}
    >
      打开摄像头
    </button>
  );
});

const Preview = observer(function Preview({ publisher }: Pick<Broadcast, 'publisher'>) {
  const place = useRef<HTMLDivElement>(null);
  const { stream, isMirrored } = publisher.camera;
  useLayoutEffect(() => {
    if (publisher.preview) place.current?.append(publisher.preview);
  }, [publisher]);
  return (
    <div className="absolute inset-0">
      <div
        ref={place}
        className={clsx(
          'absolute inset-0 *:size-full *:object-cover',
          isMirrored && '-scale-x-100',
          !stream && 'invisible',
        )}
      />
    </div>
  );
});
