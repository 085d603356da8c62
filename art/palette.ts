// The looks that every drawing shares: colours, line and corner.

export const colour = {
  gold: '#EFB36E',
  goldLight: '#FFE2B8',
  goldDeep: '#D08F45',
  bronze: '#765B30',
  ink: '#23272D',
  dark: '#3F454B',
  grey: '#8A9098',
  greyLight: '#C6CAD0',
  mist: '#F2F3F6',
  white: '#FFFFFF',
  red: '#FF3F51',
  like: '#FF4D6A',
  orange: '#FF8A3D',
  blue: '#2B75FF',
  green: '#35B77C',
} as const;

/** Line width of a glyph on its 24-unit grid. */
export const stroke = 1.5;
/** Corner radius of a card or tile, in the app's logical pixels. */
export const radius = 8;
/** Every picture is drawn this many times larger than it is shown. */
export const pixelsPerUnit = 3;
