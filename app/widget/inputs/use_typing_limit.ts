// So long may a text get by typing. What emoji or a link have taken past that stays, and can be corrected there.
import { useState } from 'react';

/** For the field that has the text. What an input method shows while one composes is no reason to take more. */
export function useTypingLimit(longest: number, text: string) {
  const [before, setBefore] = useState<number | null>(null);
  return {
    maxLength: Math.max(longest, before ?? text.length),
    onCompositionStart: () => setBefore(text.length),
    onCompositionEnd: () => setBefore(null),
  };
}
