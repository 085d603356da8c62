// Turns what the world holds into the records that clients read, as one viewer sees them.
import { AnchorEntity } from '../app/model/anchor_entity';
import type { Json, JsonObject } from '../app/model/codec';
import { Comment, ReplyList } from '../app/model/comment';
import { News } from '../app/model/news';
import { ProphesyData, Wager } from '../app/model/prophesy';
import { RoomUserInfo, UserInfo } from '../app/model/user_info';
import { Video } from '../app/model/video';
import { unixNow } from './clock';
import { publishUrl } from './publish_address';
import { settings } from './settings';
import { anchorLevels, levelOf, newsTypes, roomTypes, storyTypes, typeName } from './world/catalogue';
import type { Article } from './world/articles';
import type * as said from './world/comments';
import type { Story } from './world/stories';
import { ballTypes } from './world/matches';
import { userGrade, type Member } from './world/members';
import { pool, type Prediction, type Stake } from './world/predictions';
import type { Room } from './world/rooms';
import type { World } from './world/world';

/**
 * Builds the JSON records of rooms, members, stories, articles, comments and predictions. An
 * Answers object is tied to one viewer, and its methods gather a record's stored values, counts
 * from the world and flags that depend on that viewer, then pass them through the model's create
 * and toJson. Comments and replies share two private helpers, so that authors and likes look the
 * same in both. The grade worked out here from a member's anchorExp goes into the records of
 * rooms, accounts and persons alike.
 */
export const anchorGrade = (member: Member) => levelOf(anchorLevels, member.anchorExp);

/** Replies that a list of comments brings along. */
const SHOWN_REPLIES = 3;

/** The answers as one viewer, or somebody signed out, sees them. */
export class Answers {
  /**
   * Api makes a new Answers for each request and passes the room chat's own count as `present`.
   * Without that argument the count is 0, and a live room's audience is then its stored crowd
   * alone.
   */
  constructor(
    private readonly world: World,
    private readonly viewer: Member | null,
    /** How many are in a room's chat now. */
    private readonly present: (roomId: string) => number = () => 0,
  ) {}

  room(room: Room): JsonObject {
    const { world, viewer } = this;
    // A room has the same id as the member who owns it, so one id finds both. The result is read
    // without a null check, so a room needs its member to exist.
    const anchor = world.members.get(room.id);
    // The match is sought for the present moment, so the same room can answer differently later.
    // With no match found, ballType and matchId are both 0.
    const match = world.matchOfRoom(room, unixNow());
    // With a crowd of 200 and 5 in the chat, a live room answers onLine 205 and pv 600. Once it
    // isn't live, onLine is 0 while pv stays 600. A paused room is still live: playState turns
    // false, but its audience is counted as before.
    return AnchorEntity.toJson(
      AnchorEntity.create({
        name: room.name,
        roomTypeId: room.typeId,
        rtmp: settings.rtmpUrl + room.stream,
        flv: `${settings.flvUrl}${room.stream}.flv`,
        pv: room.crowd * 3,
        onLine: room.live ? room.crowd + this.present(room.id) : 0,
        tags: room.tags,
        description: '',
        cover: room.cover,
        notice: room.notice,
        noticeState: room.notice !== '',
        playState: room.live && !room.paused,
        chatState: room.chatOpen,
        giftState: true,
        startTime: room.startTime,
        endTime: room.endTime,
        updateTime: room.startTime,
        id: room.id,
        username: anchor.username,
        face: anchor.face,
        sex: anchor.sex,
        userExp: anchor.userExp,
        anchorExp: anchor.anchorExp,
        follow: anchor.follows.size,
        fans: world.members.fanCount(anchor),
        intro: anchor.intro,
        honor: anchor.honor,
        roomType: typeName(roomTypes, room.typeId),
        isFollow: viewer?.follows.has(room.id) ?? false,
        certName: anchor.certName,
        goldSend: anchor.goldSent,
        goldReceive: anchor.goldReceived,
        anchorGrade: anchorGrade(anchor),
        isRemind: viewer?.reminders.has(room.id) ?? false,
        // Where to publish is nobody's business but the anchor's.
        pushUrl: viewer?.id === room.id ? publishUrl(room.id) : '',
        isBan: room.banned,
        prophesy: room.prophesies.length > 0,
        layout: room.layout,
        ballType: match ? ballTypes[match.sport] : 0,
        matchId: match?.id ?? 0,
      }),
    );
  }

  /** The member's own account; the token is given with the sign-in answers only. */
  account(member: Member): JsonObject {
    // The phone number, the purse and wxOpenid are in this record and not in the one that person()
    // builds, so use this one only for the member it describes. The `receive` field is the number
    // of tasks waiting for the member, not the tasks themselves.
    return UserInfo.toJson(
      UserInfo.create({
        id: member.id,
        username: member.username,
        phone: member.phone,
        face: member.face,
        sex: member.sex,
        gold: member.purse.gold,
        goldReceive: member.goldReceived,
        userExp: member.userExp,
        anchorExp: member.anchorExp,
        follow: member.follows.size,
        fans: this.world.members.fanCount(member),
        honor: member.honor,
        certname: member.certName,
        intro: member.intro,
        isAnchor: member.isAnchor,
        wxOpenid: member.wxOpenid,
        createTime: member.createdAt,
        userGrade: userGrade(member),
        isChat: member.takesMessages ? 1 : 0,
        wxName: member.wxName,
        silver: member.purse.silver,
        signInTimes: this.world.tasks.run(member),
        receive: this.world.tasks.waiting(member).length,
        signIn: member.signIn,
        anchorGrade: anchorGrade(member),
        // Clients ask only whether one is set.
        password: member.password && '********',
        area: member.area,
        isAgent: member.isAgent,
      }),
    );
  }

  /** Another member, with `since` for the lists of relations. */
  person(member: Member, since = 0): Json {
    const { viewer } = this;
    // Found ahead of the record because two fields need it: isFollow itself, and isFriend, which
    // also asks that the member follows the viewer back.
    const isFollow = viewer?.follows.has(member.id) ?? false;
    // The chat ban is looked up in the viewer's own room, not in the one where the member happens
    // to be. A signed-out viewer, or one without a room, gets false through the `??`.
    return RoomUserInfo.toJson(
      RoomUserInfo.create({
        userid: member.id,
        username: member.username,
        face: member.face,
        userGrade: userGrade(member),
        anchorGrade: anchorGrade(member),
        goldSend: member.goldSent,
        follow: member.follows.size,
        id: member.id,
        sex: member.sex,
        createTime: since,
        silverSend: member.silverSent,
        fans: this.world.members.fanCount(member),
        isFollow,
        isChatBan: (viewer && this.world.room(viewer.id)?.muted.has(member.id)) ?? false,
        isFriend: isFollow && member.follows.has(viewer?.id ?? ''),
        isAnchor: member.isAnchor,
      }),
    );
  }

  story(story: Story): JsonObject {
    const author = this.world.members.get(story.userId);
    // A signed-out viewer gets a stand-by id here, so that the lookups in keeps and likes need no
    // null check.
    const viewerId = this.viewer?.id ?? '';
    // Likes and keeps are each a stored earlier number plus the size of a set of members. With 40
    // earlier likes and 3 members in the set, `good` is 43, and isGood tells whether the viewer is
    // one of those 3. The earlier 40 have no names, so they can't affect isGood.
    return Video.toJson(
      Video.create({
        id: story.id,
        userId: author.id,
        face: author.face,
        username: author.username,
        classifyId: story.typeId,
        classifyTitle: typeName(storyTypes, story.typeId),
        title: story.title,
        video: story.video,
        videoCover: story.cover,
        pv: story.views,
        verify: story.verify,
        good: story.earlierLikes + story.likes.size,
        collect: story.earlierKeeps + story.keeps.size,
        share: story.shares,
        createTime: story.createdAt,
        isFollow: this.viewer?.follows.has(author.id) ?? false,
        isCollect: story.keeps.has(viewerId),
        isGood: story.likes.has(viewerId),
        videoLen: story.length,
        fans: this.world.members.fanCount(author),
        videoWidth: story.width,
        videoHeight: story.height,
        state: story.shown,
        comment: this.world.conversations.story.about(story.id).length,
        getSilver: false,
        reason: story.reason,
      }),
    );
  }

  article(article: Article): Json {
    const author = this.world.members.get(article.userId);
    const viewerId = this.viewer?.id ?? '';
    // Likes add up as they do for a story, but comments are counted in the news conversations,
    // which are kept apart from the story ones. The state and origin are the same for every
    // article.
    return News.toJson(
      News.create({
        id: article.id,
        uid: author.id,
        typeId: article.typeId,
        typeName: typeName(newsTypes, article.typeId),
        title: article.title,
        author: author.username,
        intro: article.intro,
        cover: article.cover,
        content: article.content,
        tags: article.tags,
        pv: article.views,
        good: article.earlierLikes + article.likes.size,
        share: article.shares,
        comment: this.world.conversations.news.about(article.id).length,
        state: true,
        origin: '原创',
        addTime: article.createdAt,
        isGood: article.likes.has(viewerId),
        aface: author.face,
        isFollow: this.viewer?.follows.has(author.id) ?? false,
      }),
    );
  }

  comment(comment: said.Comment): Json {
    // `reply` counts all the replies while replyList carries only the first three in stored order,
    // so a comment with 8 replies sends 8 and a list of 3. Clients can tell from the difference
    // that there are more to fetch.
    return Comment.toJson(
      Comment.create({
        ...this.#remark(comment),
        topicId: comment.topicId,
        reply: comment.replies.length,
        replyList: comment.replies.slice(0, SHOWN_REPLIES).map((reply) => this.#reply(reply, comment)),
      }),
    );
  }

  reply(reply: said.Reply, comment: said.Comment): Json {
    // Encoding happens here and not in #reply, because comment() needs the plain record: it nests
    // replies in a Comment, whose own toJson encodes the whole.
    return ReplyList.toJson(this.#reply(reply, comment));
  }

  #reply(reply: said.Reply, comment: said.Comment): ReplyList {
    // A reply that names nobody answers the comment's author, whose name and face are then sent.
    // Its atUserId still goes out as stored, so a client can tell a reply to the comment from a
    // reply to another reply.
    const answered = this.world.members.get(reply.atUserId || comment.userId);
    return ReplyList.create({
      ...this.#remark(reply),
      commentId: comment.id,
      atUserId: reply.atUserId,
      atUsername: answered.username,
      atUserface: answered.face,
    });
  }

  #remark({ id, userId, body, earlierLikes, likes, createdAt }: said.Remark) {
    const { username, face } = this.world.members.get(userId);
    // The fields that comments and replies have in common. Callers spread them first and add their
    // own after, so a field given the same name there would replace the one from here.
    return {
      id,
      userId,
      body,
      username,
      userface: face,
      good: earlierLikes + likes.size,
      isGood: likes.has(this.viewer?.id ?? ''),
      addTime: createdAt,
    };
  }

  prediction(prediction: Prediction, roomId: string): Json {
    // Options and odds are arrays counted from 0, while pool() and the field names count the two
    // sides from 1: options[0] goes with odds1 and pool 1. The duration is worked out, so a start
    // at 1000 and an end at 1300 give 300. Only the viewer's own stakes are listed, though the
    // pools are asked for the prediction as a whole.
    return ProphesyData.toJson(
      ProphesyData.create({
        id: prediction.id,
        title: prediction.title,
        option1: prediction.options[0],
        option2: prediction.options[1],
        odds1: prediction.odds[0],
        odds2: prediction.odds[1],
        wager1: pool(prediction, 1),
        wager2: pool(prediction, 2),
        gold: prediction.fund,
        duration: prediction.endTime - prediction.startTime,
        answer: prediction.answer,
        startTime: prediction.startTime,
        endTime: prediction.endTime,
        answerTime: prediction.answerTime,
        wager: prediction.stakes
          .filter((stake) => stake.userId === this.viewer?.id)
          .map((stake) => wagerOf(stake, prediction, roomId)),
      }),
    );
  }
}

/**
 * Takes `time` out of the stake so that it is sent as addTime alone, and copies the other fields
 * as they are. The stake is spread first, so the room, the prediction's id and the state set below
 * win over fields of the same name.
 */
export const wagerOf = (
  { time, ...stake }: Stake,
  { id: prophesyId }: Prediction,
  roomId: string,
): Wager => ({
  ...stake,
  roomId,
  prophesyId,
  state: 1,
  addTime: time,
});
