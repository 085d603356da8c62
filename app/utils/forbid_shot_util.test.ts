// @vitest-environment jsdom
import { expect, test } from 'vitest';
import { CustomRoute, PageStack } from '../routers/page_stack';
import { ForbidShotUtil } from './forbid_shot_util';

test('a page closes when a recording starts, until its guard ends; other pages keep theirs', () => {
  const watchers = new Set<(isCaptured: boolean) => void>();
  const capture = {
    watch(handler: (isCaptured: boolean) => void) {
      watchers.add(handler);
      return () => void watchers.delete(handler);
    },
  };
  const tell = (isCaptured: boolean) => watchers.forEach((watcher) => watcher(isCaptured));
  const stack = new PageStack();
  const [first, second] = [1, 2].map(() => stack.push(CustomRoute(() => null, {})));
  if (!first || !second) throw new Error('no pages');

  ForbidShotUtil.initForbid(first, capture);
  ForbidShotUtil.initForbid(second, capture);
  tell(false);
  expect(second.isClosing).toBe(false);
  ForbidShotUtil.disposeForbid(first);
  tell(true);
  expect([stack.entries.includes(first), second.isClosing]).toEqual([true, true]);
  ForbidShotUtil.disposeForbid(second);
  expect(watchers.size).toBe(0);
});
