// Stands in for the web host: the pages that shared links open.
import type { FastifyInstance } from 'fastify';
import { escaped } from '../../host/escaped';
import { signVideoPath } from '../../host/video_address';
import { settings } from '../settings';
import { isPublished } from '../world/stories';
import type { World } from '../world/world';

export function webRoutes(server: FastifyInstance, world: World) {
  server.get<{ Params: { kind: string; id: string } }>('/web/:kind/:id', (request, reply) => {
    const { kind, id } = request.params;
    const shared = sharedThing(world, kind, id);
    // An unknown kind, an unknown id and an unpublished story end alike here, so the answer does
    // not tell them apart.
    if (!shared)
      return reply
        .code(404)
        .type('text/html; charset=utf-8')
        .send(page('页面不存在', '', ''));
    // Only the video branch below has this field, and an empty string stands for no video. The
    // path is signed without the host, which `picture` puts in front afterwards.
    const video = 'video' in shared && shared.video ? signVideoPath(shared.video, settings.videoSignKey) : '';
    return reply.type('text/html; charset=utf-8').send(page(shared.title, shared.text, shared.cover, video));
  });
}

function sharedThing(world: World, kind: string, id: string) {
  if (kind === 'live') {
    // The id of a room is also that of the member whose intro is shown. The member is looked up
    // only once the room is found.
    const room = world.room(id);
    return room && { title: room.name, text: world.members.get(id).intro, cover: room.cover };
  }
  if (kind === 'video') {
    const story = world.stories.find((each) => each.id === id && isPublished(each));
    return story && { title: story.title, text: '', cover: story.cover, video: story.video };
  }
  if (kind === 'article') {
    const article = world.articles.find((each) => each.id === id);
    return article && { title: article.title, text: article.intro, cover: article.cover };
  }
  // Matches have numeric ids, so the text from the address is converted: '12' becomes 12, and
  // 'abc' becomes NaN.
  const match = kind === 'match' ? world.match(Number(id)) : undefined;
  return (
    match && { title: `${match.home.name} vs ${match.away.name}`, text: match.competition.name, cover: '' }
  );
}

/**
 * A video wins and uses the cover as its poster. Without either the result is the empty cover
 * itself, so the page gets no image element.
 */
const picture = (cover: string, video: string) => {
  const [image, source] = [cover, video].map((path) => escaped(settings.httpUrl + path));
  if (video) return `<video src="${source}" poster="${image}" controls playsinline></video>`;
  return cover && `<img src="${image}" alt="">`;
};

/**
 * Texts are escaped here, but the result of `picture` goes in as it is: it is markup whose
 * addresses are already escaped.
 */
const page = (title: string, text: string, cover: string, video = '') => `<!doctype html>
<html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${escaped(title)}</title>
<style>
  body { font: 16px/1.6 system-ui, sans-serif; margin: 0 auto; max-width: 640px; color: #23272d }
  img, video { width: 100%; max-height: 80vh; object-fit: contain; display: block } main { padding: 20px } h1 { font-size: 20px; margin: 0 } p { color: #8a9098 }
</style>
${picture(cover, video)}
<main><h1>${escaped(title)}</h1><p>${escaped(text)}</p><p>打开 App，观看更多精彩内容</p></main>
</html>`;
