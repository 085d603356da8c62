// News articles, and who likes them.
import { newsTypes, typeName } from './catalogue';
import type { Member } from './members';
import type { Random } from './random';
import { articleHtml, illustrationsFor } from './article_html';
import { news, newsTags } from './article_texts';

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
  /**
   * Ids of members. It starts empty, because the likes from before are only a number, in
   * earlierLikes.
   */
  likes: Set<string>;
  createdAt: number;
}

/** Of those who have seen it. */
export function likedByFew<T extends { views: number; earlierLikes: number }>(work: T): T {
  // With 200 views at most 33 likes remain. The copy is shallow, so a set in the work is shared
  // with it.
  return { ...work, earlierLikes: Math.min(work.earlierLikes, Math.round(work.views / 6)) };
}

export function makeArticles(random: Random, authors: Member[], now: number): Article[] {
  // Type 0 is the tab for recommendations, and no article is filed under it.
  const types = newsTypes.filter((type) => type.id !== 0);
  // The longest list sets the number of rounds. A shorter one yields empty slices in the later
  // rounds and so drops out without leaving gaps.
  const most = Math.max(...types.map(({ id }) => news[id].length));
  // The types take turns, so that the list of all of them is mixed.
  const reports = Array.from({ length: most }, (_, round) =>
    types.flatMap(({ id }) => news[id].slice(round, round + 1).map((report) => ({ typeId: id, report }))),
  ).flat();
  // The index decides the id, the pictures, the layout and the age. Each step of 5400 seconds
  // outweighs the random part of up to 5000, so the list runs from newest to oldest.
  return reports.map(({ typeId, report }, i) => {
    const [title, intro] = report;
    // The first picture becomes the cover, and the article gets only the others, so that it
    // doesn't show the cover again.
    const pictures = illustrationsFor(typeId, i);
    return likedByFew({
      id: String(400001 + i),
      userId: random.pick(authors).id,
      typeId,
      title,
      intro,
      cover: pictures[0].path,
      content: articleHtml(random, typeId, report, i, pictures.slice(1)),
      tags: [typeName(newsTypes, typeId), ...random.some(newsTags, 2)].join(';'),
      views: random.skewed(200, 200_000),
      earlierLikes: random.skewed(5, 9_000),
      shares: random.skewed(1, 900),
      likes: new Set<string>(),
      createdAt: now - i * 5400 - random.int(60, 5000),
    });
  });
}
