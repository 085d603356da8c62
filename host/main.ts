// Starts the host with the built app.
import { resolve } from 'node:path';
import { run } from './run';
import { createHost } from './server';
import { readSettings } from './settings';
import { builtSite } from './site';

const settings = readSettings();
await run(settings, async () => {
  if (!settings.videoSignKey) throw new Error('VIDEO_SIGN_KEY is missing. The video host knows it.');
  return createHost(settings, builtSite(resolve('dist/app'), settings.shown));
});
