import { expect, test } from 'vitest';
import { Turns } from './places';

test('turns go round among the users', async () => {
  const turns = new Turns(1);
  const order: string[] = [];
  const take = (user: string) => turns.take(user, async () => void order.push(user));
  await Promise.all(['a', 'a', 'a', 'b', 'b', 'c'].map(take));
  expect(order.join('')).toBe('abcaba');
});
