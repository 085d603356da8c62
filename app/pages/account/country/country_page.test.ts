// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { CustomRoute, pageStack } from '../../../routers/page_stack';
import { CountryPageState, groupOffsets } from './country_page';

test('every letter begins where the list shows it', () => {
  expect([...groupOffsets].slice(0, 4)).toEqual([
    ['☆', 0],
    ['A', 246],
    ['B', 1302],
    ['C', 2466],
  ]);
  expect([groupOffsets.get('Z'), groupOffsets.size]).toEqual([10890, 22]);
});

test('a search shows what matches, without the hot areas; the choice is handed on once', () => {
  const onChoose = vi.fn();
  const page = new CountryPageState(pageStack.push(CustomRoute(() => null, {})), onChoose);
  const shown = () => page.groups.map(({ letter, countries }) => [letter, countries.map(({ code }) => code)]);
  expect(shown()[0]).toEqual(['☆', ['86', '852', '886', '853']]);
  page.search('香港');
  expect(shown()).toEqual([['X', ['852']]]);
  page.search('  ');
  expect(shown()).toHaveLength(22);
  page.choose('852');
  page.choose('86');
  expect(onChoose.mock.calls).toEqual([['852']]);
});
