// The address from which a room's stream is played.
import type { AnchorEntity } from '../../model/anchor_entity';

/** "高清": as published. */
export const HIGH_DEFINITION = 0;
/** "标清": the `_sd` stream. */
export const STANDARD_DEFINITION = 1;

interface StreamViewer {
  deviceId: string;
  /** Empty when nobody is signed in. */
  userId: string;
}

/** Empty when the room has no stream of that kind. */
export function streamAddress(
  room: Pick<AnchorEntity, 'rtmp' | 'flv'>,
  kind: 'rtmp' | 'flv',
  definition: number,
  viewer: StreamViewer,
): string {
  const address = room[kind];
  if (!address) return '';
  // Some servers sign their addresses in a query.
  const [path, own] = address.split(/\?(.*)/s);
  const query = `?${own ? `${own}&` : ''}token=${viewer.deviceId}&id=${viewer.userId}`;
  if (definition === HIGH_DEFINITION) return path + query;
  if (definition !== STANDARD_DEFINITION) return address;
  return kind === 'rtmp' ? `${path}_sd${query}` : (path + query).replaceAll('.flv', '_sd.flv');
}
