import { expect, test, vi } from 'vitest';
import { record, int } from '../model/codec';
import { ask, rowsOf } from './ask';
import { backendAnswers } from './backend_for_test';

vi.mock('../platform/transport');
vi.mock('../platform/debug_log');

const Row = record('Row', { id: int });

test.each<[string, unknown, object]>([
  [
    'with an odd row',
    [{ id: 1 }, null, { id: '2' }, { id: 3 }],
    { value: [{ id: 1 }, { id: 3 }], rowsSent: 4 },
  ],
  ['that is null', null, { value: [] }],
  ['that is nothing at all', '', { value: [] }],
])('a list %s', async (_, answer, expected) => {
  vi.spyOn(console, 'warn').mockReturnValue();
  backendAnswers({ 'GET rows': [200, answer] });
  expect(await ask.get('/api/rows', {}, rowsOf(Row))).toEqual({ ok: true, ...expected });
});
