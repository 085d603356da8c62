// @vitest-environment jsdom
import { act, useState } from 'react';
import { expect, test } from 'vitest';
import { renderForTest } from '../render_for_test';
import { NumberKeypad } from './number_keypad';

function Amount() {
  const [text, setText] = useState('88');
  return (
    <>
      <output>{text}</output>
      <NumberKeypad text={text} longest={5} onType={setText} onConfirm={() => {}} />
    </>
  );
}

test.each([
  [['5', '2', '0'], '520'],
  [['回退', '5'], '85'],
  [['确认'], '88'],
])('whoever opens the keypad at 88 and presses %j means %s', (keys, amount) => {
  const { find, place } = renderForTest(<Amount />);
  for (const label of keys) {
    const key = [...place.querySelectorAll('button')].find(({ textContent }) => textContent === label);
    act(() => key?.click());
  }
  expect(find('output').textContent).toBe(amount);
});
