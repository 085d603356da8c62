// Short videos: lists, single ones, likes and collections.
import { unixNow, type Api, type Call, type Fields } from '../api';
import { isPublished, type Story } from '../world/stories';
import { find, toggle } from './marks';

/**
 * Serves short videos singly and in lists, and records views, likes and collections on the story
 * itself. Public lists start from published, while a person's own list runs through owned, which
 * shows unpublished ones to their owner alone. Answers are built from the stored stories on each
 * request.
 */
export function storyRoutes(api: Api) {
  const { world } = api;
  const published = () => world.stories.filter(isPublished);

  api.get('story', ({ fields, answers, viewer }) => {
    const story = find(world.stories, fields.text('id'));
    story.views++;
    // Watching again renews the time, and a visitor who isn't signed in leaves only the view.
    viewer?.watchedStories.set(story.id, unixNow());
    return answers.story(story);
  });

  api.get('story/list', (call) =>
    call.fields.page(owned(call), 100).map((story) => call.answers.story(story)),
  );

  // The count goes out as text.
  api.get('story/total', (call) => String(owned(call).length));

  /** Somebody's videos; those that aren't published only for their owner. */
  function owned({ fields, viewer }: Call) {
    const userId = fields.text('userId');
    const own = world.stories.filter((story) => story.userId === userId && matches(story, fields));
    // Ids are compared, so a visitor has no match and gets published stories only.
    const seen = viewer?.id === userId ? own : own.filter(isPublished);
    return seen.toSorted((a, b) => b.createdAt - a.createdAt);
  }

  api.get('video/recommend', ({ fields, answers }) => {
    // The text 'null' means no type was chosen, as does an empty field.
    const classifyId = fields.text('classifyId', 'null');
    const kind = fields.int('type', 1);
    const list = published()
      .filter((story) => story.kind === kind)
      .filter((story) => classifyId === 'null' || classifyId === '' || String(story.typeId) === classifyId);
    return fields.page(list).map((story) => answers.story(story));
  });

  api.get('recommend/video/detail', ({ fields, answers }) => {
    const id = fields.text('storyId');
    // Up to eight others of the same type are kept from this, in stored order.
    const alike = published().filter((story) => story.typeId === fields.int('classifyId') && story.id !== id);
    return alike.slice(0, 8).map((story) => answers.story(story));
  });

  api.put('story/good', (call) => toggle(find(world.stories, call.fields.text('selectId')).likes, call));
  api.put('story/collect', ({ member, fields }) => {
    const { id } = member();
    const { keeps } = find(world.stories, fields.text('selectId'));
    // Collecting is a toggle like following a match, but a map is used so that the time of keeping
    // is stored.
    if (keeps.delete(id)) return '-1';
    keeps.set(id, unixNow());
    return '1';
  });
}

function matches(story: Story, fields: Fields) {
  // Values are compared as text: verify "0" passes only stories whose verify is 0, and state takes
  // "true" or "false". An empty filter or 'all' passes everything, and a story must pass all
  // three.
  const wanted: [string, string][] = [
    [fields.text('type', ''), String(story.kind)],
    [fields.text('verify', 'all'), String(story.verify)],
    [fields.text('state', 'all'), String(story.shown)],
  ];
  return wanted.every(([filter, value]) => filter === '' || filter === 'all' || filter === value);
}
