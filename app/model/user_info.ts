// The signed-in user and other people.
import { always, any_, int, record, text, truth, type JsonObject, type RecordOf } from './codec';

/** The signed-in user's own account. */
export const UserInfo = record('UserInfo', {
  id: always(text),
  username: always(text),
  phone: always(text),
  face: always(text),
  sex: always(int),
  pay: always(int),
  gold: always(int),
  goldAll: always(int),
  goldReceive: always(int),
  userExp: always(int),
  anchorExp: always(int),
  follow: always(int),
  fans: always(int),
  honor: always(text),
  certname: always(text),
  intro: always(text),
  isAnchor: always(truth),
  wxOpenid: always(text),
  mpOpenid: always(text),
  loginNumber: always(int),
  loginTime: always(int),
  createTime: always(int),
  updateTime: always(int),
  userGrade: always(int),
  isChat: int,
  wxName: always(text),
  token: always(text),
  silver: always(int),
  silverAll: always(int),
  signInTimes: always(int),
  receive: always(int),
  signIn: always(int),
  anchorGrade: always(int),
  password: always(text),
  area: any_,
  isAgent: always(truth),
});
export type UserInfo = RecordOf<typeof UserInfo>;

/** Another user. `uid` is a connection to the room chat, `userid` its user, `id` the user elsewhere. */
export const RoomUserInfo = record('RoomUserInfo', {
  uid: always(text),
  userid: always(text),
  username: always(text),
  face: always(text),
  userGrade: always(int),
  anchorGrade: always(int),
  goldSend: always(int),
  follow: always(int),
  id: always(text),
  sex: always(int),
  createTime: always(int),
  silverSend: always(int),
  fans: always(int),
  isFollow: always(truth),
  isChatBan: always(truth),
  isFriend: always(truth),
  isAnchor: always(truth),
});
export type RoomUserInfo = RecordOf<typeof RoomUserInfo>;

/** A blocked user. */
export const BlackList = record('BlackList', {
  id: always(text),
  username: always(text),
  face: always(text),
  sex: always(int),
  createTime: always(int),
});
export type BlackList = RecordOf<typeof BlackList>;

/** The form kept on the phone: it tells whether a password is set, never which. */
export function toStoredUser(user: UserInfo): JsonObject {
  return { ...UserInfo.toJson(user), password: user.password ? '********' : null };
}
