// The rooms and short videos that members watched, and the videos that they keep. In these lists the time of a
// record is that of watching it.
import type { Api, Call } from '../api';
import { watchedRow } from '../liberties';

/** Of those from one second, the one that was watched last. */
const newestFirst = (times: Map<string, number>) =>
  [...times]
    .toReversed()
    .sort(([, a], [, b]) => b - a)
    .map(([id, time]) => ({ id, time }));

export function historyRoutes(api: Api) {
  const { world, switches } = api;

  api.get('live/history/list', ({ member, fields, answers }) =>
    fields.page(newestFirst(member().watchedRooms)).flatMap(({ id, time }) => {
      const room = world.room(id);
      return room ? { ...answers.room(room), updateTime: time } : [];
    }),
  );

  api.get('story/history/list', ({ member, fields, answers }) =>
    fields.page(newestFirst(member().watchedStories)).flatMap(({ id, time }) => {
      const story = world.stories.find((each) => each.id === id);
      if (!story) return [];
      const row = { ...answers.story(story), createTime: time };
      return switches.liberties.has('watched') ? watchedRow(row) : row;
    }),
  );

  api.get('story/collect/list', ({ member, fields, answers }) => {
    const { id } = member();
    const kept = new Map(
      world.stories.flatMap((story) => {
        const since = story.keeps.get(id);
        return since === undefined ? [] : [[story, since] as const];
      }),
    );
    const stories = [...kept].sort(([, a], [, b]) => b - a).map(([story]) => story);
    return fields.page(stories).map((story) => answers.story(story));
  });

  const forget = (times: Map<string, number>, { fields }: Call) => {
    times.delete(fields.text('selectId'));
  };
  api.delete('live/history', (call) => forget(call.member().watchedRooms, call));
  api.delete('story/history', (call) => forget(call.member().watchedStories, call));
  api.delete('live/history/clear', ({ member }) => member().watchedRooms.clear());
  api.delete('story/history/clear', ({ member }) => member().watchedStories.clear());
}
