// The tab "节目单": what the room will broadcast.
import { observer } from 'mobx-react-lite';
import { askList } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import { Programme } from '../../../model/broadcast';
import { usePageState } from '../../../routers/page_context';
import { DateUtil } from '../../../utils/date_util';
import type { RoomSession } from '../room_session';
import { CoverRow, IconText } from './cover_row';
import { EmptyTab } from './empty_tab';
import { RoomList } from './room_list';

export const LivingroomProgramme = observer(function LivingroomProgramme({
  session,
}: {
  session: RoomSession;
}) {
  const { rows } = usePageState(
    () => new RoomList(() => askList(ServiceUrl.GET_PROGRAMME, { roomId: session.id }, Programme)),
  );
  if (rows?.length === 0) return <EmptyTab session={session} />;
  return (
    <div className="h-full overflow-y-auto overscroll-contain bg-white pt-10 pb-safe night:bg-midnight">
      {rows?.map(({ id, title, cover, startTime }) => (
        <CoverRow
          key={id}
          // Other kinds of files can't be shown.
          cover={/\.(png|jpe?g)/.test(cover ?? '') ? cover : null}
          fallback="cover.jpg"
          title={title}
        >
          <IconText icon="live/icon_time">
            {DateUtil.getAboutDate('yyyy-MM-dd HH:mm:ss', startTime ?? 0)} 播出
          </IconText>
        </CoverRow>
      ))}
    </div>
  );
});
