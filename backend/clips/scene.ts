// What a clip is to whoever encodes it: a size, and frames that end where they began.
import type { Canvas } from './canvas';

export const FRAMES_PER_SECOND = 25;
/** A multiple of 0.32 s: whole frames of pictures and of sound, so that the loop has no seam. */
export const SECONDS = 16;

export interface Scene {
  width: number;
  height: number;
  /** `turn` runs from 0 to 1 in the course of the clip. */
  draw: (canvas: Canvas, turn: number) => void;
}

/** Swings between -1 and 1, a whole number of times a clip. */
export const swing = (turn: number, times: number, offset = 0) =>
  Math.sin((turn * times + offset) * 2 * Math.PI);
