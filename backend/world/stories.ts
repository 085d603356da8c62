// Short videos, and who likes and keeps them.
import { SECONDS } from '../clips/scene';
import { isUprightVideo, picture } from '../pictures/pictures';
import { likedByFew } from './articles';
import { storyTypes } from './catalogue';
import type { Member } from './members';
import type { Random } from './random';
import { videoTitles } from './texts';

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
  earlierLikes: number;
  earlierKeeps: number;
  shares: number;
  likes: Set<string>;
  /** Who keeps it, and since when. */
  keeps: Map<string, number>;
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

export function makeStories(random: Random, authors: Member[], now: number): Story[] {
  return Array.from({ length: 200 }, (_, i) => {
    const type = storyTypes[i % storyTypes.length];
    const titles = videoTitles[type.id];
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
      shares: random.skewed(1, 900),
      likes: new Set<string>(),
      keeps: new Map<string, number>(),
      createdAt: now - random.skewed(600, 40 * 86_400),
    });
  });
}
