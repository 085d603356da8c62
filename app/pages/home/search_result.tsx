// What a search found, in three tabs: live rooms, short videos, users.
import { observer } from 'mobx-react-lite';
import type { ReactElement, ReactNode } from 'react';
import type { AnchorEntity } from '../../model/anchor_entity';
import type { RoomUserInfo } from '../../model/user_info';
import type { Video } from '../../model/video';
import { ownPicture } from '../../utils/pictures';
import { EmptyWidget } from '../../widget/lists/empty_widget';
import { RefreshList } from '../../widget/lists/refresh_list';
import { AnchorItem2 } from '../people/anchor_item';
import { VideoItem } from './room_card';
import { VideoRecordItem } from '../video/video_record_item';
import type { Found, SearchResults } from './search_results';

export function SearchResult({ found }: { found: SearchResults<AnchorEntity> }) {
  return (
    <ResultList found={found} columns={2} className="px-6">
      {(room) => <VideoItem room={room} />}
    </ResultList>
  );
}

export function SearchVideoResult({ found }: { found: SearchResults<Video> }) {
  return <ResultList found={found}>{(video) => <VideoRecordItem video={video} />}</ResultList>;
}

export function SearchAnchorResult({ found }: { found: SearchResults<RoomUserInfo> }) {
  return <ResultList found={found}>{(user) => <AnchorItem2 user={user} />}</ResultList>;
}

interface Props<T extends Found> {
  found: SearchResults<T>;
  children: (row: T) => ReactNode;
  columns?: number;
  /** Paddings beside the rows. */
  className?: string;
}

function ResultList<T extends Found>(props: Props<T>) {
  const { found, children, columns, className } = props;
  return (
    <RefreshList
      list={found.results}
      columns={columns}
      className="pb-safe"
      lineClassName={className}
      header={<div className="h-12" />}
      below={<Recommendations {...props} />}
      empty={<EmptyWidget image="home/img_blank" text="什么都没有找到啊~" />}
    >
      {children}
    </RefreshList>
  );
}

const Recommendations = observer(function Recommendations<T extends Found>(props: Props<T>) {
  const { found, children, columns = 1, className } = props;
  if (!found.showsRecommendations) return null;
  return (
    <section className="mt-40">
      <h2 className="flex items-center gap-8 p-12 text-16 font-bold">
        <img src={ownPicture('video_message/icon_recommend')} alt="" className="h-19 w-16 object-contain" />
        为您推荐
      </h2>
      <div
        className={className}
        style={{ display: 'grid', gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))` }}
      >
        {found.recommendations.map((row) => (
          <div key={row.id}>{children(row)}</div>
        ))}
      </div>
    </section>
  );
}) as <T extends Found>(props: Props<T>) => ReactElement | null;
