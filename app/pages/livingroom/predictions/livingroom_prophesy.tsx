// The tab "预言": the room's predictions.
import { observer } from 'mobx-react-lite';
import { CustomRoute, FunctionUtil, pageStack } from '../../../routers/page_stack';
import { AgreementPage } from '../../../routers/pages';
import { MyProphesyDialog } from '../pages';
import { ownPicture } from '../../../utils/pictures';
import { SteadyScroll } from '../../../widget/lists/steady_scroll';
import type { RoomSession } from '../room_session';
import { EmptyTab } from '../tabs/empty_tab';
import { ProphesyItem } from './prophesy_item';

const RULES = 'yywfapp';

export const LivingroomProphesy = observer(function LivingroomProphesy({
  session,
}: {
  session: RoomSession;
}) {
  const { prophesies } = session;
  const { data } = prophesies;
  if (data.length === 0) return <EmptyTab session={session} />;
  return (
    <div className="flex h-full flex-col bg-paper night:bg-midnight">
      <div className="flex shrink-0 justify-end gap-20 p-12">
        <Link
          icon="icon_prediction2"
          onClick={() => FunctionUtil.popDialog2(MyProphesyDialog, { list: data })}
        >
          我的预言
        </Link>
        <Link
          icon="icon_explain"
          onClick={() => pageStack.push(CustomRoute(AgreementPage, { dictKey: RULES }))}
        >
          玩法说明
        </Link>
      </div>
      <SteadyScroll className="min-h-0 grow pb-(--list-end)">
        <div>
          {data.map((prophesy) => (
            <ProphesyItem key={prophesy.id} prophesy={prophesy} prophesies={prophesies} />
          ))}
        </div>
      </SteadyScroll>
    </div>
  );
});

function Link({ icon, onClick, children }: { icon: string; onClick: () => void; children: string }) {
  return (
    <button className="pressable flex items-center gap-3 text-12 text-gold" onClick={onClick}>
      <img src={ownPicture(`live_Horizontal/${icon}`)} alt="" className="size-12" />
      {children}
    </button>
  );
}
