import { expect, test } from 'vitest';
import type { Answer } from '../http/ask';
import { type RecordOf, always, record, text } from '../model/codec';
import { SharedRecords } from './shared_records';

const Match = record('Match', { id: text, score: always(text), venue: always(text) });
type Match = RecordOf<typeof Match>;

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
  newer.give(Match.create({ id: 'm', score: '2:1' }));
  const shown = await page;
  older.give([
    Match.create({ id: 'm', score: '1:1', venue: '工人体育场' }),
    Match.create({ id: 'n', score: '0:0' }),
  ]);
  const rows = await list;
  if (!shown.ok || !rows.ok) throw new Error('no answer');
  expect(rows.value[0]).toBe(shown.value);
  expect({ ...shown.value }).toEqual({ id: 'm', score: '2:1', venue: '工人体育场' });
});

test('news of one field leaves the others to an older answer', async () => {
  const matches = new SharedRecords<Match>(({ id }) => id);
  const match = matches.take(Match.create({ id: 'm', score: '0:0', venue: '训练场' }));
  const { request, give } = later<Match>();
  const asked = matches.one(request);
  matches.take(Match.create({ id: 'm', score: '1:0' }));
  give(Match.create({ id: 'm', score: '0:0', venue: '工人体育场' }));
  await asked;
  expect({ ...match }).toEqual({ id: 'm', score: '1:0', venue: '工人体育场' });
});

test('what the user changes outlasts the answers that were on their way', async () => {
  const matches = new SharedRecords<Match>(({ id }) => id);
  const match = matches.take(Match.create({ id: 'm', score: '1:1' }));
  const { request, give } = later<Match>();
  const asked = matches.one(request);
  matches.change(match, { score: '3:1' });
  give(Match.create({ id: 'm', score: '1:1' }));
  await asked;
  expect(match.score).toBe('3:1');
  matches.take(Match.create({ id: 'm', score: '4:1' }));
  expect(match.score).toBe('4:1');
});
