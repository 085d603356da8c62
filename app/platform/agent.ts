// The agent through whose link somebody came. Only the first visit's address may name them: who signs up later does so
// from the home screen.
import { SpUtil } from './sp_util';

const KEY = 'agentId';

export const agent = {
  /** At the start. */
  keep(): void {
    const id = new URLSearchParams(location.search).get(KEY);
    if (id) SpUtil.putString(KEY, id);
  },

  /** Empty without one. */
  get id(): string {
    return SpUtil.getString(KEY);
  },
};
