import { expect, test } from 'vitest';
import { signVideoPath } from './video_address';

// Digests made with md5sum.
test.each([
  ['/v/5/12/w_1.mp4', '5e726db38a7d9e284fdc3392df282b8f'],
  ['v/12/5/w_1.mp4', '6d85c6b89eb425b78fcf35272198c99e'],
])('%s is signed with the difference of its numbers', (path, digest) => {
  const signed = signVideoPath(path, 'demo', 1_790_000_000_123);
  expect(signed).toMatch(new RegExp(`^${path}\\?auth_key=1790000000-[1-9]-${digest}&rnd=[1-9]\\d{5}$`));
});

test('a path without numbers stays as it is', () => {
  expect(signVideoPath('/v/a.mp4', 'demo')).toBe('/v/a.mp4');
});
