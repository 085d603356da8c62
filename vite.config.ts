// Builds the app, serves it while one develops, and runs the unit tests.
/// <reference types="vitest/config" />
import tailwindcss from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import project from './package.json' with { type: 'json' };
import { appBuild } from './scripts/vite_app.ts';
import { smallPictures } from './scripts/vite_pictures.ts';
import { takePlace } from './scripts/vite_release.ts';

export default defineConfig({
  root: 'app',
  plugins: [react(), tailwindcss(), appBuild(), smallPictures(), takePlace('app')],
  define: {
    __VERSION_NAME__: JSON.stringify(project.version),
    __FIRST_PICTURES__: '{}',
  },
  build: {
    outDir: '../dist/next',
    emptyOutDir: true,
    manifest: true,
    // Scripts name each other as the page's import map does. So a change renames the file where it was made, and no other.
    chunkImportMap: true,
    target: 'es2022',
    rolldownOptions: {
      checks: { bundlerTimings: false },
      output: {
        codeSplitting: {
          groups: [
            // Everything up to the home tab in one file: on a phone's network each further one costs a way there and back.
            {
              name: 'start',
              test: /app\/(main|pages\/index_page|pages\/home\/home_page)\.tsx$/,
              priority: 3,
            },
            // The other tabs are built together, soon after.
            {
              name: 'tabs',
              test: /app\/pages\/(home\/living_room_list_page|game\/game_page_new|video\/good_looking_page|message\/lists\/message_page|mine\/mine_page)\.tsx$/,
              priority: 2,
            },
            // Parts that several later pages share.
            { name: 'shared', test: /app\//, minShareCount: 3, priority: 1 },
          ],
        },
      },
    },
  },
  test: {
    root: '.',
    include: ['{app,host,backend,art,scripts}/**/*.test.{ts,tsx}'],
    // Tests of the simulated backend say themselves which liberties it takes.
    env: { TZ: 'Asia/Shanghai', LIBERTIES: '' },
    // Since version 25, Node.js has a storage of its own, which would hide that of a test's page.
    execArgv: process.allowedNodeEnvironmentFlags.has('--no-experimental-webstorage')
      ? ['--no-experimental-webstorage']
      : [],
    // For busy machines: servers and ffmpeg take longer there.
    testTimeout: 20_000,
    hookTimeout: 20_000,
    // A line that a page logs as its test file ends would fail the run.
    disableConsoleIntercept: true,
  },
});
