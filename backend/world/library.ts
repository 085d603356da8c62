// Short videos and news articles, and who likes and keeps them.
import { SECONDS } from '../clips/scene';
import { isUprightVideo, picture } from '../pictures/pictures';
import { newsTypes, storyTypes } from './catalogue';
import type { Member } from './members';
import type { Random } from './random';
import { news, newsBody, roomTags, videoTitles } from './texts';

export interface Story {
  id: string;
  userId: string;
  /** 1: a short one, 2: a longer one for the feed. */
  kind: number;
  typeId: number;
  title: string;
  /** Path on the picture host, in the form that its signatures need: two numbers and a word. */
  video: string;
  cover: string;
  width: number;
  height: number;
  /** Seconds. */
  length: number;
  /** 0: waiting for review, 1: approved, 2: rejected for `reason`. */
  verify: number;
  /** Published; an approved video can be taken down. */
  shown: boolean;
  reason: string;
  views: number;
  /**
   * A bare number with no members behind it; `likes` starts empty next to it.
   */
  earlierLikes: number;
  earlierKeeps: number;
  comments: number;
  shares: number;
  /**
   * A set, so the same entry added twice still counts once.
   */
  likes: Set<string>;
  keeps: Set<string>;
  createdAt: number;
}

/**
 * Unlike a `Story`, it has no review state and can't be kept; its text is held in `content` as
 * finished HTML.
 */
export interface Article {
  id: string;
  userId: string;
  typeId: number;
  title: string;
  intro: string;
  cover: string;
  content: string;
  /**
   * Room tags joined by semicolons, two for each article made below.
   */
  tags: string;
  views: number;
  earlierLikes: number;
  comments: number;
  shares: number;
  likes: Set<string>;
  createdAt: number;
}

/** Everybody may see it. */
export const isPublished = ({ verify, shown }: Story) => verify === 1 && shown;

/** The size of the clips that short videos show. */
const sizes = {
  football: { width: 960, height: 540 },
  basketball: { width: 960, height: 540 },
  phone: { width: 720, height: 1280 },
};

/** Of those who have seen it. */
function likedByFew<T extends { views: number; earlierLikes: number }>(work: T): T {
  // Views and likes are drawn independently, so likes are capped at a sixth of the views: 80 views
  // allow at most 13. The copy is shallow and shares its sets with `work`.
  return { ...work, earlierLikes: Math.min(work.earlierLikes, Math.round(work.views / 6)) };
}

/**
 * Each story takes its draws from the shared `random` in the order of the properties, so adding,
 * removing or moving a draw changes all later values for the same seed.
 */
export function makeStories(random: Random, authors: Member[], now: number): Story[] {
  return Array.from({ length: 200 }, (_, i) => {
    const type = storyTypes[i % storyTypes.length];
    // Every id in `storyTypes` needs a list here, or reading `titles.length` throws. Types rotate
    // with `i`, while kind and title move on only after a full round of types.
    const titles = videoTitles[type.id];
    // Upright pictures win over the sport: a story of type 2 with an upright picture gets `phone`,
    // 720 by 1280. The same name picks the file and its size, which keeps the two in agreement.
    const clip = isUprightVideo(i) ? 'phone' : type.id === 2 ? 'basketball' : 'football';
    return likedByFew({
      id: String(300001 + i),
      userId: random.pick(authors).id,
      kind: (Math.floor(i / storyTypes.length) % 2) + 1,
      typeId: type.id,
      title: titles[Math.floor(i / storyTypes.length) % titles.length],
      video: `story/${2400 + i}/${random.int(10, 99)}/${clip}.mp4`,
      cover: picture('video', i),
      ...sizes[clip],
      length: SECONDS,
      verify: 1,
      shown: true,
      reason: '',
      views: random.skewed(80, 300_000),
      earlierLikes: random.skewed(5, 20_000),
      earlierKeeps: random.skewed(2, 4_000),
      comments: 0,
      shares: random.skewed(1, 900),
      likes: new Set<string>(),
      keeps: new Set<string>(),
      createdAt: now - random.skewed(600, 40 * 86_400),
    });
  });
}

/**
 * The result runs from newest to oldest: articles lie 5400 seconds apart, and the random shift of
 * at most 5000 is too small to swap neighbours. The last is about six and a half days old.
 */
export function makeArticles(random: Random, authors: Member[], now: number): Article[] {
  // No article gets type 0, so `news` needs topics only for the other types.
  const kinds = newsTypes.filter((type) => type.id !== 0);
  return Array.from({ length: 104 }, (_, i) => {
    const type = kinds[i % kinds.length];
    const topics = news[type.id];
    const round = Math.floor(i / kinds.length);
    const [title, intro] = topics[round % topics.length];
    // How often this topic was used before. With 8 kinds of 3 topics each, article 50 would be in
    // round 6, take topic 0 and have `again` 2, hence the prefix 深度. Prefixes repeat from the
    // eighth reuse on.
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
      comments: 0,
      shares: random.skewed(1, 900),
      likes: new Set<string>(),
      createdAt: now - i * 5400 - random.int(60, 5000),
    });
  });
}

function articleHtml(random: Random, intro: string, number: number): string {
  const paragraphs = random.some(newsBody, 5).map((text) => `<p>${text}</p>`);
  // The offset of 7 asks for another picture number than the cover, which uses `number` itself.
  // `[domain]` goes into the content literally.
  const image = `<p><img src="[domain]${picture('news', number + 7)}" style="width:100%"></p>`;
  return [`<p><strong>${intro}</strong></p>`, paragraphs[0], image, ...paragraphs.slice(1)].join('');
}
