// News articles, and who likes them.
import { picture } from '../pictures/pictures';
import { newsTypes } from './catalogue';
import type { Member } from './members';
import type { Random } from './random';
import { news, newsBody, roomTags } from './texts';

export interface Article {
  id: string;
  userId: string;
  typeId: number;
  title: string;
  intro: string;
  cover: string;
  content: string;
  tags: string;
  views: number;
  earlierLikes: number;
  shares: number;
  likes: Set<string>;
  createdAt: number;
}

/** Of those who have seen it. */
export function likedByFew<T extends { views: number; earlierLikes: number }>(work: T): T {
  return { ...work, earlierLikes: Math.min(work.earlierLikes, Math.round(work.views / 6)) };
}

export function makeArticles(random: Random, authors: Member[], now: number): Article[] {
  const kinds = newsTypes.filter((type) => type.id !== 0);
  return Array.from({ length: 104 }, (_, i) => {
    const type = kinds[i % kinds.length];
    const topics = news[type.id];
    const round = Math.floor(i / kinds.length);
    const [title, intro] = topics[round % topics.length];
    const again = Math.floor(round / topics.length);
    return likedByFew({
      id: String(400001 + i),
      userId: random.pick(authors).id,
      typeId: type.id,
      title:
        again === 0
          ? title
          : `${['回顾', '深度', '图集', '评论', '专访', '数据', '来信'][(again - 1) % 7]}｜${title}`,
      intro,
      cover: picture('news', i),
      content: articleHtml(random, intro, i),
      tags: random.some(roomTags, 2).join(';'),
      views: random.skewed(200, 200_000),
      earlierLikes: random.skewed(5, 9_000),
      shares: random.skewed(1, 900),
      likes: new Set<string>(),
      createdAt: now - i * 5400 - random.int(60, 5000),
    });
  });
}

function articleHtml(random: Random, intro: string, number: number): string {
  const paragraphs = random.some(newsBody, 5).map((text) => `<p>${text}</p>`);
  const image = `<p><img src="[domain]${picture('news', number + 7)}" style="width:100%"></p>`;
  return [`<p><strong>${intro}</strong></p>`, paragraphs[0], image, ...paragraphs.slice(1)].join('');
}
