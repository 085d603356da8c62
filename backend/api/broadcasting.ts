// An anchor's own room, its broadcasts, and the application to become an anchor.
import { ApplyInfo } from '../../app/model/broadcast';
import { RoomMessage } from '../../app/model/room_message';
import { Refusal, unixNow, type Api, type Call } from '../api';
import { liveRecord } from '../world/broadcasts';
import { roomTypes } from '../world/catalogue';
import type { Room } from '../world/rooms';

/**
 * Lets members run their own room and apply to become an anchor, and lets clients read a room and
 * its past broadcasts. Handlers that change a room first find it through the signed-in member,
 * then either set a field on it directly or hand it to the room chat or the studio. Muting goes
 * through the chat, and starting, pausing and finishing go through the studio. Applications are
 * kept apart from rooms, in the world's own store.
 */
const MOST_TAGS = 10;
const LONGEST_TAG = 10;

export function broadcastingRoutes(api: Api) {
  const { world, rooms, studio } = api;

  // A room is found by its owner's id, so a member without one is refused here.
  const ownRoom = ({ member }: Call): Room => {
    const room = world.room(member().id);
    if (!room) throw new Refusal('不是主播！');
    return room;
  };
  /** What clients send an id with; nobody changes another's room. */
  const named = (call: Call, field = 'id'): Room => {
    const room = ownRoom(call);
    if (call.fields.text(field) !== room.id) throw new Refusal('参数错误！');
    return room;
  };
  const typeOf = ({ fields }: Call): number => {
    const id = fields.int('roomTypeId');
    if (!roomTypes.some((type) => type.id === id)) throw new Refusal('直播类型不存在');
    return id;
  };

  api.get('room', (call) => {
    const room = world.room(call.fields.text('roomId'));
    if (!room) throw new Refusal('不是主播！');
    return call.answers.room(room);
  });
  // The `void` drops the value of the assignment, so the client gets "ok" and not the cover sent
  // back.
  api.put('room', (call) => void (named(call).cover = call.fields.text('cover')));
  api.put('room/name', (call) => {
    const name = call.fields.text('name').trim();
    if (!name || name.length > 50) throw new Refusal('直播间标题不能为空，且不超过50个字');
    named(call).name = name;
  });
  api.put('room/type', (call) => void (named(call).typeId = typeOf(call)));
  api.put('room/tags', (call) => {
    // Empty pieces are dropped before counting, so "a,,b" is two tags.
    const tags = call.fields.text('tags').split(',').filter(Boolean);
    if (tags.length > MOST_TAGS || tags.some((tag) => tag.length > LONGEST_TAG)) {
      throw new Refusal('标签最多10个，每个不超过10个字');
    }
    // Stored with a comma after each tag, the last one too: "a,b" becomes "a,b,", and no tags give
    // an empty text.
    named(call).tags = tags.map((tag) => `${tag},`).join('');
  });
  api.put('room/notice', (call) => void (named(call).notice = call.fields.text('notice')));
  api.put('room/chatstate', (call) => {
    rooms.happen(named(call), call.fields.truth('chatState') ? 'unmute' : 'mute');
  });

  api.put('room/playstate', (call) => {
    const room = ownRoom(call);
    // The layout is read only for a start and is 2 when left out; a stop ignores it.
    if (call.fields.truth('playState')) studio.start(room, call.fields.int('layout', 2));
    else studio.finish(room);
  });
  api.put('room/pause', (call) => studio.pause(ownRoom(call)));
  api.put('room/finish', (call) => studio.finish(ownRoom(call)));

  api.post('ban', (call) => {
    const user = world.members.find(call.fields.text('userId'));
    if (!user) throw new Refusal('用户不存在');
    rooms.mute(named(call, 'roomId'), user);
  });
  api.delete('ban', (call) => {
    const room = named(call, 'roomId');
    const user = world.members.find(call.fields.text('userId'));
    // Muting again isn't refused by the handler above, but lifting a ban that isn't there is.
    if (!user || !room.muted.has(user.id)) throw new Refusal('没有禁言！');
    rooms.unmute(room, user);
  });
  api.get('ban/list', (call) => {
    const room = named(call, 'roomId');
    // withTime pairs each muted member with the time kept for them, which becomes createTime.
    // Pages hold 20 unless the request says otherwise.
    return call.fields.page(world.members.withTime(room.muted), 20).map(([user, createTime]) =>
      RoomMessage.toJson(
        RoomMessage.create({
          id: `${room.id}${user.id}`,
          roomId: room.id,
          userId: user.id,
          username: user.username,
          face: user.face,
          sex: user.sex,
          createTime,
        }),
      ),
    );
  });

  api.get('liveRecord/list', (call) => {
    const records = world.broadcasts.ofRoom(call.fields.text('roomId'));
    return call.fields.page(records).map((broadcast) => liveRecord(broadcast, world.orders.gifts, unixNow()));
  });

  api.get('anchor', ({ member }) => {
    const self = member();
    const application = world.applications.of(self.id);
    // An application, whatever its state, comes before the member's isAnchor flag. Somebody with
    // neither gets an empty object, not an error.
    if (application) return ApplyInfo.toJson(application);
    // Those who were anchors before this run.
    return self.isAnchor ? ApplyInfo.toJson(ApplyInfo.create({ id: self.id, state: 1 })) : {};
  });

  api.put('anchor', (call) => {
    const self = call.member();
    const { fields } = call;
    // The code is checked against the area and phone on the account, not against anything in the
    // form, and before the form is read.
    world.smsCodes.check(self.area, self.phone, fields.text('code'));
    const texts = ['realname', 'idcard', 'cardFront', 'cardBack', 'cardHand'] as const;
    const [realname, idcard, cardFront, cardBack, cardHand] = texts.map((name) => {
      // fields.text() accepts an empty text, so has() is needed to refuse blanks as well as
      // missing fields.
      if (!fields.has(name)) throw new Refusal('请填写完整信息');
      return fields.text(name);
    });
    // Seventeen digits, then a digit or an X in either case.
    if (!/^\d{17}[\dXx]$/.test(idcard)) throw new Refusal('身份证号格式不正确');
    const form = { roomTypeId: typeOf(call), realname, idcard, cardFront, cardBack, cardHand };
    world.applications.send(self.id, form, unixNow());
  });
}
