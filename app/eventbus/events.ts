// Every event of the app's bus: what happened, with its details.
import type { Comment, ReplyList } from '../model/comment';
import type { PrivateMessage } from '../model/private_message';
import type { ProphesyData } from '../model/prophesy';
import type { Video } from '../model/video';
import type { Answer } from '../platform/transport';

// Signed-in user and relations

/** The sign-in state changed (`loggedIn`) or the sign-in page must be shown (`showLogin`), and why. */
export class OnRefreshLoginStatusEvent {
  constructor(
    readonly loggedIn: boolean,
    readonly showLogin: boolean,
    readonly reason = '',
  ) {}
}

/** `userId` is followed now, or no longer. With an empty id: the signed-in user's own data changed. */
export class OnRefreshFollowStatusEvent {
  constructor(
    readonly userId: string,
    readonly isFollow: boolean,
  ) {}
}

export class OnRefreshBlackListEvent {}

/** A room has come into the reminders. */
export class OnRefreshRemindListEvent {}

/** The user has changed something, and waits for the backend's answer. */
export class OnWriteEvent {
  constructor(readonly answer: Promise<Answer<unknown>>) {}
}

// Index page

/** The tabs of the main screen, in their order. */
export const MainTab = { HOME: 0, MATCHES: 1, VIDEOS: 2, MESSAGES: 3, MINE: 4 } as const;

/** `index` is a `MainTab`. */
export class OnSwitchHomeTabEvent {
  constructor(readonly index: number) {}
}

export class OnRefreshReddotEvent {}

/** A task moved on; kinds 400 to 405. */
export class OnRefreshTaskEvent {
  constructor(readonly type: number) {}
}

// Private messages and groups

/** One frame to send on the private-message socket. */
export class OnSendPrivateMessageEvent {
  constructor(readonly text: string) {}
}

/** The private-message service has told something: `frame` is its name for it. What it tells is stored already. */
export class OnPrivateMessageEvent {
  constructor(
    readonly frame: string,
    readonly messages: readonly PrivateMessage[] = [],
  ) {}
}

export class OnRefreshGroupEvent {
  constructor(readonly groupId: string) {}
}

export class OnRefreshGroupDeleteEvent {
  constructor(readonly groupId: string) {}
}

/** What the menu of a message was used for: `operate` 1 deletes and 0 recalls it. */
export class OnOperateMessageEvent {
  constructor(
    readonly message: PrivateMessage,
    readonly operate: number,
  ) {}
}

export class OnCopyValueEvent {}

// Live rooms. Rooms can lie on top of each other, so these say which one they mean;
// without a `roomId` they are for the room on top.

/** 0 high, 1 standard definition. */
export class OnChooseLineEvent {
  constructor(
    readonly line: number,
    readonly roomId?: string,
  ) {}
}

export class OnCompetitionToLiveEvent {}

/** 4 new prediction, 5 stakes, 6 result, 7 staking closed, 8 own stake. */
export class OnRefreshProphesyEvent {
  constructor(
    readonly type: number,
    readonly time: number,
    readonly data: ProphesyData,
    readonly roomId?: string,
  ) {}
}

// Lists, videos, news

/** The row with that id left the list named `type`. */
export class OnRefreshListDataEvent {
  constructor(
    readonly type: string,
    readonly id: string,
  ) {}
}

/** The user has shared it. */
export class OnRefreshShareEvent {
  constructor(
    /** "live", "story", "news" or "competition": each has ids of its own. */
    readonly type: string,
    readonly targetId: string,
  ) {}
}

/** The user has liked or collected it, or taken that back. */
export class OnRefreshVideoDetailEvent {
  constructor(
    readonly video: Video,
    readonly mark: 'isGood' | 'isCollect',
  ) {}
}

export class OnRefreshVideoStopEvent {}

/** The user has written a comment, or a reply to it. */
export class OnRefreshCommentEvent {
  constructor(
    /** "news" or "story". */
    readonly type: string,
    /** By the page's own clock. */
    readonly sentAt: number,
    readonly comment: Comment,
    readonly reply?: ReplyList,
  ) {}
}

/** Scrolls the short-video feed to a place; -1 for none. */
export class OnRefreshScrollEvent {
  constructor(readonly index: number) {}
}

/** The score pages go back to the matches of now. */
export class OnGameScoreTabChangeEvent {}
