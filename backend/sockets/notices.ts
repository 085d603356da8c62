// Notices: of a broadcast to those who wanted to hear of it, and of every kind on a switch.
import type { Fields, Services } from '../api';
import type { Member } from '../world/members';
import type { Room } from '../world/rooms';

/**
 * Composes notices as JSON texts and leaves their delivery to the message service, which keeps
 * them for members who are away. One path sends a single notice of a chosen type to one member,
 * directly or in the name of a group; the other tells everybody who asked to be reminded of a
 * room.
 */
const BROADCAST = 104;

const noticeTexts: Record<number, { title: string; body: string }> = {
  101: { title: '充值成功', body: '您充值的60钻石已到账' },
  102: { title: '预言结果', body: '您参与的预言已公布结果，快来看看吧' },
  103: { title: '系统通知', body: '本周六凌晨2点至4点系统维护，请提前安排' },
  [BROADCAST]: { title: '开播提醒', body: '您关注的主播开播啦，点击进入直播间' },
};

export function sendNotice({ world, messages }: Services, to: Member, fields: Fields) {
  const type = fields.int('type');
  const from = world.members.get('110001');
  const group = world.groups.find(fields.text('roomId', ''));
  const person = { userId: to.id, nickname: to.username };
  const leadsTo: Record<number, string | undefined> = {
    101: world.orders.paidBy(to.id).at(-1)?.tradeNo,
    102: world.stakes.findLast(({ stake }) => stake.userId === to.id)?.stake.id,
  };
  // Other types, and members without an order or stake, lead to the first live room.
  const para = leadsTo[type] ?? world.rooms.find((room) => room.live)?.id;
  const text = { type, para, ...noticeTexts[type] };
  const fitting = type >= 200 ? { ...person, members: [person] } : text;
  // A body in the request replaces the composed one.
  const body = fields.text('body', JSON.stringify(fitting));
  if (group) messages.tellGroup(group, type, from, body, [to]);
  else messages.notify(to, type, body, from);
}

export function remindOf({ world, messages, push }: Services, room: Room) {
  const anchor = world.members.get(room.id);
  const title = '开播提醒';
  const text = `${anchor.username}开播啦`;
  for (const member of world.members.all.filter(({ reminders }) => reminders.has(room.id))) {
    messages.notify(
      member,
      BROADCAST,
      JSON.stringify({ type: BROADCAST, para: room.id, title, body: text }),
      anchor,
    );
    // Comes on top of the message, for members with a pushId.
    if (member.pushId) push.send(member.pushId, { type: '1', id: room.id, title, content: text });
  }
}
