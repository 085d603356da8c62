import { expect, test } from 'vitest';
import type { Answer } from '../http/ask';
import { SharedRecords } from './shared_records';

interface Match {
  id: string;
  score: string | null;
  venue: string | null;
}

function later<T>() {
  let give: (value: T) => void = () => {};
  const request = new Promise<Answer<T>>((resolve) => (give = (value) => resolve({ ok: true, value })));
  return { request, give: (value: T) => give(value) };
}

test('a list and a page hold one record, and no older answer takes its news back', async () => {
  const matches = new SharedRecords<Match>(({ id }) => id);
  const [older, newer] = [later<Match[]>(), later<Match>()];
  const list = matches.list(older.request);
  const page = matches.one(newer.request);
  newer.give({ id: 'm', score: '2:1', venue: null });
  const shown = await page;
  older.give([
    { id: 'm', score: '1:1', venue: '工人体育场' },
    { id: 'n', score: '0:0', venue: null },
  ]);
  const rows = await list;
  if (!shown.ok || !rows.ok) throw new Error('no answer');
  expect(rows.value[0]).toBe(shown.value);
  expect({ ...shown.value }).toEqual({ id: 'm', score: '2:1', venue: '工人体育场' });
});

test('what the user changes outlasts the answers that were on their way', async () => {
  const matches = new SharedRecords<Match>(({ id }) => id);
  const match = matches.take({ id: 'm', score: '1:1', venue: null });
  const { request, give } = later<Match>();
  const asked = matches.one(request);
  matches.change(match, { score: '3:1' });
  give({ id: 'm', score: '1:1', venue: null });
  await asked;
  expect(match.score).toBe('3:1');
  matches.take({ id: 'm', score: '4:1', venue: null });
  expect(match.score).toBe('4:1');
});
