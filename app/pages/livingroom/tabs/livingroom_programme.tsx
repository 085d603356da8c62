// The tab "节目单": what the room will broadcast.
import { ask, rowsOf } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import { Programme } from '../../../model/broadcast';
import { DateUtil } from '../../../utils/date_util';
import type { RoomSession } from '../room_session';
import { CoverRow, IconText } from './cover_row';
import { RoomTabList } from './room_tab_list';

export function LivingroomProgramme({ session }: { session: RoomSession }) {
  return (
    <RoomTabList
      session={session}
      load={() => ask.get(ServiceUrl.GET_PROGRAMME, { roomId: session.id }, rowsOf(Programme))}
      id={({ id }) => id}
      header={<div className="h-10" />}
    >
      {({ title, cover, startTime }) => (
        <CoverRow
          // Other kinds of files can't be shown.
          cover={/\.(png|jpe?g)/.test(cover ?? '') ? cover : null}
          fallback="cover.jpg"
          title={title}
        >
          <IconText icon="live/icon_time">
            {DateUtil.getAboutDate('yyyy-MM-dd HH:mm:ss', startTime ?? 0)} 播出
          </IconText>
        </CoverRow>
      )}
    </RoomTabList>
  );
}
