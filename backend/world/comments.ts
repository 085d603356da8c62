// What members say under videos and articles, and what others answer.
import type { Article } from './articles';
import { answers, remarks } from './comment_texts';
import type { Member } from './members';
import type { Random } from './random';
import type { Story } from './stories';

/** A comment or a reply to one. */
export interface Remark {
  id: string;
  userId: string;
  body: string;
  earlierLikes: number;
  likes: Set<string>;
  createdAt: number;
}

export interface Reply extends Remark {
  commentId: string;
  /** Whose reply it answers; empty when it answers the comment itself. */
  atUserId: string;
}

export interface Comment extends Remark {
  topicId: string;
  replies: Reply[];
}

/** Everything said about one kind of topic. */
export class Conversations {
  /**
   * The three maps hold the same objects, so a like added to a remark found by its id also shows
   * in the list of its topic.
   */
  readonly #byTopic = new Map<string, Comment[]>();
  readonly #comments = new Map<string, Comment>();
  readonly #replies = new Map<string, Reply>();
  #nextId: number;

  /**
   * Comments and replies draw from one counter and never share an id. Two instances stay apart
   * only if their first ids lie far enough from each other.
   */
  constructor(firstId: number) {
    this.#nextId = firstId;
  }

  /** Newest first. */
  about(topicId: string): readonly Comment[] {
    // This is the stored list itself, so later comments appear in it. An unknown topic gets a new
    // empty list that isn't kept.
    return this.#byTopic.get(topicId) ?? [];
  }

  comment(id: string): Comment | undefined {
    return this.#comments.get(id);
  }

  reply(id: string): Reply | undefined {
    return this.#replies.get(id);
  }

  say(topicId: string, userId: string, body: string, createdAt: number): Comment {
    const comment: Comment = { ...this.#remark(userId, body, createdAt), topicId, replies: [] };
    const others = this.#byTopic.get(topicId);
    // New comments go to the front whatever their createdAt says, so callers must add them in
    // order of time.
    if (others) others.unshift(comment);
    else this.#byTopic.set(topicId, [comment]);
    this.#comments.set(comment.id, comment);
    return comment;
  }

  answer(comment: Comment, userId: string, body: string, createdAt: number, at?: Reply): Reply {
    const remark = this.#remark(userId, body, createdAt);
    // Replies to replies aren't nested: all stand in the list of the comment, and atUserId alone
    // tells whom one answers.
    const reply: Reply = { ...remark, commentId: comment.id, atUserId: at?.userId ?? '' };
    comment.replies.unshift(reply);
    this.#replies.set(reply.id, reply);
    return reply;
  }

  #remark(userId: string, body: string, createdAt: number): Remark {
    return { id: String(this.#nextId++), userId, body, earlierLikes: 0, likes: new Set(), createdAt };
  }
}

/** How much is said under the topics in their order: nothing, a word, a few lines, a crowd. */
const sizes = [4, 300, 0, 1];

export function fillConversations(
  conversations: Conversations,
  topics: readonly (Article | Story)[],
  random: Random,
  members: readonly Member[],
  now: number,
) {
  topics.forEach((topic, place) => {
    // Of twelve topics the first four get 4, 300, 0 and 1 comments. The other places lie past the
    // end of the list and get a random number; ?? rather than || keeps the 0.
    const size = sizes[place % 12] ?? random.skewed(2, 40);
    /** Sooner after the last remark while a topic is new. */
    const later = (time: number) => time + Math.floor((now - time) * random.next() ** 2 * 0.2);
    let time = topic.createdAt;
    for (let i = 0; i < size; i++) {
      // Each step is half to all of an equal share, so times rise and stay before now. A topic
      // 1000 seconds old with 4 comments moves by 100 to 200 each time and ends at 800 at the
      // latest.
      time += Math.floor(((now - topic.createdAt) / (size + 1)) * (0.5 + random.next() / 2));
      const comment = conversations.say(topic.id, random.pick(members).id, random.pick(remarks), time);
      comment.earlierLikes = random.chance(0.5) ? random.skewed(1, 400) : 0;
      // Only the crowd of 300 exceeds 40. Its comment 297 has two newer ones above it, so the long
      // row of 45 replies stands third from the top.
      const isTalkedAbout = size > 40 && i === size - 3;
      const replies = isTalkedAbout ? 45 : random.chance(0.3) ? random.skewed(1, 9) : 0;
      let repliedAt = time;
      for (let j = 0; j < replies; j++) {
        // Moves on by less than a fifth of the time left until now, and mostly by far less, since
        // the random number is squared. With 1000 seconds left, 0.5 gives 50.
        repliedAt = later(repliedAt);
        // The front of the list is the latest reply. Before the first one it is undefined, and the
        // comment itself is answered.
        const at = random.chance(0.4) ? comment.replies[0] : undefined;
        const reply = conversations.answer(
          comment,
          random.pick(members).id,
          random.pick(answers),
          repliedAt,
          at,
        );
        reply.earlierLikes = random.chance(0.3) ? random.skewed(1, 60) : 0;
      }
    }
  });
}
