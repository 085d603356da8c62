// Stands in for the services that links are shared to: shows what their user would send, and to whom.
import type { FastifyInstance } from 'fastify';
import { frame } from './wechat';

/**
 * The handler reads `page` when a request comes, so the constant may stand below: by then the
 * module has run through.
 */
export function sharingRoutes(server: FastifyInstance) {
  server.get('/vendor/sharing', (_request, reply) => reply.type('text/html; charset=utf-8').send(page));
}

/**
 * The script builds on `query`, which `frame` declares before it, and reaches elements through the
 * globals that browsers make of their ids. Query values go in as textContent, so markup in a title
 * shows as plain text. A missing picture is tested as "null", fails the pattern and takes the
 * image away. Both buttons post on the same channel, whatever `to` holds, with the id from the
 * query.
 */
const page = frame(
  '分享（模拟）',
  `<style>
  body { padding-top: 10vh } article { display: flex; gap: 12px; margin: 24px auto; max-width: 360px; padding: 12px; text-align: left; background: #f6f7f9; border-radius: 8px }
  article div { min-width: 0; flex: 1 } article p, article a { margin: 0; font-size: 13px; overflow: hidden; text-overflow: ellipsis; display: block; white-space: nowrap }
  img { width: 76px; height: 76px; object-fit: cover; border-radius: 6px }
</style>
<h1 id="to"></h1>
<article><img id="picture" alt=""><div><strong id="title"></strong><p id="text"></p><a id="link"></a></div></article>
<button class="yes" id="send">发送</button><button id="cancel">取消</button>`,
  `const names = { chat: '发送给微信好友', moments: '分享到朋友圈', weibo: '发微博' };
  to.textContent = names[query.get('to')];
  title.textContent = query.get('title');
  text.textContent = query.get('text');
  link.textContent = query.get('url');
  if (/^https?:/.test(query.get('url'))) link.href = query.get('url');
  if (/^https?:/.test(query.get('picture'))) picture.src = query.get('picture');
  else picture.remove();
  const answer = (isShared) => {
    new BroadcastChannel('weibo').postMessage({ id: query.get('id'), isShared });
    window.close();
  };
  send.onclick = () => answer(true);
  cancel.onclick = () => answer(false);`,
);
