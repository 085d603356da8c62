// Looks that the match centre's pages share, as class names.
export const ThemeStyles = {
  ts_24_606972: 'text-[0.24rem] text-slate',
  ts_20_606972: 'text-[0.2rem] text-slate',
  /** Date pickers. */
  theme_date: 'bg-white text-black accent-gold',
};
