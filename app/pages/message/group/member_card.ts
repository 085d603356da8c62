// Opens the card of a group's member, on which the owner can mute them.
import { runInAction } from 'mobx';
import { signedIn } from '../../../http/signed_in';
import type { Group } from '../../../model/group';
import { RoomUserInfo } from '../../../model/user_info';
import { showLightSheet } from '../../../routers/page_stack';
import { PersonPageGroupWidget } from '../../../routers/pages';
import { membersOf, changeMember } from '../engine/group_cache';
import { messaging } from '../messenger';

export function openMemberCard(group: Group, userId: string): void {
  const members = membersOf(group);
  const member = members.find((each) => each.userId === userId);
  showLightSheet(PersonPageGroupWidget, {
    roomUserInfo: RoomUserInfo.create({ userid: userId, username: member?.nickname, face: member?.face }),
    ban: member?.ban === true,
    groupId: group.id ?? '',
    isGroupUser: members[0]?.userId === signedIn.id,
    doBan: (ban) => {
      runInAction(() => changeMember(group, userId, { ban }));
      void messaging.messenger?.groups.save(group);
    },
  });
}
