// The live rooms and short videos that the user has watched.
import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import type { AnchorEntity } from '../../model/anchor_entity';
import type { Video } from '../../model/video';
import { usePageState } from '../../routers/page_context';
import { ownPicture } from '../../utils/pictures';
import { StartPage } from '../../utils/start_live_room';
import { Tabs } from '../../widget/bars/tabs';
import { TitleBar } from '../../widget/bars/title_bar';
import { IconButton } from '../../widget/buttons/icon_button';
import { EmptyWidget } from '../../widget/lists/empty_widget';
import { RefreshList } from '../../widget/lists/refresh_list';
import { FaceImage } from '../../widget/pictures/face_image';
import { NetImage } from '../../widget/pictures/net_image';
import { AboutTime } from '../../widget/texts/about_time';
import { openVideo } from '../video/videos';
import { ROOMS, VIDEOS, WatchHistory, type Watched } from './watch_history';

export function WatchHistoryPage() {
  const [tab, setTab] = useState(0);
  const [rooms] = useState(() => new WatchHistory(ROOMS));
  const [videos] = useState(() => new WatchHistory(VIDEOS));
  return (
    <div className="flex h-full flex-col bg-paper">
      <TitleBar
        title="观看历史"
        action={
          <IconButton
            icon="personal_center/img_erase"
            label="清空"
            size="my-13 ml-24 size-18"
            onClick={() => [rooms, videos][tab].askToClear()}
          />
        }
      />
      <div className="min-h-0 grow">
        <Tabs titles={['直播', '视频']} index={tab} onSelect={setTab} isScrollable className="h-40 bg-white">
          <History of={rooms}>{(room) => <RoomRow {...room} />}</History>
          <History of={videos}>{(video) => <VideoRow {...video} />}</History>
        </Tabs>
      </div>
    </div>
  );
}

interface HistoryProps<T> {
  of: WatchHistory<T>;
  children: (row: Watched<T>) => ReactNode;
}

function History<T>({ of, children }: HistoryProps<T>) {
  const history = usePageState(() => of);
  return (
    <RefreshList
      list={history.list}
      className="pb-safe"
      lineClassName="px-12 pt-10"
      empty={<EmptyWidget image="home/img_blank" text="您还没有观看记录哦~" />}
    >
      {(row) => (
        <div className="relative rounded-8 bg-white shadow-[0_1px_6px_rgb(0_0_0/4%)]">
          {children(row)}
          <span className="absolute right-8 bottom-6 flex">
            <IconButton
              icon="video_message/icon_more"
              label="更多"
              size="m-4 size-24"
              onClick={() => history.openMenu(row)}
            />
          </span>
        </div>
      )}
    </RefreshList>
  );
}

const ROW = 'pressable flex w-full gap-12 p-10 text-left';

function Time({ time }: { time: number }) {
  return (
    <span className="truncate rounded-4 bg-paper px-4 text-10 leading-18 text-mist">
      <AboutTime time={time} />
    </span>
  );
}

function RoomRow({ thing: room, time }: Watched<AnchorEntity>) {
  return (
    <button className={ROW} onClick={() => StartPage.startLiveRoom(room)}>
      <NetImage src={room.cover} fallback="cover.jpg" className="h-74 w-120 shrink-0 rounded-4" />
      <span className="flex min-w-0 grow flex-col justify-between">
        <span className="truncate text-14 font-semibold">{room.name}</span>
        <span className="flex items-center gap-6">
          <img
            src={ownPicture(room.playState ? 'home/animation_tab_live2.gif' : 'home/tab_live_not_start')}
            alt={room.playState ? '直播中' : '未开播'}
            className="h-16 w-47 shrink-0"
          />
          <Time time={time} />
        </span>
        <span className="flex items-center gap-6 pr-30 text-12 text-slate">
          <FaceImage src={room.face} className="size-20 shrink-0 rounded-full" />
          <span className="truncate">{room.username}</span>
        </span>
      </span>
    </button>
  );
}

const VideoRow = observer(function VideoRow({ thing: video, time }: Watched<Video>) {
  function open() {
    if (video.state) openVideo(video);
  }
  return (
    <button className={ROW} aria-disabled={!video.state} onClick={open}>
      {video.state ? (
        <NetImage src={video.videoCover} fallback="cover.jpg" className="h-62 w-110 shrink-0 rounded-4" />
      ) : (
        <img
          src={ownPicture('personal_center/BG_no_effect')}
          alt="视频已失效"
          className="h-62 w-110 shrink-0 rounded-4"
        />
      )}
      <span className="flex min-w-0 grow flex-col justify-between">
        <span className="line-clamp-2 text-14 leading-20 font-semibold wrap-anywhere">{video.title}</span>
        <span className="flex pr-30">
          <Time time={time} />
        </span>
      </span>
    </button>
  );
});
