// Where a stream is published. The address holds a key of its own, and only the room's anchor is told it.
import { createHmac } from 'node:crypto';
import { settings } from './settings';

/** Stands in the address in place of the folder from which everybody plays. */
export function publishFolder(stream: string): string {
  return `live-${createHmac('sha256', settings.publishSecret).update(stream).digest('hex').slice(0, 32)}`;
}

/** Without the stream's own name. */
export function publishUrl(stream: string): string {
  return settings.rtmpUrl.replace(/live\/$/, publishFolder(stream));
}
