// Short videos and news: lists, single ones, likes and collections.
import { Refusal, type Api, type Call, type Fields } from '../api';
import { isPublished, type Article, type Story } from '../world/library';

/**
 * Answers requests for short videos and articles, reading the arrays world.stories and
 * world.articles and changing view counts and marks directly in them. Lists are filtered first,
 * then cut by fields.page or slice, and only the remaining rows are turned into answers. Single
 * items go through find, which refuses unknown ids, so handlers can use the result without a
 * check. The list and the total of somebody's videos share owned, which keeps the number in step
 * with the rows.
 */
export function libraryRoutes(api: Api) {
  const { world } = api;
  // Filters anew on each call, so a video appears in the recommendations as soon as isPublished
  // accepts it.
  const published = () => world.stories.filter(isPublished);

  api.get('story', ({ fields, answers }) => {
    const story = find(world.stories, fields.text('id'));
    // Counted before answering, so the number sent includes this view.
    story.views++;
    return answers.story(story);
  });

  api.get('story/list', (call) =>
    call.fields.page(owned(call), 20).map((story) => call.answers.story(story)),
  );

  // The count goes out as text.
  api.get('story/total', (call) => String(owned(call).length));

  /** Somebody's videos; those that aren't published only for their owner. */
  function owned({ fields, viewer }: Call) {
    const userId = fields.text('userId');
    const own = world.stories.filter((story) => story.userId === userId && matches(story, fields));
    // Without a viewer the comparison is with undefined, so a visitor who isn't signed in gets the
    // published ones.
    return viewer?.id === userId ? own : own.filter(isPublished);
  }

  api.get('video/recommend', ({ fields, answers }) => {
    // Three spellings mean every category: a missing field, an empty one and the text "null". The
    // id is compared as text because of them.
    const classifyId = fields.text('classifyId', 'null');
    const kind = fields.int('type', 1);
    const list = published()
      .filter((story) => story.kind === kind)
      .filter((story) => classifyId === 'null' || classifyId === '' || String(story.typeId) === classifyId);
    return fields.page(list, 20).map((story) => answers.story(story));
  });

  api.get('recommend/video/detail', ({ fields, answers }) => {
    const id = fields.text('storyId');
    // Leaves out the video being watched, so a category with no other published video gives an
    // empty list.
    const alike = published().filter((story) => story.typeId === fields.int('classifyId') && story.id !== id);
    return alike.slice(0, 8).map((story) => answers.story(story));
  });

  api.put('story/good', (call) => toggle(find(world.stories, call.fields.text('selectId')).likes, call));
  api.put('story/collect', (call) => toggle(find(world.stories, call.fields.text('selectId')).keeps, call));

  api.get('news', ({ fields, answers }) => {
    const article = find(world.articles, fields.text('id'));
    article.views++;
    return answers.article(article);
  });

  api.get('news/list', ({ fields, answers }) => {
    // 0 stands for all types here and an empty userId for all authors; when both are given, an
    // article must satisfy both.
    const typeId = fields.int('typeId', 0);
    const userId = fields.text('userId', '');
    const list = world.articles
      .filter((article) => typeId === 0 || article.typeId === typeId)
      .filter((article) => userId === '' || article.userId === userId);
    return fields.page(list).map((article) => answers.article(article));
  });

  api.get('recommend/news/default', ({ fields, answers }) =>
    fields.page(world.articles, 9).map((article) => answers.article(article)),
  );

  api.get('recommend/news/detail', ({ fields, answers }) => {
    const alike = world.articles.filter(
      (article) => article.typeId === fields.int('typeId') && article.id !== fields.text('newsId'),
    );
    // Takes num from the start of the list, 3 by default, and fewer when there are not enough
    // articles of the type.
    return alike.slice(0, fields.int('num', 3)).map((article) => answers.article(article));
  });

  api.put('news/good', (call) => toggle(find(world.articles, call.fields.text('selectId')).likes, call));
}

function find<T extends Story | Article>(list: T[], id: string): T {
  const found = list.find((each) => each.id === id);
  if (!found) throw new Refusal('内容不存在或已删除');
  return found;
}

/** "1" when it is on afterwards, "-1" when off. */
function toggle(marks: Set<string>, { member }: Call): string {
  const { id } = member();
  // Set.delete reports whether the mark was there, so one call both tests and removes it. Two
  // equal requests in a row cancel each other out.
  if (marks.delete(id)) return '-1';
  marks.add(id);
  return '1';
}

function matches(story: Story, fields: Fields) {
  // Pairs each filter with the story's value as text. An absent filter becomes '' or "all" and
  // lets everything pass; type "1" with verify "all" checks only the kind.
  const wanted: [string, string][] = [
    [fields.text('type', ''), String(story.kind)],
    [fields.text('verify', 'all'), String(story.verify)],
    [fields.text('state', 'all'), String(story.shown)],
  ];
  return wanted.every(([filter, value]) => filter === '' || filter === 'all' || filter === value);
}
