/**
 * How long (ms) to wait before another try: longer each time, and by chance, so that many phones that lose something at
 * the same moment don't all come back at the same moment.
 */
export function growingPause(failures: number, first: number, longest: number): number {
  return Math.min(first * 2 ** failures, longest) * (0.5 + Math.random());
}
