// The card of a live room's anchor. It shows the room's own record, so that both change together.
import { observer } from 'mobx-react-lite';
import { signedIn } from '../../http/signed_in';
import type { AnchorEntity } from '../../model/anchor_entity';
import { usePage } from '../../routers/page_context';
import { CustomRoute, PopRoute, pageStack } from '../../routers/page_stack';
import { AnchorInfoPage, NinePictureAllScreenShow } from '../../routers/pages';
import { FollowUtil } from '../../utils/follow_util';
import { picture } from '../../utils/pictures';
import { UserInfoUtil } from '../../utils/user_info_util';
import { AnchorLevel } from '../../widget/texts/anchor_level';
import { openPartnerChat } from '../message/open_conversation';
import { Card, CardAction, CardActions, CardBar, CardHeader, Chip, Counts } from './card_parts';

/**
 * Draws the card from the room's record and reads counts and follow state from it at each render,
 * so changes to it show at once. Going to the home or the chat closes the card first; blocking,
 * following and enlarging the face don't close it here. On one's own card the action to block is
 * left out.
 */
export const AnchorPageWidget = observer(function AnchorPageWidget(props: { anchorEntity: AnchorEntity }) {
  const { anchorEntity } = props;
  const { id, username, face, roomType, anchorGrade, certName } = anchorEntity;
  const page = usePage();

  function doBlacklist() {
    if (UserInfoUtil.isLoginOrGotoLogin()) void FollowUtil.block(id, username);
  }
  // The home gets the same record, so it can show name and face straight away while it fetches the
  // rest.
  function openHome() {
    page.close();
    pageStack.push(CustomRoute(AnchorInfoPage, { anchor: anchorEntity }));
  }
  function openChat() {
    page.close();
    openPartnerChat({ userId: id, nickname: username, face });
  }
  // Only the full-screen view asks for the large picture; the card's header gets the face as it
  // is.
  const showFace = () =>
    pageStack.push(PopRoute(NinePictureAllScreenShow, { picList: [largeFace(picture(face))], index: 0 }));

  return (
    <Card label="主播名片">
      <CardActions>{id !== signedIn.id && <CardAction onClick={doBlacklist}>拉黑</CardAction>}</CardActions>
      <CardHeader face={face} name={username} onFace={showFace}>
        <span className="flex max-w-full items-center gap-6">
          <Chip>{roomType}</Chip>
          <AnchorLevel grade={anchorGrade} />
        </span>
        {certName && <span className="max-w-full truncate text-12 text-gold">认证：{certName}</span>}
      </CardHeader>
      <Counts
        counts={[
          { value: anchorEntity.follow, label: '关注' },
          { value: anchorEntity.fans, label: '粉丝' },
          { value: anchorEntity.goldSend, label: '送出' },
          { value: anchorEntity.goldReceive, label: '收到' },
        ]}
      />
      <CardBar
        openHome={openHome}
        openChat={openChat}
        isFollow={anchorEntity.isFollow}
        onFollow={() => void FollowUtil.doFollowOrDelete(anchorEntity)}
      />
    </Card>
  );
});

/** The picture host keeps faces in a larger size as well. */
export function largeFace(address: string): string {
  // Puts _500 before the ending and keeps the ending itself: face.png becomes face_500.png. The
  // pattern isn't bound to the end of the address, so a.jpg?v=2 becomes a_500.jpg?v=2. It is
  // case-sensitive, and an address with no such ending, like a.webp or a.PNG, comes back
  // unchanged.
  return address.replaceAll(/\.(jpeg|jpg|png)/g, '_500.$1');
}
