// Short videos of one's own: published, changed and deleted. Each waits for a review, which a switch decides.
import { Refusal, unixNow, type Api, type Call } from '../api';
import { storyTypes } from '../world/catalogue';
import type { Member } from '../world/members';
import { find } from './marks';

/**
 * Lets members publish, change and delete their own short videos. A new story needs a video
 * registered in world.uploadedVideos, from which it takes its measures. Publishing and changing
 * both leave the story hidden with verify at 0, and changing and deleting go through own, which
 * refuses a story of somebody else.
 */
const NOT_YOURS = '只能修改自己的视频';

export function publishingRoutes(api: Api) {
  const { world } = api;
  // Raised before use, so the first story gets the id "310001".
  let latestId = 310_000;

  api.post('story', (call) => {
    const author = call.member();
    const told = read(call);
    const measured = world.uploadedVideos.get(told.video);
    if (!measured) throw new Refusal('视频不存在，请重新上传');
    // Taking the upload off the list means it serves one story; posting the same video again is
    // refused.
    world.uploadedVideos.delete(told.video);
    const { width, height, seconds } = measured;
    // unshift puts the newest story in front. The length is whole seconds and at least 1: 12.6
    // becomes 13, and 0.3 rounds to 0 but is stored as 1.
    world.stories.unshift({
      ...told,
      id: String(++latestId),
      userId: author.id,
      kind: call.fields.int('type'),
      width,
      height,
      length: Math.max(1, Math.round(seconds)),
      verify: 0,
      shown: false,
      reason: '',
      views: 0,
      earlierLikes: 0,
      earlierKeeps: 0,
      shares: 0,
      likes: new Set(),
      keeps: new Map(),
      createdAt: unixNow(),
    });
  });

  api.put('story', (call) => {
    const story = own(call.member(), call.fields.text('id'));
    // The video is split off from the rest because it may not change; only title, type and cover
    // are overwritten.
    const { video, ...told } = read(call);
    if (video !== story.video) throw new Refusal('视频不能更换');
    Object.assign(story, told, { verify: 0, shown: false, reason: '' });
  });

  // A comma stands before each id.
  api.delete('story', ({ fields, member }) => {
    const author = member();
    const ids = fields.text('id').split(',').filter(Boolean);
    // Ownership of each id is checked before anything is removed, so one foreign id stops the
    // whole deletion. The set also absorbs repeated ids.
    const deleted = new Set(ids.map((id) => own(author, id)));
    const rest = world.stories.filter((story) => !deleted.has(story));
    // The array is refilled in place, so it stays the same object for whoever holds it.
    world.stories.splice(0, world.stories.length, ...rest);
  });

  function own(member: Member, id: string) {
    const story = find(world.stories, id);
    if (story.userId !== member.id) throw new Refusal(NOT_YOURS, 403);
    return story;
  }
}

function read({ fields }: Call) {
  const typeId = fields.int('classifyId');
  const title = fields.text('title');
  if (!title || title.length > 500) throw new Refusal('标题不正确');
  if (!storyTypes.some((type) => type.id === typeId)) throw new Refusal('请选择视频类型');
  // Own work or somebody else's.
  fields.truth('attribute');
  return { title, typeId, video: fields.text('video'), cover: fields.text('videoCover') };
}
