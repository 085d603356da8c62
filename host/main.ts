// Starts the host with the built app.
import { resolve } from 'node:path';
import { run } from './run';
import { createHost } from './server';
import { builtSite } from './site';

await run(async (settings) => {
  if (!settings.videoSignKey) throw new Error('VIDEO_SIGN_KEY is missing. The video host knows it.');
  return createHost(settings, builtSite(resolve('dist/app'), settings.shown));
});
