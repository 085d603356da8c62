// So long may a text get by typing. What emoji or a link have taken past that stays, and can be corrected there.
import { useState } from 'react';

/**
 * For the field that has the text. Who takes a word out may write another in its place, until the text is emptied.
 * What an input method shows while one composes is no reason to take more.
 */
export function useTypingLimit(longest: number, text: string) {
  const [isComposing, setComposing] = useState(false);
  const [most, setMost] = useState(longest);
  // A selection that a composed word replaces goes before WebKit tells that one composes.
  const reached = text === '' ? longest : Math.max(most, text.length);
  if (!isComposing && reached !== most) setMost(reached);
  return {
    maxLength: isComposing ? most : reached,
    onCompositionStart: () => setComposing(true),
    onCompositionEnd: () => setComposing(false),
  };
}
