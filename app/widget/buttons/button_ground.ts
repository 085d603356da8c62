// The ground of buttons that are drawn on a picture: its colour stands there until the picture has come.
import type { CSSProperties } from 'react';
import { ownPicture } from '../../utils/pictures';

const COLOURS: Readonly<Record<string, string>> = {
  'common/bigbutton_pressed': '#e2bc8f',
  'common/bigbutton2_forbid': '#c3c8cf',
  'common/button_selected': '#fff0de',
  'live_Horizontal/prediction_orange': '#ff8a45',
  'live_Horizontal/prediction_blue': '#4a8ffb',
  'live_Horizontal/prediction_grey': '#999fa8',
  'live_Horizontal/progressbar_orange_max': '#ff8a45',
  'live_Horizontal/progressbar_blue_max': '#4a8ffb',
  'live_Horizontal/progressbar_grey_max2': '#b9bfc7',
};

export function buttonGround(picture: string): CSSProperties {
  return {
    background: `${COLOURS[picture] ?? 'var(--color-gold)'} url(${ownPicture(picture)}) center / 100% 100%`,
  };
}
