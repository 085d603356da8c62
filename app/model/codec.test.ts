import { observable } from 'mobx';
import { expect, test, vi } from 'vitest';
import {
  always,
  any_,
  int,
  leftOut,
  listOf,
  pageState,
  readDict,
  real,
  record,
  RecordError,
  rows,
  startsAs,
  text,
  truth,
  type RecordOf,
} from './codec';

const Folder = record('Folder', {
  name: text,
  size: int,
  share: real,
  open: truth,
  extra: any_,
  folders: listOf(() => Folder),
  hovered: pageState(truth),
  chosen: startsAs(truth, false),
});
type Folder = RecordOf<typeof Folder>;

test('reads a record that holds itself, and leaves the rest null', () => {
  const folder: Folder = Folder.fromText(
    '{"name":"a","share":1,"folders":[{"size":2.0,"folders":[]}],"other":1}',
  );
  expect(folder).toMatchObject({ name: 'a', size: null, share: 1, folders: [{ size: 2, folders: [] }] });
});

test('writes all keys in order, without the lists that are null', () => {
  const folder = Folder.create({ folders: [Folder.create({ size: 3 })], hovered: true });
  const inner = '{"name":null,"size":3,"share":null,"open":null,"extra":null,"chosen":false}';
  expect(JSON.stringify(Folder.toJson(folder))).toBe(
    `{"name":null,"size":null,"share":null,"open":null,"extra":null,"folders":[${inner}],"chosen":false}`,
  );
});

test('never reads what belongs to the screens', () => {
  expect(Folder.fromJson({ hovered: 'x', chosen: true })).toMatchObject({ hovered: null, chosen: false });
});

test.each([
  [{ name: 3 }, 'Folder.name'],
  [{ size: 1.5 }, 'Folder.size'],
  [{ size: '1' }, 'Folder.size'],
  [{ share: '0.5' }, 'Folder.share'],
  [{ open: 'true' }, 'Folder.open'],
  [{ folders: {} }, 'Folder.folders'],
  [[], 'Folder'],
  [null, 'Folder'],
])('refuses %j', (json, place) => {
  expect(() => Folder.fromJson(json)).toThrow(RecordError);
  expect(() => Folder.fromJson(json)).toThrow(`${place}: `);
});

test('an odd entry takes no other with it, and an empty list may be null', () => {
  const log = vi.spyOn(console, 'warn').mockReturnValue();
  const folders = [{ open: 1 }, { name: 'a' }, null];
  expect(Folder.fromJson({ name: 'b', folders })).toMatchObject({ name: 'b', folders: [{ name: 'a' }] });
  expect(Folder.listFromJson(folders)).toMatchObject([{ name: 'a' }]);
  expect(log).toHaveBeenCalledTimes(4);
  const Shelf = record('Shelf', { folders: always(listOf(() => Folder)), table: always(rows) });
  const shelf = Shelf.fromJson({ folders: null, table: [['a', 1], 'b'] });
  expect([shelf, ...leftOut(shelf)]).toEqual([{ folders: [], table: [['a', 1]] }]);
  expect([...leftOut(Shelf.fromJson({}))]).toEqual(['folders', 'table']);
});

test('refuses texts that are no list', () => {
  expect(() => Folder.listFromText('{}')).toThrow(RecordError);
  expect(() => Folder.listFromText('<html>')).toThrow(RecordError);
});

test('writes observable records as plain values that a worker accepts', () => {
  const folder = observable(Folder.create({ extra: { tags: ['a'] } }));
  expect(structuredClone(Folder.toJson(folder)).extra).toEqual({ tags: ['a'] });
});

test.each([
  ['"{\\"check\\":1}"', { check: 1 }],
  ['[{"id":1}]', [{ id: 1 }]],
  ['"12"', 12],
  ['"<p>约定</p>"', '<p>约定</p>'],
])('readDict reads %s', (answer, value) => {
  expect(readDict(answer)).toEqual(value);
});
