import { expect, test } from 'vitest';
import { type NineGridType, nineGrid } from './nine_grid_layout';

const box = { width: 60, height: 60, space: 1 };
const round = (value: number) => Math.round(value * 100) / 100;

/** Each cell as "left top width height". */
const cells = (type: NineGridType, members: number) =>
  nineGrid(type, members, box).cells.map(({ left, top, width, height }) =>
    [left, top, width, height].map(round).join(' '),
  );

test.each<[NineGridType, number, string[]]>([
  ['weChatGp', 1, ['0 0 60 60']],
  ['weChatGp', 2, ['0 15.25 29.5 29.5', '30.5 15.25 29.5 29.5']],
  ['weChatGp', 3, ['15.25 0 29.5 29.5', '0 30.5 29.5 29.5', '30.5 30.5 29.5 29.5']],
  [
    'weChatGp',
    5,
    [
      '10.17 10.17 19.33 19.33',
      '30.5 10.17 19.33 19.33',
      '0 30.5 19.33 19.33',
      '20.33 30.5 19.33 19.33',
      '40.67 30.5 19.33 19.33',
    ],
  ],
  ['dingTalkGp', 1, ['0 0 60 60']],
  ['dingTalkGp', 2, ['0 0 29.5 60', '30.5 0 29.5 60']],
  ['dingTalkGp', 3, ['0 0 29.5 60', '30.5 0 29.5 29.5', '30.5 30.5 29.5 29.5']],
  ['dingTalkGp', 4, ['0 0 29.5 29.5', '30.5 0 29.5 29.5', '0 30.5 29.5 29.5', '30.5 30.5 29.5 29.5']],
  ['qqGp', 2, ['0 0 35.15 35.15', '24.85 24.85 35.15 35.15']],
  ['qqGp', 3, ['15 2.01 30 30', '30 27.99 30 30', '0 27.99 30 30']],
  ['qqGp', 4, ['0 0 30 30', '30 0 30 30', '30 30 30 30', '0 30 30 30']],
])('%s places %i members', (type, members, expected) => {
  expect(cells(type, members)).toEqual(expected);
});

test('seven tiles stand as one above two full rows; no more than nine are shown', () => {
  expect(cells('weChatGp', 7).map((cell) => cell.split(' ')[1])).toEqual([
    '0',
    '20.33',
    '20.33',
    '20.33',
    '40.67',
    '40.67',
    '40.67',
  ]);
  const shown = (type: NineGridType) => nineGrid(type, 12, box).cells.length;
  expect([shown('weChatGp'), shown('dingTalkGp'), shown('qqGp'), shown('normal')]).toEqual([9, 4, 5, 9]);
});

test('plain grids are as large as their cells', () => {
  const size = (type: NineGridType, members: number) => {
    const { width, height } = nineGrid(type, members, box);
    return [round(width), round(height)];
  };
  expect(size('normal', 0)).toEqual([0, 0]);
  expect(size('normal', 1)).toEqual([19.33, 19.33]);
  expect(size('weiBo', 1)).toEqual([29.5, 29.5]);
  expect(size('normal', 4)).toEqual([60, 39.67]);
  expect(size('weChat', 4)).toEqual([39.67, 39.67]);
  expect(size('weiBo', 4)).toEqual([60, 60]);
});
