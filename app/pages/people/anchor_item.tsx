// Rows that show a person with a follow button: an anchor, or anybody whom a search found.
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import type { AnchorEntity } from '../../model/anchor_entity';
import type { RoomUserInfo } from '../../model/user_info';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { AnchorInfoPage } from '../../routers/pages';
import { type Followable, FollowUtil } from '../../utils/follow_util';
import { openAnchor } from '../../utils/open_anchor';
import { ownPicture } from '../../utils/pictures';
import { SubStringUtil } from '../../utils/sub_string_util';
import { AnchorLevel } from '../../widget/texts/anchor_level';
import { FollowText } from '../../widget/buttons/follow_text';
import { FaceImage } from '../../widget/pictures/face_image';
import { openPersonCard } from './open_person_card';

/**
 * Offers two rows, one for an anchor's record and one for a user's, which both leave the drawing
 * to PersonRow and differ in what a tap opens. PersonRow gets the record itself, not copies of its
 * values: it observes what it shows, and it hands the same object to FollowUtil when the follow
 * button is pressed. The anchor's row adds its level and room type as children below the fans.
 */
export const AnchorItem = observer(function AnchorItem({ anchor }: { anchor: AnchorEntity }) {
  return (
    <PersonRow person={anchor} isAnchor open={() => pageStack.push(CustomRoute(AnchorInfoPage, { anchor }))}>
      <span className="mt-4 flex items-center gap-6 text-10">
        <AnchorLevel grade={anchor.anchorGrade} />
        {anchor.roomType && (
          <span className="truncate rounded-2 bg-[#f1f2f4] px-6 leading-16 text-slate">
            {anchor.roomType}
          </span>
        )}
      </span>
    </PersonRow>
  );
});

/**
 * For a user, isAnchor settles two things: whether the picture carries the badge, and whether a
 * tap leads to openAnchor or to the person's card. Only the id is passed on, since this record is
 * no AnchorEntity.
 */
export const AnchorItem2 = observer(function AnchorItem2({ user }: { user: RoomUserInfo }) {
  function open() {
    if (user.isAnchor) openAnchor(user.id);
    else openPersonCard(user.id);
  }
  return <PersonRow person={user} isAnchor={user.isAnchor} open={open} />;
});

/**
 * Asks for no more than what the row shows and what following needs, so that records of both kinds
 * fit without being converted. Face and username may be null.
 */
interface Props {
  person: Followable & { face: string | null; username: string | null };
  isAnchor: boolean;
  open: () => void;
  children?: ReactNode;
}

/**
 * The two buttons lie side by side, not one inside the other, so a press on follow doesn't open
 * the person as well. The first takes the width that is left and may shrink, which cuts a long
 * name short before it can push the follow button out. Only a plain true counts as pressed, while
 * FollowText gets isFollow as it stands.
 */
const PersonRow = observer(function PersonRow({ person, isAnchor, open, children }: Props) {
  return (
    // Whole line heights: the next row would lie over part of a hairline.
    <div className="flex items-center border-b-[0.5px] border-line bg-white pr-16">
      <button
        className="pressable flex min-w-0 grow items-center gap-12 py-12 pl-16 text-left"
        onClick={open}
      >
        <span className="relative size-52 shrink-0">
          <FaceImage src={person.face} className="size-full rounded-full" />
          {isAnchor && (
            <img src={ownPicture('home/label')} alt="主播" className="absolute right-0 bottom-0 size-16" />
          )}
        </span>
        <span className="min-w-0 grow">
          <span className="block truncate text-15 leading-21 font-semibold">{person.username}</span>
          <span className="mt-2 block text-12 leading-17 text-slate">
            粉丝 {SubStringUtil.formatSubString(person.fans)}
          </span>
          {children}
        </span>
      </button>
      <button
        className="pressable ml-12 py-8"
        aria-pressed={person.isFollow === true}
        onClick={() => void FollowUtil.doFollowOrDelete(person)}
      >
        <FollowText isFollow={person.isFollow} width={60} height={30} />
      </button>
    </div>
  );
});
