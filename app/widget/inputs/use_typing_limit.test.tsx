// @vitest-environment jsdom
import { expect, test } from 'vitest';
import { renderForTest } from '../render_for_test';
import { useTypingLimit } from './use_typing_limit';

const Field = ({ text }: { text: string }) => <textarea {...useTypingLimit(5, text)} value={text} readOnly />;

test('a word taken out of a text past its limit leaves room for another, until the text is emptied', () => {
  const { draw, find } = renderForTest(<Field text="12" />);
  const limitOf = (text: string) => {
    draw(<Field text={text} />);
    return find('textarea').getAttribute('maxlength');
  };
  expect(['1234567', '1237', '', '1'].map(limitOf)).toEqual(['7', '7', '5', '5']);
});
