// Addresses of short videos.
import { record, text } from '../model/codec';
import { askHost } from '../platform/host';
import { picture } from './pictures';

const SignedVideo = record('SignedVideo', { path: text });

/**
 * Where a short video plays. The host signs the address, which holds for a while only: ask anew for every
 * showing. Unsigned, when the host can't be reached, it fails in the player like any lost connection.
 */
export async function getMP4Str(path: string): Promise<string> {
  const signed = await askHost(`/sign/video?${new URLSearchParams({ path })}`, SignedVideo);
  return picture((signed.ok && signed.value.path) || path);
}
