// What the backend configures: categories, levels, addresses, limits and the newest release.
import { always, any_, int, record, text, truth, type RecordOf } from './codec';

/** A category of rooms, news or short videos. */
export const RoomType = record('RoomType', {
  id: always(int),
  name: always(text),
  state: always(truth),
  order: always(int),
});
export type RoomType = RecordOf<typeof RoomType>;

export const AnchorGrade = record('AnchorGrade', {
  grade: always(int),
  name: always(text),
  exp: always(int),
  explain: always(text),
});
export type AnchorGrade = RecordOf<typeof AnchorGrade>;

export const UserGrade = record('UserGrade', {
  id: always(int),
  name: always(text),
  exp: always(int),
  explain: always(text),
});
export type UserGrade = RecordOf<typeof UserGrade>;

export const ConfigUrl = record('ConfigUrl', {
  id: any_,
  imUrl: text,
  apiUrl: text,
  apiUrlSpare: text,
  resUrl: text,
  imgUrl: text,
  resUrlSpare: text,
  webUrl: text,
  mpUrl: text,
  pushUrl: text,
  pullUrl: text,
  chatUrl: text,
  chatUploadUrl: text,
});
export type ConfigUrl = RecordOf<typeof ConfigUrl>;

/** The newest release; `version` is its build number. All null when the configuration failed to load. */
export const VerisonInfo = record('VerisonInfo', {
  id: text,
  version: int,
  title: text,
  content: text,
  url: text,
  force: truth,
  addTime: int,
});
export type VerisonInfo = RecordOf<typeof VerisonInfo>;

/** Limits for publishing short videos: seconds, bytes, extensions separated by "|". */
export const VideoConfig = record('VideoConfig', {
  shortNumber: int,
  shortDuration: int,
  shortSize: int,
  longNumber: int,
  longDuration: int,
  longSize: int,
  videoExt: text,
  coverSize: int,
  coverExt: text,
  shootDuration: int,
});
export type VideoConfig = RecordOf<typeof VideoConfig>;

/** How to reach customer service. */
export const ServiceInfo = record('ServiceInfo', {
  time: text,
  name: text,
  phone: text,
  wxids: text,
  imageUrl: text,
});
export type ServiceInfo = RecordOf<typeof ServiceInfo>;

export function isNewerRelease(release: VerisonInfo, installedBuild: number): boolean {
  return release.version !== null && installedBuild < release.version;
}

/** Compares the extension of a file with `videoExt` or `coverExt`; case matters. */
export function hasExtension(path: string, extensions: string | null): boolean {
  const dot = path.lastIndexOf('.');
  return dot >= 0 && (extensions ?? '').split('|').includes(path.slice(dot + 1));
}
