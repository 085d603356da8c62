import { expect, test, vi } from 'vitest';
import { FlvSilence } from './flv_silence';

interface Tag {
  kind: number;
  time: number;
  content: number[];
}

const SOUND = 8;
const PICTURE = 9;
/** So late that it takes the fourth byte of a tag's time. */
const NOW = 20_000_000;

const stereo: Tag = { kind: SOUND, time: 0, content: [0xaf, 0, 0x12, 0x10] };
const mono: Tag = { kind: SOUND, time: 0, content: [0xaf, 0, 0x11, 0x88] };
const always = () => true;
const never = () => false;

/** How tags with pictures begin: first the one that tells how they are coded. */
const AVC = [
  [0x17, 0, 0, 0, 0],
  [0x27, 1, 0, 0, 0],
];
const HEVC = [
  [0x90, 0x68, 0x76, 0x63, 0x31],
  [0xa3, 0x68, 0x76, 0x63, 0x31],
];

/** Five seconds, with a picture every so many milliseconds. */
function stream(
  beginning: Tag[],
  hasSound: (time: number) => boolean,
  { pause = 100, coding = 0xaf, pictures: [preface, picture] = AVC } = {},
) {
  const tags = [{ kind: PICTURE, time: 0, content: preface }, ...beginning];
  for (let time = 0; time <= 5000; time += 100) {
    if (time % pause === 0) tags.push({ kind: PICTURE, time: NOW + time, content: picture });
    // Its clock is another one.
    if (hasSound(time)) tags.push({ kind: SOUND, time: NOW + time + 7000, content: [coding, 1, 5] });
  }
  return tags;
}

const big = (value: number, length: number) =>
  Array.from({ length }, (_, place) => Math.floor(value / 256 ** (length - 1 - place)) % 256);

function write(tags: Tag[]) {
  const bytes = tags.flatMap(({ kind, time, content }) => {
    const head = [kind, ...big(content.length, 3), ...big(time, 3), time >>> 24, 0, 0, 0];
    return [...head, ...content, ...big(head.length + content.length, 4)];
  });
  return Uint8Array.from([0x46, 0x4c, 0x56, 1, 5, 0, 0, 0, 9, 0, 0, 0, 0, ...bytes]);
}

function read(bytes: number[]) {
  const number = (from: number, length: number) =>
    bytes.slice(from, from + length).reduce((sum, byte) => sum * 256 + byte, 0);
  const tags: Tag[] = [];
  for (let at = 13; at < bytes.length;) {
    const end = at + 11 + number(at + 1, 3);
    expect(number(end, 4)).toBe(end - at);
    const time = number(at + 4, 3) + bytes[at + 7] * 2 ** 24;
    tags.push({ kind: bytes[at], time, content: bytes.slice(at + 11, end) });
    at = end + 4;
  }
  return tags;
}

/** What is put into a stream that comes in pieces of that length: how it begins and ends, and its lengths. */
function added(tags: Tag[], piece: number, silence = new FlvSilence()) {
  const bytes = write(tags);
  const filled: number[] = [];
  for (let at = 0; at < bytes.length; at += piece)
    for (const part of silence.fill(bytes.slice(at, at + piece))) filled.push(...part);
  const given = new Set(tags.map((tag) => JSON.stringify(tag)));
  const news = read(filled).filter((tag) => !given.delete(JSON.stringify(tag)));
  expect(given.size).toBe(0);
  const times = news.map(({ time }) => time - NOW);
  const lengths = new Set(news.map(({ content }) => content.length));
  return news.length ? [times[0], times.at(-1), ...lengths] : [];
}

const ofStereo = 11;
const ofMono = 8;

test.each([
  ['with sound', stream([stereo], always), []],
  ['with few pictures', stream([stereo], always, { pause: 2500 }), []],
  ['with pictures in a newer coding', stream([stereo], always, { pictures: HEVC }), []],
  ['that never has sound', stream([], never), [0, 4900, stereo.content.length, ofStereo]],
  ['that lost its sound long ago', stream([mono], never), [0, 4900, ofMono]],
  ['that loses its sound', stream([stereo], (time) => time < 2000), [8900, 11_800, ofStereo]],
  ['whose sound comes back', stream([mono], (time) => time < 1000 || time >= 3000), [7900, 9900, ofMono]],
  ['whose sound is late', stream([], (time) => time >= 3000), [0, 3000, stereo.content.length, ofStereo]],
  ['that loses sound of another coding', stream([], (time) => time < 2000, { coding: 0x2f }), []],
])('a stream %s', (_name, tags, expected) => {
  for (const piece of [1, 50, 10_000]) expect(added(tags, piece)).toEqual(expected);
});

test.each([
  ['is taken for none only once', 1500, [0, 1400, ofStereo], 1],
  ['stays silent where the player would wait for it too long', 3000, [0, 11_800, ofStereo], 0],
])('sound that comes in lumps %s', (_name, length, expected, warnings) => {
  const lumps = [0, 1, 2, 3].flatMap((lump) => {
    const times = Array.from({ length: length / 100 }, (_, index) => NOW + lump * length + index * 100);
    return [
      ...times.map((time) => ({ kind: PICTURE, time, content: AVC[1] })),
      ...times.map((time) => ({ kind: SOUND, time, content: [0xaf, 1, 5] })),
    ];
  });
  const warn = vi.fn();
  expect(added([stereo, ...lumps], 50, new FlvSilence(undefined, warn))).toEqual(expected);
  expect(warn).toHaveBeenCalledTimes(warnings);
});

test('silence of another coding than the sound that follows isn’t given again at the next start', () => {
  const tags = stream([], (time) => time >= 3000, { coding: 0x2f });
  const first = new FlvSilence();
  expect(added(tags, 50, first)).toEqual([0, 3000, stereo.content.length, ofStereo]);
  const second = new FlvSilence(first);
  expect(added(tags, 50, second)).toEqual([]);
  // The sound may have ended for good since.
  expect(added(stream([], never), 50, new FlvSilence(second))).not.toEqual([]);
});
