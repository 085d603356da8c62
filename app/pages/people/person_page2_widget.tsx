// An anchor's own card while on the air, with the way to the room's settings.
import { observer } from 'mobx-react-lite';
import { signedIn } from '../../http/signed_in';
import type { AnchorEntity } from '../../model/anchor_entity';
import { usePage, usePageState } from '../../routers/page_context';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { AnchorInfoEditPage } from '../../routers/pages';
import { RetryNotice } from '../../widget/lists/retry_notice';
import { AnchorLevel } from '../../widget/texts/anchor_level';
import { Card, CardHeader, Chip, UserCounts } from './card_parts';
import { PersonCardState } from './person_card_state';

export interface OwnCardProps {
  anchorEntity: AnchorEntity;
  /** Place of the room's type in `list_type`; -1 while unknown. */
  roomType: number;
  /** Names of the room types. */
  list_type?: readonly string[];
  /** Told when the anchor picks another type. */
  refreshRoomType?: (index: number) => void;
}

export const PersonPage2Widget = observer(function PersonPage2Widget(props: OwnCardProps) {
  const { anchorEntity, roomType, list_type = [], refreshRoomType } = props;
  const page = usePage();
  const state = usePageState((card) => new PersonCardState(card, signedIn.id));
  const self = signedIn.user;

  function openSettings() {
    page.close();
    pageStack.push(
      CustomRoute(AnchorInfoEditPage, { anchorEntity, callback: (index) => refreshRoomType?.(index) }),
    );
  }

  return (
    <Card label="我的名片">
      <div className="mb-16 border-b-[0.5px] border-line pt-16">
        <CardHeader
          face={self?.face ?? null}
          name={self?.username ?? null}
          action={
            <button
              className="pressable h-32 shrink-0 rounded-4 bg-gold px-12 text-12 font-semibold text-white"
              onClick={openSettings}
            >
              主播中心
            </button>
          }
        >
          <span className="flex max-w-full items-center gap-6">
            <Chip>{list_type[roomType]}</Chip>
            <AnchorLevel grade={self?.anchorGrade ?? null} />
          </span>
        </CardHeader>
      </div>
      {state.failure && !state.user.id ? (
        <RetryNotice text={state.failure} onRetry={state.getUserInfo} />
      ) : (
        <UserCounts user={state.user} />
      )}
    </Card>
  );
});
