// Pictures that must stay out of the browser's cache.
import { reachForReading } from './relay';

/** Null when it can't be had. */
export async function fetchPicture(address: string): Promise<Blob | null> {
  try {
    const answer = await fetch(reachForReading(address), { cache: 'no-store', credentials: 'omit' });
    return answer.ok ? await answer.blob() : null;
  } catch {
    return null;
  }
}
