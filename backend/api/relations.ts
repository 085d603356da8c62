// Whom members follow, block and wait for; reports and shares.
import { BlackList } from '../../app/model/user_info';
import { Refusal, unixNow, type Api, type Call } from '../api';
import { userGrade } from '../world/members';
import type { CountedTask } from '../world/tasks';

/**
 * Registers the routes for ties between members: follows, blocks, reminders, reports and shares.
 * Each tie is stored on the member who made it, follows and blocks with the time they began and
 * reminders without. Fans and friends are therefore worked out from the follows of others. Routes
 * that change a tie begin with selected, which finds both sides or refuses.
 */
export function relationRoutes(api: Api) {
  const { world, rooms } = api;
  const { members } = world;

  // The acting member comes from the call and the other from selectId. Both are live objects of
  // the world, so callers compare them with === and change them directly.
  function selected({ fields, member }: Call) {
    const self = member();
    const other = members.find(fields.text('selectId'));
    if (!other) throw new Refusal('用户不存在');
    return { self, other };
  }

  api.post('follow', (call) => {
    const { self, other } = selected(call);
    if (self === other) throw new Refusal('不能关注自己');
    // Following again ends here, which keeps the original time and avoids a second announcement,
    // task count and message.
    if (self.follows.has(other.id)) return;
    self.follows.set(other.id, unixNow());
    rooms.announceFollower(other.id, self);
    // Only following an anchor counts for the daily task, and the anchor's id goes along with it.
    if (other.isAnchor) world.tasks.did(self, 'follow', other.id);
    api.messages.notify(other, 100, '关注了你', self);
  });
  api.delete('follow', (call) => {
    const { self, other } = selected(call);
    self.follows.delete(other.id);
  });
  api.get('follows', ({ member, fields, answers }) =>
    fields.page(members.withTime(member().follows)).map(([other, since]) => answers.person(other, since)),
  );
  api.get('fans', ({ member, fields, answers }) => {
    const self = member();
    // A fan's starting time lies in the fan's own follows, so it is gathered here into a map of id
    // to time, the shape that withTime takes for follows and blocks too.
    const fans = new Map(members.fans(self.id).map((fan) => [fan.id, fan.follows.get(self.id) ?? 0]));
    return fields.page(members.withTime(fans)).map(([fan, since]) => answers.person(fan, since));
  });

  api.get('friends', ({ member }) => {
    const self = member();
    // Friends are those who follow each other: fans whom the member follows back.
    const friends = members.fans(self.id).filter((fan) => self.follows.has(fan.id));
    return friends.map((friend) => ({
      userId: friend.id,
      nickname: friend.username,
      face: friend.face,
      sex: friend.sex,
      userLevel: userGrade(friend),
      count: 0,
    }));
  });
  api.get('friends/relation', ({ fields, member }) => {
    const self = member();
    const other = members.find(fields.text('userId'));
    if (!other) throw new Refusal('用户不存在');
    // Number turns the two answers into 1 or 0.
    return { follow: Number(self.follows.has(other.id)), fan: Number(other.follows.has(self.id)) };
  });

  api.post('blacklist', (call) => {
    const { self, other } = selected(call);
    if (self === other) throw new Refusal('不能拉黑自己');
    // Blocking someone again replaces the earlier time.
    self.blacklist.set(other.id, unixNow());
  });
  api.delete('blacklist', (call) => {
    const { self, other } = selected(call);
    self.blacklist.delete(other.id);
  });
  api.get('blacklist/list', ({ member, fields }) =>
    fields
      .page(members.withTime(member().blacklist))
      .map(([{ id, username, face, sex }, createTime]) =>
        BlackList.toJson({ id, username, face, sex, createTime }),
      ),
  );

  api.post('remind', (call) => {
    const { self, other } = selected(call);
    self.reminders.add(other.id);
  });
  api.delete('remind', (call) => {
    const { self, other } = selected(call);
    self.reminders.delete(other.id);
  });
  api.get('remind/list', ({ member, fields, answers }) => {
    const reminders = member().reminders;
    // The list is drawn from the rooms, so it keeps their order, and a reminder for a member
    // without a room doesn't show up.
    return fields
      .page(world.rooms.filter((room) => reminders.has(room.id)))
      .map((room) => answers.room(room));
  });

  // "0" stands for "may write".
  api.get('ban', ({ fields, member }) =>
    world.room(fields.text('roomId'))?.muted.has(member().id) ? '1' : '0',
  );
  api.post('report', ({ member, fields }) => {
    member();
    fields.text('selectId');
    if (!fields.has('reason')) throw new Refusal('请选择举报原因');
  });

  // "1" tells that the share counted.
  const sharedTasks: Record<string, CountedTask> = {
    live: 'shareLive',
    story: 'shareVideo',
    news: 'shareNews',
  };
  api.post('share', ({ fields, viewer }) => {
    const id = fields.text('targetId');
    // Only stories and articles keep a share count. For another type, such as live, the lookup
    // gives undefined and the search is skipped.
    const shared = { story: world.stories, news: world.articles }[fields.text('type', '')]?.find(
      (each) => each.id === id,
    );
    if (shared) shared.shares++;
    const task = sharedTasks[fields.text('type', '')];
    // The share count above rises for visitors too, but a task needs somebody signed in and a type
    // listed in sharedTasks.
    if (viewer && task) world.tasks.did(viewer, task, id);
    return '1';
  });
}
