// Short videos, and who likes and keeps them.
import { reelFile, SHOT_SECONDS, shapes } from '../clips/reels';
import { isUprightVideo, picture, videoCovers, type Subject } from '../pictures/pictures';
import { likedByFew } from './articles';
import { storyTypes } from './catalogue';
import { Refusal } from '../refusal';
import type { Member } from './members';
import type { Random } from './random';
import { videoTitleEnds, videoTitles } from './texts';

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

const COUNT = 300;
/** Shots of a short one, and of a longer one. */
const lengths: Record<number, [number, number]> = { 1: [3, 7], 2: [8, 30] };

export function makeStories(random: Random, authors: Member[], now: number): Story[] {
  const shown: Record<Subject, number> = { football: 0, basketball: 0, talk: 0 };
  const told = new Map<string, number>();
  return Array.from({ length: COUNT }, (_, i) => {
    const type = storyTypes[i % storyTypes.length];
    const round = Math.floor(i / storyTypes.length);
    const kind = round % 2 ? 2 : 1;
    const subjects = Object.entries(videoTitles[type.id]) as [Subject, string[]][];
    const [subject, titles] = subjects[(round >> 1) % subjects.length];
    const covers = videoCovers(subject);
    const cover = covers[shown[subject]++ % covers.length];
    const title = titles[Math.floor((round >> 1) / subjects.length) % titles.length];
    const before = told.get(title) ?? 0;
    told.set(title, before + 1);
    const shape = !isUprightVideo(cover) ? 'wide' : i % 5 === 0 ? 'square' : 'upright';
    const shots = random.int(...lengths[kind]);
    const story = likedByFew({
      id: String(300001 + i),
      userId: random.pick(authors).id,
      kind,
      typeId: type.id,
      title: title + videoTitleEnds[before % videoTitleEnds.length],
      video: `story/${2400 + i}/${random.int(10, 99)}/${reelFile({ subject, shape, cover, shots })}`,
      cover: picture('video', cover),
      ...shapes[shape],
      length: Math.round(shots * SHOT_SECONDS),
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
    return { ...story, earlierKeeps: Math.min(story.earlierKeeps, Math.round(story.views / 10)) };
  });
}

/** What becomes of the videos that somebody has published; the newest of them waits for its review. */
const outcomes = [
  { verify: 1, shown: true, reason: '' },
  { verify: 1, shown: false, reason: '含有未经授权的比赛画面，已下架' },
  { verify: 2, shown: false, reason: '画面模糊，看不清动作，请重新拍摄' },
  { verify: 1, shown: true, reason: '' },
  { verify: 2, shown: false, reason: '标题与内容不符' },
  { verify: 0, shown: false, reason: '' },
];

/** Gives each of them some of the stories, in every state of review. */
export function giveStories(stories: Story[], members: Member[]) {
  const share = 2 * outcomes.length;
  members.forEach((member, place) => {
    const own = stories.slice(stories.length - share * (place + 1), stories.length - share * place);
    own
      .toSorted((a, b) => a.kind - b.kind || a.createdAt - b.createdAt)
      .forEach((story, i) => {
        Object.assign(story, { userId: member.id }, outcomes[i % outcomes.length]);
        if (!isPublished(story))
          Object.assign(story, { views: 0, earlierLikes: 0, earlierKeeps: 0, shares: 0 });
      });
  });
}

const judgements: Record<string, Pick<Story, 'verify' | 'shown'>> = {
  approve: { verify: 1, shown: true },
  reject: { verify: 2, shown: false },
  remove: { verify: 1, shown: false },
};

export function review(story: Story, judgement: string, reason: string) {
  const outcome = judgements[judgement];
  if (!outcome) throw new Refusal('no such judgement');
  Object.assign(story, outcome, { reason: outcome.shown ? '' : reason || '内容不符合平台规范' });
}
