// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest';
import type { Answer } from '../http/ask';
import { signedIn } from '../http/signed_in';
import { UserInfo } from '../model/user_info';
import { SpUtil } from '../platform/sp_util';
import { Mark, readToggled } from './mark';

const video = { id: 'v', isGood: false };
let answers: ((answer: Answer<boolean>) => void)[];
let asked: boolean[];
const likes = new Mark<typeof video>({
  id: ({ id }) => id,
  isOn: ({ isGood }) => isGood,
  send: (_, on) => {
    asked.push(on);
    return new Promise((resolve) => answers.push(resolve));
  },
  take: (thing, isOn) => (thing.isGood = isOn),
});
const yes = (value: boolean) => ({ ok: true as const, value });
const state = () => [video.isGood, likes.isWanted(video), likes.isWaiting(video), asked];

beforeEach(async () => {
  await SpUtil.getInstance();
  signedIn.save(UserInfo.create({ id: 'ann', token: 't' }));
  video.isGood = false;
  answers = [];
  asked = [];
});

test('a button that waits for the answer means the same when it is tapped twice', async () => {
  const taps = [likes.tap(video), likes.tap(video)];
  expect(state()).toEqual([false, true, true, [true]]);
  answers[0]!(yes(true));
  await Promise.all(taps);
  expect(state()).toEqual([true, true, false, [true]]);
});

test('a button that changes at once gets what was wished last, one request after the other', async () => {
  const tap = () => likes.tap(video, !likes.isWanted(video));
  const first = tap();
  void tap();
  expect(state()).toEqual([false, false, true, [true]]);
  answers[0]!(yes(true));
  await Promise.resolve().then(() => {});
  answers[1]!(yes(false));
  await first;
  expect(state()).toEqual([false, false, false, [true, false]]);
});

test.each([
  ['a refusal leaves it as it was', () => answers[0]!({ ok: false, message: '失败' }), false],
  ['an answer for who has signed out', () => (signedIn.forget(), answers[0]!(yes(true))), false],
])('%s', async (_, answer, isGood) => {
  const tapped = likes.tap(video);
  answer();
  await tapped;
  expect(state()).toEqual([isGood, isGood, false, [true]]);
});

test.each([true, false])('what another window had set already is set again: %s', async (isSet) => {
  const tapped = likes.tap(video);
  answers[0]!(yes(false));
  await vi.waitFor(() => expect(asked).toEqual([true, true]));
  expect(likes.isWaiting(video)).toBe(true);
  // If it refuses to be set, the backend knows better.
  answers[1]!(yes(isSet));
  await tapped;
  expect(state()).toEqual([isSet, isSet, false, [true, true]]);
});

test('only the two texts of the backend count', () => {
  expect([readToggled('1'), readToggled('-1')]).toEqual([true, false]);
  expect(() => readToggled(1)).toThrow();
});
