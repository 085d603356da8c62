// @vitest-environment jsdom
import { act } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { renderForTest } from '../render_for_test';
import { Switcher } from './switcher';

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(HTMLElement.prototype, 'clientHeight', 'get').mockReturnValue(40);
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

test('lines that arrive later slide as well, one after the other and round again', async () => {
  const { draw, place } = renderForTest(<Switcher pause={3000}>{[]}</Switcher>);
  draw(
    <Switcher pause={3000}>
      {['一', '二'].map((line) => (
        <p key={line}>{line}</p>
      ))}
    </Switcher>,
  );
  const shown = () => place.querySelector('div:not([inert]) > p')?.textContent;
  const wait = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));
  expect(shown()).toBe('一');
  await wait(3000);
  expect(shown()).toBe('二');
  // 40 pixels take 1.3 s, and then the line rests.
  await wait(4300);
  expect(shown()).toBe('二');
  await wait(40);
  expect(shown()).toBe('一');
});
