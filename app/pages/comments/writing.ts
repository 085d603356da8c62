// A comment or reply that is being written. It stays until the backend has it, whatever closes meanwhile.
import { makeAutoObservable } from 'mobx';
import type { Comment, ReplyList } from '../../model/comment';
import { signedIn } from '../../http/signed_in';
import { Draft } from '../../utils/draft';
import { UserInfoUtil } from '../../utils/user_info_util';
import { type TopicType, talks } from './talk';
import { type Topic, commentOn } from './topic';

/** Posts the text, and calls `onDone` once it is there, also when somebody else is signed in by then. */
type Post = (text: string, onDone: () => void) => Promise<boolean>;

/** Texts on their way: a second tap, or a sheet opened anew, must not post them twice. */
const underWay = new Map<string, Promise<boolean>>();

export class Writing {
  readonly #name: string;
  readonly #draft: Draft;
  readonly #post: Post;

  constructor(name: string, post: Post) {
    this.#name = name;
    this.#draft = new Draft(name);
    this.#post = post;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get text(): string {
    return this.#draft.text;
  }

  type(text: string): void {
    this.#draft.type(text);
  }

  /** True once it is posted, unless its user has gone on writing. */
  async send(): Promise<boolean> {
    const { text } = this;
    if (!UserInfoUtil.isLoginOrGotoLogin() || text.trim() === '') return false;
    const userId = signedIn.id;
    const key = JSON.stringify([userId, this.#name, text]);
    // Who has gone on writing meanwhile keeps that.
    const onDone = () => this.#draft.drop(text, userId);
    const post = underWay.get(key) ?? this.#post(text, onDone).finally(() => underWay.delete(key));
    underWay.set(key, post);
    return (await post) && this.text === '';
  }
}

export const writeComment = (topic: Topic) =>
  new Writing(`${topic.type} ${topic.id}`, (text, onDone) => commentOn(topic, text, onDone));

/** `to` is the reply that is answered; without one it is the comment itself. */
export const writeReply = (comment: Comment, type: TopicType, to?: ReplyList) =>
  new Writing(`${type} comment ${comment.id} ${to?.id ?? ''}`, (text, onDone) =>
    talks[type].reply(comment, text, to, onDone),
  );
