// Comments, marks, videos and what was watched.
import { vi } from 'vitest';
import { GameModel } from '../../model/game_model';
import { News } from '../../model/news';
import { sharing } from '../../platform/sharing';
import { talks } from '../comments/talk';
import { videoTopic } from '../comments/topic';
import { writeComment, writeReply } from '../comments/writing';
import { followedMatches } from '../game/followed_matches';
import { ROOMS, VIDEOS, WatchHistory } from '../mine/watch_history';
import { articles, likes as newsLikes } from '../news/articles';
import { Elsewhere, open } from '../phone_for_test';
import { shareToWechat } from '../sharing/share';
import { Publication, PublishJob } from '../video/create/publish_job';
import { MyCreateListController } from '../video/my_create_list_controller';
import { collections, likes } from '../video/videos';
import { backend, carriedOut, fetched, firstOf, pass } from './connected_phone_for_test';
import { commented, show, someText, truth, type Row, video } from './deed_for_test';

export const talk: Row[] = [
  [
    'a comment',
    'POST comment',
    async (self) => {
      const topic = await video();
      const text = someText();
      const writing = writeComment(videoTopic(topic));
      writing.type(text);
      const own = () =>
        backend.world.conversations.story.about(topic.id).filter(({ userId }) => userId === self.id);
      return { tap: () => writing.send(), count: () => own().length, isSeen: () => writing.text === '' };
    },
  ],
  [
    'a reply',
    'POST commentReply',
    async (self) => {
      const { row, comment } = await commented();
      const writing = writeReply(comment, 'story');
      writing.type(someText());
      const own = () => row.replies.filter(({ userId }) => userId === self.id);
      return {
        tap: () => writing.send(),
        count: () => own().length,
        isSeen: () => writing.text === '' && comment.replyList[0]?.userId === self.id,
      };
    },
  ],
  [
    'liking a comment',
    'PUT comment/good',
    async (self) => {
      const { row, comment } = await commented();
      return {
        tap: () => talks.story.commentLikes.tap(comment),
        count: () => truth(row.likes.has(self.id)),
        isSeen: () => comment.isGood,
      };
    },
  ],
  [
    'liking an article',
    'PUT news/good',
    async (self) => {
      const row = backend.world.articles[0];
      const article = articles.take(await fetched(`news?id=${row.id}`, News.fromJson));
      return {
        tap: () => newsLikes.tap(article),
        count: () => truth(row.likes.has(self.id)),
        isSeen: () => article.isGood,
      };
    },
  ],
  [
    'liking a video',
    'PUT story/good',
    async (self) => {
      const shown = await video();
      const row = backend.world.stories.find(({ id }) => id === shown.id);
      return {
        tap: () => likes.tap(shown),
        count: () => truth(row?.likes.has(self.id) === true),
        isSeen: () => shown.isGood,
      };
    },
  ],
  [
    'keeping a video',
    'PUT story/collect',
    async (self) => {
      const shown = await video();
      const row = backend.world.stories.find(({ id }) => id === shown.id);
      return {
        tap: () => collections.tap(shown),
        count: () => truth(row?.keeps.has(self.id) === true),
        isSeen: () => shown.isCollect,
      };
    },
  ],
  [
    'following a match',
    'PUT ball/collect',
    async (self) => {
      const game = await fetched('match/schedule?ballType=2&type=2&page=1&num=1', firstOf(GameModel));
      const count = () => [...backend.world.followedMatches].filter((key) => key.startsWith(self.id)).length;
      return { tap: () => followedMatches.tap(game), count };
    },
  ],
  [
    'a new video',
    'POST story',
    (self) => {
      const clip = `clip/${someText()}`;
      backend.world.uploadedVideos.set(clip, { width: 1, height: 1, seconds: 1 });
      const told = Publication.create({
        userId: self.id,
        title: '进球',
        type: 1,
        classifyId: 1,
        video: clip,
      });
      const job = new PublishJob('1', told, {});
      const own = () => backend.world.stories.filter(({ userId }) => userId === self.id);
      return {
        tap: () => job.run(() => {}),
        count: () => own().length,
        isSeen: () => job.progress === 'done',
      };
    },
    { isQuiet: true },
  ],
  [
    'deleting a video',
    'DELETE story',
    async (self) => {
      const [row] = backend.world.stories;
      backend.world.stories.push({
        ...row,
        id: someText(),
        userId: self.id,
        kind: 1,
        shown: true,
        verify: 1,
      });
      const list = show(() => new MyCreateListController());
      await pass(500);
      list.stories.value?.forEach(list.tick);
      const own = () => backend.world.stories.filter(({ userId }) => userId === self.id);
      return {
        tap: () => list.deleteStory(),
        count: () => truth(own().length === 0),
        isSeen: () => list.stories.value?.length === 0,
      };
    },
    { refusal: '删除失败' },
  ],
  [
    'a watched room',
    'DELETE live/history',
    async (self) => {
      const { id } = backend.world.rooms[0];
      self.watchedRooms.set(id, 1);
      const history = show(() => new WatchHistory(ROOMS));
      await pass(500);
      return {
        tap: () => history.delete(id),
        count: () => truth(self.watchedRooms.size === 0),
        isSeen: () => history.list.rows.length === 0,
      };
    },
  ],
  [
    'all watched videos',
    'DELETE story/history/clear',
    async (self) => {
      self.watchedStories.set(backend.world.stories[0].id, 1);
      const history = show(() => new WatchHistory(VIDEOS));
      await pass(500);
      return {
        tap: () => history.clear(),
        count: () => truth(self.watchedStories.size === 0),
        isSeen: () => history.list.rows.length === 0,
      };
    },
  ],
  [
    'a video, changed',
    'PUT story',
    async (self) => {
      const story = { ...backend.world.stories[0], id: someText(), userId: self.id };
      backend.world.stories.push(story);
      const { id: editedId, video: clip } = story;
      const told = { userId: self.id, title: '绝杀', classifyId: 1, editedId, video: clip };
      const job = new PublishJob('1', Publication.create(told), {});
      return { tap: () => job.run(() => {}), count: () => truth(story.title === '绝杀') };
    },
    { isQuiet: true },
  ],
  [
    'a share',
    'POST share',
    () => {
      vi.spyOn(sharing, 'toWechat').mockResolvedValue('opened');
      const shared = { text: '', title: '', url: '', cover: '', targetId: '1', type: 'live' };
      const sheet = open(Elsewhere, {});
      return { tap: () => shareToWechat(sheet, shared, 'chat'), count: () => carriedOut('POST share') };
    },
    { isQuiet: true },
  ],
];
