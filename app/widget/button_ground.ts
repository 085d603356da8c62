// The ground of buttons that are drawn on a picture: its colour stands there until the picture has come.
import type { CSSProperties } from 'react';
import { gold, picture } from '../utils/gold';

const COLOURS: Readonly<Record<string, string>> = {
  'common/bigbutton_pressed': '#e2bc8f',
  'common/bigbutton2_forbid': '#c3c8cf',
  'common/button_selected': '#fff0de',
};

export function buttonGround(picture: string): CSSProperties {
  return {
    background: `${COLOURS[picture] ?? 'var(--color-gold)'} url(${gold(picture)}) center / 100% 100%`,
  };
}

/** A badge of the backend's, by its path. The colour stays inside its outline, which it would blur. */
export function badgeGround(path: string): CSSProperties {
  return {
    background: `url(${picture(path)}) center / 100% 100%, linear-gradient(#9aa5b4 0 0) content-box`,
  };
}
