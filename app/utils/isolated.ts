// Keeps lines readable that quote a name, which may be written from right to left or turn what follows it.

/** Letters that are written from right to left, and marks that turn what follows. */
const TURNING =
  /[\u0590-\u08ff\u200f\u202a-\u202e\u2066-\u2069\ufb1d-\ufdff\ufe70-\ufefc\u{10800}-\u{10fff}\u{1e800}-\u{1efff}]/u;
const ISOLATING = /[\u2066-\u2069]/g;

/** A name within a line, whose other words stay in their order, whatever it is made of. Others are left as they are. */
export function isolated(name: string | null): string {
  if (!name || !TURNING.test(name)) return name ?? '';
  // One of its own would end the isolation before the name does, also that of `<bdi>`.
  return `\u2068${name.replace(ISOLATING, '')}\u2069`;
}
