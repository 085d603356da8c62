// @vitest-environment jsdom
import { expect, test } from 'vitest';
import { preferences } from './preferences';

const stored = (key: string) => localStorage.getItem(`sp:${key}`);

test('in a full store, what can be fetched again makes room for who is signed in, and lasts this run', () => {
  preferences.set('lastRooms', 'r'.repeat(2000));
  preferences.set('roomType', 'types');
  let size = 4_000_000;
  for (let index = 0; size >= 1; index++) {
    try {
      localStorage.setItem(`other ${index}`, 'x'.repeat(size));
    } catch {
      size = Math.floor(size / 2);
    }
  }
  preferences.set('userinfo', 'u'.repeat(1000));
  preferences.set('searchHotKey', 'k'.repeat(2000));
  expect([stored('userinfo')?.length, stored('lastRooms'), stored('roomType')]).toEqual([
    1000,
    null,
    'types',
  ]);
  expect([preferences.get('lastRooms')?.length, preferences.get('searchHotKey')?.length]).toEqual([
    2000, 2000,
  ]);
});
