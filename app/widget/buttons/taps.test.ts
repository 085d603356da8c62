// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { keepSwitchesCalm, pressKeysOnce } from './taps';

test('a double tap changes a switch once, and presses other buttons twice', () => {
  keepSwitchesCalm();
  document.body.innerHTML = '<button aria-pressed="false"><i></i></button><button><i></i></button>';
  const taps = [...document.querySelectorAll('button')].map((button) => {
    const tapped = vi.fn();
    button.addEventListener('click', tapped);
    for (let tap = 0; tap < 2; tap++) {
      button.firstElementChild?.dispatchEvent(new MouseEvent('click', { bubbles: true }));
    }
    return tapped.mock.calls.length;
  });
  expect(taps).toEqual([1, 2]);
});

test('a key that is held on a button presses it once', () => {
  pressKeysOnce();
  const press = (repeat: boolean) =>
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', repeat, cancelable: true }));
  expect([press(false), press(true)]).toEqual([true, false]);
});
