// Search by keyword: rooms, anchors and short videos.
import type { Api } from '../api';
import { roomTypes, storyTypes, typeName } from '../world/catalogue';
import { isPublished } from '../world/stories';
import { byHeat } from '../world/rooms';

/**
 * Searches rooms, members and short videos for a keyword held in their names, titles or type
 * names. Each request passes its key through keyOf and then to one of the finders, whose results
 * are counted, paged or used to pick recommendations. Recommendations call the same finder twice,
 * with an empty key for everything and with the real key for what to leave out.
 */
export function searchRoutes(api: Api) {
  const { world } = api;
  // Only the texts are lowered here, so the key must already be in lower case. Each text includes
  // the empty string, so an empty key finds everything.
  const holds = (key: string, ...texts: string[]) => texts.some((text) => text.toLowerCase().includes(key));

  const finders = {
    room: (key: string) =>
      world.rooms
        .filter((room) =>
          holds(
            key,
            typeName(roomTypes, room.typeId),
            room.name,
            room.tags,
            world.members.get(room.id).username,
          ),
        )
        .sort(byHeat),
    // A member without a room is searched with type 0. Those with more earlierFans come first.
    anchor: (key: string) =>
      world.members.all
        .filter((member) =>
          holds(key, member.username, typeName(roomTypes, world.room(member.id)?.typeId ?? 0)),
        )
        .sort((a, b) => b.earlierFans - a.earlierFans),
    // Unpublished videos stay out, and the results keep the order of world.stories.
    video: (key: string) =>
      world.stories.filter(
        (story) =>
          isPublished(story) &&
          holds(
            key,
            typeName(storyTypes, story.typeId),
            story.title,
            world.members.get(story.userId).username,
          ),
      ),
  };
  // What is offered below the findings: popular, and not among them.
  const besides = <T>(all: T[], found: T[]) => all.filter((each) => !found.includes(each)).slice(0, 6);
  const keyOf = (text: string) => text.trim().toLowerCase();

  api.get('search/total', ({ fields }) => {
    const key = keyOf(fields.text('key'));
    return {
      live: finders.room(key).length,
      anchor: finders.anchor(key).length,
      video: finders.video(key).length,
    };
  });

  api.get('search/room', ({ fields, answers }) =>
    fields.page(finders.room(keyOf(fields.text('key')))).map((room) => answers.room(room)),
  );
  api.get('search/anchor', ({ fields, answers }) =>
    fields.page(finders.anchor(keyOf(fields.text('key')))).map((member) => answers.person(member)),
  );
  api.get('search/video', ({ fields, answers }) =>
    fields.page(finders.video(keyOf(fields.text('key')))).map((story) => answers.story(story)),
  );

  // Only live rooms are offered, though the search itself also finds the others. An empty key
  // finds every room, so nothing is left to offer.
  api.get('search/recommend/room', ({ fields, answers }) =>
    besides(
      finders.room('').filter((room) => room.live),
      finders.room(keyOf(fields.text('key'))),
    ).map((room) => answers.room(room)),
  );
  api.get('search/recommend/anchor', ({ fields, answers }) =>
    besides(finders.anchor(''), finders.anchor(keyOf(fields.text('key')))).map((member) =>
      answers.person(member),
    ),
  );
  api.get('search/recommend/video', ({ fields, answers }) =>
    besides(finders.video(''), finders.video(keyOf(fields.text('key')))).map((story) => answers.story(story)),
  );
}
