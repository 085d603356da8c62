// Draws the clips that aren't there yet.
import { makeClips } from './clips';
import { filmShots } from './reels';

await Promise.all([makeClips(), filmShots()]);
