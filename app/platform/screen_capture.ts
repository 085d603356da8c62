// Whether somebody records or mirrors the screen. Browsers don't tell, and can't prevent it.

export interface ScreenCapture {
  /** Tells the present state, then every change. Returns what ends that. */
  watch(handler: (isCaptured: boolean) => void): () => void;
}

export const screenCapture: ScreenCapture = {
  watch: () => () => {},
};
