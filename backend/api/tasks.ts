// Daily sign-in, daily tasks and their rewards.
import { DailyTask } from '../../app/model/daily_task';
import type { Api } from '../api';
import { unixNow } from '../clock';

/**
 * Exposes the world's daily tasks to members: the day's progress, signing in, collecting rewards,
 * and earning silver by reading and watching. The routes hold no state of their own; tasks does
 * the work, and the handlers only pick fields and shape the answers.
 */
export function taskRoutes(api: Api) {
  const { tasks, random } = api.world;

  api.get('dailyTask', ({ member }) => {
    const self = member();
    const { done, received, watchTime, watchSilver } = tasks.today(self);
    // Each task sends its done value twice, under its own name and as Complete, and what was
    // collected as Received. The silver from watching likewise fills both the reward and the
    // received field, and receive is the number of rewards still waiting.
    return DailyTask.toJson(
      DailyTask.create({
        id: self.id,
        follow: done.follow,
        followComplete: done.follow,
        followReceived: received.follow,
        comment: done.comment,
        commentComplete: done.comment,
        commentReceived: received.comment,
        news: done.news,
        newsComplete: done.news,
        newsReceived: received.news,
        gift: done.gift,
        giftComplete: done.gift,
        giftReceived: received.gift,
        shareLive: done.shareLive,
        shareLiveComplete: done.shareLive,
        shareLiveReceived: received.shareLive,
        shareVideo: done.shareVideo,
        shareVideoComplete: done.shareVideo,
        shareVideoReceived: received.shareVideo,
        shareNews: done.shareNews,
        shareNewsComplete: done.shareNews,
        shareNewsReceived: received.shareNews,
        signIn: self.signIn,
        signInTimes: tasks.run(self),
        receive: tasks.waiting(self).length,
        watchVideoTime: watchTime,
        watchVideoReward: watchSilver,
        watchVideoReceived: watchSilver,
      }),
    );
  });

  // A gold or silver field that the request leaves out is passed on as 0.
  api.post('dailyTask/signIn', ({ member, fields }) =>
    tasks.signIn(member(), unixNow(), { gold: fields.int('gold', 0), silver: fields.int('silver', 0) }),
  );

  api.post('dailyTask/receive', ({ member, fields }) => ({
    silver: tasks.receive(member(), fields.int('type')),
  }));

  // "1" while there is still something to earn today.
  api.get('dailyTask/watchNews/status', ({ member }) => (tasks.canRead(member()) ? '1' : '0'));
  api.post('dailyTask/watchNews', ({ member }) => ({ silver: tasks.read(member()) }));
  api.get('dailyTask/watchVideo/status', ({ member }) => (tasks.canWatch(member()) ? '1' : '0'));
  api.post('dailyTask/watchVideo', ({ member }) => {
    const watcher = member();
    // The arrow function keeps random as the receiver of int, which passing the bare method would
    // lose.
    const silver = tasks.watch(watcher, (low, high) => random.int(low, high));
    // Asked after watch, so status tells whether another round is possible now. It is a boolean
    // here, while the status route answers '1' or '0'.
    return { silver, status: tasks.canWatch(watcher) };
  });
}
