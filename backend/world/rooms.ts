// The live rooms. A room's id is also its anchor's.
import { picture, type PictureKind } from '../pictures/pictures';
import { roomTypes } from './catalogue';
import type { Member } from './members';
import { makePrediction, type Prediction } from './predictions';
import type { Random } from './random';
import { notices, roomTags, roomTitles } from './texts';

export interface Room {
  id: string;
  name: string;
  typeId: number;
  cover: string;
  notice: string;
  tags: string;
  live: boolean;
  paused: boolean;
  /** Banned from broadcasting. */
  banned: boolean;
  /** Viewers may chat. */
  chatOpen: boolean;
  /** 1: the page with tabs and predictions; 2: broadcast from a phone, upright. */
  layout: number;
  /** The stream it shows; a broadcast from the app goes out under the room's own id. */
  stream: string;
  /** Viewers apart from those of this run. */
  crowd: number;
  startTime: number;
  endTime: number;
  /** Muted users, with the time (unix seconds) since when. */
  muted: Map<string, number>;
  prophesies: Prediction[];
  /** Diamonds given in the room, by member. */
  givers: Map<string, number>;
}

/** The fullest first, and those without a broadcast last. Who broadcasts from the app finds it on top. */
export const byHeat = (a: Room, b: Room) =>
  Number(b.live) - Number(a.live) || Number(isFromPhone(b)) - Number(isFromPhone(a)) || b.crowd - a.crowd;

const isFromPhone = (room: Room) => room.stream === room.id;

// How many rooms there are of each type: several pages in every tab of the home page.
const shares: Record<number, number> = { 1: 58, 2: 46, 3: 28, 4: 22, 5: 22, 6: 23, 7: 25 };
const covers: Record<number, PictureKind> = {
  1: 'cover/football',
  2: 'cover/basketball',
  3: 'cover/esports',
};
const streams: Record<number, string> = { 1: 'football', 2: 'basketball' };

export const roomCount = Object.values(shares).reduce((sum, share) => sum + share, 0);

/** A room that nobody has broadcast in yet. */
export function newRoom(id: string, typeId: number): Room {
  return {
    id,
    name: '我的直播间',
    typeId,
    cover: '',
    notice: '',
    tags: '',
    live: false,
    paused: false,
    banned: false,
    chatOpen: true,
    layout: 2,
    stream: id,
    crowd: 0,
    startTime: 0,
    endTime: 0,
    muted: new Map(),
    prophesies: [],
    givers: new Map(),
  };
}

export function makeRooms(random: Random, anchors: Member[], now: number): Room[] {
  const kinds = random.shuffled(roomTypes.flatMap((type) => Array<number>(shares[type.id]).fill(type.id)));
  const uses = new Map<number, number>();
  return anchors.map((anchor, i) => {
    const typeId = kinds[i];
    const titles = roomTitles[typeId];
    // How many rooms of the type there are already: neighbours in a list get other titles and covers.
    const turn = uses.get(typeId) ?? 0;
    uses.set(typeId, turn + 1);
    const live = random.chance(0.78);
    const layout = typeId === 6 || random.chance(0.25) ? 2 : 1;
    const room: Room = {
      ...newRoom(anchor.id, typeId),
      name: titles[turn % titles.length],
      cover: picture(covers[typeId] ?? 'cover/studio', covers[typeId] ? turn : i),
      notice: random.pick(notices),
      tags: random
        .some(roomTags, random.int(1, 4))
        .map((tag) => `${tag},`)
        .join(''),
      live,
      layout,
      stream: layout === 2 ? 'phone' : (streams[typeId] ?? 'studio'),
      crowd: Math.ceil((anchor.earlierFans * random.int(3, 30)) / 100),
      startTime: live ? now - random.int(300, 9000) : 0,
    };
    if (layout === 1) {
      for (let k = random.int(2, 5); k > 0; k--) room.prophesies.push(makePrediction(random, now - k * 900));
      if (live) room.prophesies.push(makePrediction(random, now));
      room.prophesies.reverse();
    }
    return room;
  });
}
