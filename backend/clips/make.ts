// Draws the clips that aren't there yet.
import { makeClips } from './clips';

await makeClips();
