import { expect, test } from 'vitest';
import { EmojiUtil } from './emoji_util';

/** Emoji as their row's number, texts as they are. */
function show(content: string) {
  return EmojiUtil.getEmojiTextList(content).map((piece) =>
    typeof piece === 'string' ? piece : Number(piece.url?.slice(-6, -4)),
  );
}

test('the table and its pages', () => {
  const list = EmojiUtil.getList();
  expect(list).toHaveLength(81);
  expect(new Set(list.map(({ phrase }) => phrase)).size).toBe(81);
  expect([1, 2, 34, 35, 44, 45, 81].map((row) => list[row - 1]?.id)).toEqual([
    1001, 1003, 1035, 2001, 2010, 1001, 1001,
  ]);
  expect(list[38]).toEqual({ id: 2005, phrase: '[OK]', url: 'assets/images/emoji/39.png' });
  const pages = EmojiUtil.getEmoji();
  expect(pages.map(({ length }) => length)).toEqual([18, 18, 18, 18, 9]);
  expect(pages.map(([first]) => first?.phrase)).toEqual(['[笑]', '[惊吓]', '[差评]', '[乒乓球]', '[金币]']);
  expect(pages[4]?.at(-1)?.phrase).toBe('[cool]');
});

test.each([
  ['', []],
  ['比分 2 1\n\n[笑] 电话 138 0000 ', ['比分 2 1\n\n', 1, ' 电话 138 0000 ']],
  ['a[b', ['a[b']],
  ['[没有]', ['[没有]']],
  ['a]b[笑]', ['a]b', 1]],
  ['[笑][笑]', [1, 1]],
  ['[OK][ok]', [39, '[ok]']],
  ['[[笑]]', ['[[笑]]']],
])('%j', (content, pieces) => expect(show(content)).toEqual(pieces));

test('only the first 50 codes are read, and nothing of the text is lost', () => {
  expect(show('[笑]'.repeat(50) + '完')).toEqual([...Array(50).fill(1), '完']);
  expect(show('[笑]'.repeat(51) + '完')).toEqual([...Array(50).fill(1), '[笑]完']);
  expect(show('[没有]'.repeat(50) + '[笑]')).toEqual(['[没有]'.repeat(50) + '[笑]']);
});
