// What the backend configures for publishing short videos: limits and categories.
import { runInAction } from 'mobx';
import { Constant } from '../../constant/constant';
import { ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { readDict, readOr, readSettings } from '../../model/codec';
import { RoomType, VideoConfig } from '../../model/config';

/** Asks for what isn't there yet; false when something is still missing. */
export async function loadVideoSettings(): Promise<boolean> {
  const [config, types] = await Promise.all([
    Constant.videoConfig ? null : ask.get(ServiceUrl.STORY_CONFIG, {}, readSettings),
    Constant.videoType ? null : ask.get(ServiceUrl.GET_DICT, { key: 'storyType' }, readTypes),
  ]);
  runInAction(() => {
    if (config?.ok) Constant.videoConfig = config.value;
    if (types?.ok) Constant.videoType = types.value;
  });
  return Constant.videoConfig !== null && Constant.videoType !== null;
}

/** Read anew wherever a limit is needed. Numbers may come as texts; one that can't be read takes no other with it. */
export function videoConfig(): VideoConfig {
  const settings = Object.entries(Constant.videoConfig ?? {}).map(([key, value]) => ({
    [key]: readDict(value),
  }));
  const isReadable = (setting: object) => readOr(false, () => Boolean(VideoConfig.fromJson(setting)));
  return VideoConfig.fromJson(Object.assign({}, ...settings.filter(isReadable)));
}

function readTypes(json: unknown): { id: number; name: string }[] {
  return RoomType.listFromJson(readDict(json)).map(({ id, name }) => ({ id, name }));
}
