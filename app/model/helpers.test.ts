// The small operations that stand beside the records.
import { expect, test } from 'vitest';
import { hasExtension, isNewerRelease, VerisonInfo } from './config';
import { isGroupFlagOn } from './group';
import { News } from './news';
import { showsTimeAfter } from './private_message';
import { ProphesyData, prophesyResult } from './prophesy';
import { toStoredUser, UserInfo } from './user_info';

test('the stored user tells whether a password is set, never which', () => {
  const stored = (password: string | null) => toStoredUser(UserInfo.create({ password })).password;
  expect([stored('geheim'), stored(''), stored(null)]).toEqual(['********', null, null]);
});

test('news check the key "from" without keeping it', () => {
  expect(News.fromJson({ id: '1', from: '新华' })).toEqual(News.create({ id: '1' }));
  expect(() => News.fromJson({ id: '1', from: 3 })).toThrow('News.from');
});

test('group flags come as truth values or as texts', () => {
  expect([true, 'true', false, 'false', null].map(isGroupFlagOn)).toEqual([true, true, false, false, false]);
});

test('a message shows its time after a pause of more than five whole minutes', () => {
  expect([showsTimeAfter(null, 0), showsTimeAfter(0, 359), showsTimeAfter(0, 360)]).toEqual([
    true,
    false,
    true,
  ]);
});

test('a prediction has no result before its answer time', () => {
  expect(prophesyResult(ProphesyData.create({ answer: 1, answerTime: 0 }))).toBeNull();
  expect(prophesyResult(ProphesyData.create({ answer: 2, answerTime: 9 }))).toBe(2);
});

test('only a known, higher build is a newer release', () => {
  const newer = (version: number | null) => isNewerRelease(VerisonInfo.create({ version }), 5);
  expect([newer(null), newer(5), newer(6)]).toEqual([false, false, true]);
});

test('extensions match whole and with their case', () => {
  const accepted = ['/v/a.mp4', '/v/a.MP4', '/v/a.mp4.tmp', '/v/mp4'].filter((path) =>
    hasExtension(path, 'mp4|mov'),
  );
  expect(accepted).toEqual(['/v/a.mp4']);
});
