// @vitest-environment jsdom
import { expect, test } from 'vitest';
import { Search } from './searched_list';

test('finds a part of a name, whatever its case and the blanks around it', () => {
  const search = new Search<string>({ rows: () => ['Ann', 'DANNY', '安安'], nameOf: (name) => name });
  const found = (text: string) => {
    search.type(text);
    return search.found;
  };
  expect([found(' ann '), found('dan'), found('安'), found('  ')]).toEqual([
    ['Ann', 'DANNY'],
    ['DANNY'],
    ['安安'],
    ['Ann', 'DANNY', '安安'],
  ]);
});
