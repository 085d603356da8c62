// Addresses of short videos.
import { send } from '../platform/transport';
import { picture } from './gold';

export const CommonUtils = {
  /**
   * Where a short video plays. The host signs the address, which holds for a while only: ask anew for every
   * showing. Unsigned, when the host can't be reached, it fails in the player like any lost connection.
   */
  async getMP4Str(path: string): Promise<string> {
    const url = `/sign/video?${new URLSearchParams({ path })}`;
    const reply = await send({ method: 'GET', url, headers: {} });
    if (reply?.status !== 200) return picture(path);
    const signed: { path: string } = JSON.parse(await reply.body.text());
    return picture(signed.path);
  },
};
