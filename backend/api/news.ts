// News: lists, single articles, likes.
import type { Api } from '../api';
import { find, toggle } from './marks';

/**
 * Registers the news routes, which read straight from the world's articles and turn each into its
 * outgoing form through answers. Lists are cut by fields.page, related articles by a plain slice.
 */
export function newsRoutes(api: Api) {
  const { world } = api;

  api.get('news', ({ fields, answers }) => {
    const article = find(world.articles, fields.text('id'));
    article.views++;
    return answers.article(article);
  });

  api.get('news/list', ({ fields, answers }) => {
    const typeId = fields.int('typeId', 0);
    const userId = fields.text('userId', '');
    // A typeId of 0 and an empty userId each mean no filter, which is also what absent fields
    // give.
    const list = world.articles
      .filter((article) => typeId === 0 || article.typeId === typeId)
      .filter((article) => userId === '' || article.userId === userId);
    return fields.page(list).map((article) => answers.article(article));
  });

  api.get('recommend/news/default', ({ fields, answers }) =>
    fields.page(world.articles, 9).map((article) => answers.article(article)),
  );

  api.get('recommend/news/detail', ({ fields, answers }) => {
    // Related means the same type, without the article being read.
    const alike = world.articles.filter(
      (article) => article.typeId === fields.int('typeId') && article.id !== fields.text('newsId'),
    );
    return alike.slice(0, fields.int('num', 3)).map((article) => answers.article(article));
  });

  // void drops what toggle returns, so this route answers nothing, unlike story/good.
  api.put('news/good', (call) => void toggle(find(world.articles, call.fields.text('selectId')).likes, call));
}
