// The card of a user in a room, and that of a member of a group. They differ in where the viewer may mute.
import { observer } from 'mobx-react-lite';
import type { RoomUserInfo } from '../../model/user_info';
import { usePage, usePageState } from '../../routers/page_context';
import { CustomScaleRoute, pageStack } from '../../routers/page_stack';
import { PreviewImagesWidget } from '../../routers/pages';
import { openAnchor } from '../../utils/open_anchor';
import { picture } from '../../utils/pictures';
import { RetryNotice } from '../../widget/lists/retry_notice';
import { UserLevel } from '../../widget/texts/user_level';
import { openPartnerChat } from '../message/open_conversation';
import { Card, CardAction, CardActions, CardBar, CardHeader, UserCounts } from './card_parts';
import { type MutingPlace, PersonCardState, groupOf, ownRoom } from './person_card_state';

export interface PersonProps {
  roomUserInfo: RoomUserInfo;
  /** The viewer may mute in the own room. */
  ban: boolean;
}

export function PersonPageWidget({ roomUserInfo, ban }: PersonProps) {
  return <PersonCard userid={roomUserInfo.userid} place={ban ? ownRoom : null} />;
}

export interface MemberProps {
  roomUserInfo: RoomUserInfo;
  /** Muted in the group now. */
  ban: boolean;
  groupId: string;
  /** The viewer may mute there. */
  isGroupUser: boolean;
  doBan: (ban: boolean) => void;
}

export function PersonPageGroupWidget({ roomUserInfo, ban, groupId, isGroupUser, doBan }: MemberProps) {
  return (
    <PersonCard userid={roomUserInfo.userid} place={isGroupUser ? groupOf(groupId, ban, doBan) : null} />
  );
}

const PersonCard = observer(function PersonCard(props: { userid: string; place: MutingPlace | null }) {
  const page = usePage();
  const state = usePageState((card) => new PersonCardState(card, props.userid, props.place));
  const { user } = state;
  const { id, username, face } = user;

  function openHome() {
    page.close();
    openAnchor(id);
  }
  function openChat() {
    page.close();
    openPartnerChat({ userId: id, nickname: username, face });
  }
  const showFace = () =>
    pageStack.push(CustomScaleRoute(PreviewImagesWidget, { images: [picture(face)], index: 0 }));

  if (state.failure && !id) {
    return (
      <Card label="用户名片">
        <RetryNotice text={state.failure} onRetry={state.getUserInfo} />
      </Card>
    );
  }
  const block = id && !state.isOwn && <CardAction onClick={state.doBlacklist}>拉黑</CardAction>;
  const mute = id && state.canMute && (
    <CardAction onClick={state.doBanList}>{state.isMuted ? '解禁' : '禁言'}</CardAction>
  );
  const isInRoom = props.place === ownRoom;
  return (
    <Card label="用户名片">
      <CardActions>
        {isInRoom && mute}
        {block}
        {!isInRoom && mute}
      </CardActions>
      <CardHeader face={face} name={username} onFace={showFace}>
        <span className="h-16">{id && <UserLevel grade={user.userGrade} />}</span>
      </CardHeader>
      <UserCounts user={user} />
      <CardBar
        isWaiting={!id}
        openHome={user.isAnchor ? openHome : undefined}
        openChat={openChat}
        isFollow={user.isFollow}
        onFollow={state.doFollowOrDelete}
      />
    </Card>
  );
});
