// The clips that streams and short videos show.
import { fileURLToPath } from 'node:url';

/** Outside of what is kept under version control; made again when missing. */
export const clipFolder = fileURLToPath(new URL('../node_modules/.cache/clips', import.meta.url));
