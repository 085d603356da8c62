// The signed-in user and other people.
import { any_, int, record, text, truth, type JsonObject, type RecordOf } from './codec';

/** The signed-in user's own account. */
export const UserInfo = record('UserInfo', {
  id: text,
  username: text,
  phone: text,
  face: text,
  sex: int,
  pay: int,
  gold: int,
  goldAll: int,
  goldReceive: int,
  userExp: int,
  anchorExp: int,
  follow: int,
  fans: int,
  honor: text,
  certname: text,
  intro: text,
  isAnchor: truth,
  wxOpenid: text,
  mpOpenid: text,
  loginNumber: int,
  loginTime: int,
  createTime: int,
  updateTime: int,
  userGrade: int,
  isChat: int,
  wxName: text,
  token: text,
  silver: int,
  silverAll: int,
  signInTimes: int,
  receive: int,
  signIn: int,
  anchorGrade: int,
  password: text,
  area: any_,
  isAgent: truth,
});
export type UserInfo = RecordOf<typeof UserInfo>;

/** Another user. `uid` is a connection to the room chat, `userid` its user, `id` the user elsewhere. */
export const RoomUserInfo = record('RoomUserInfo', {
  uid: text,
  userid: text,
  username: text,
  face: text,
  userGrade: int,
  anchorGrade: int,
  goldSend: int,
  follow: int,
  id: text,
  sex: int,
  createTime: int,
  silverSend: int,
  fans: int,
  isFollow: truth,
  isChatBan: truth,
  isFriend: truth,
  isAnchor: truth,
});
export type RoomUserInfo = RecordOf<typeof RoomUserInfo>;

/** A blocked user. */
export const BlackList = record('BlackList', {
  id: text,
  username: text,
  face: text,
  sex: int,
  createTime: int,
});
export type BlackList = RecordOf<typeof BlackList>;

/** The form kept on the phone: it tells whether a password is set, never which. */
export function toStoredUser(user: UserInfo): JsonObject {
  return { ...UserInfo.toJson(user), password: user.password ? '********' : null };
}
