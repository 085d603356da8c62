// Browser tests of the built app.
import { availableParallelism } from 'node:os';
import { defineConfig } from 'vitest/config';

// Tests wait for what they expect, not for a time; how long that may take is said here alone, for slow machines.
export default defineConfig({
  test: {
    testTimeout: 240_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: 40_000, interval: 100 } },
    // Each file has its own servers, streams and browser, which want more than one core.
    maxWorkers: Math.min(3, availableParallelism()),
    // A phone that was starved of processor time gets a second try; what is broken fails twice.
    retry: 1,
    // A developer's own settings may lead to a real backend: here to none, so that a test that takes them fails.
    env: { TZ: 'Asia/Shanghai', API_URL: 'http://127.0.0.1:1/', LIBERTIES: '' },
    projects: [
      // Said here: a project adds its files to those that it would inherit.
      { extends: true, test: { name: 'app', include: ['e2e/**/*.test.ts'] } },
      {
        extends: true,
        test: {
          name: 'beside a backend that takes all liberties',
          include: ['e2e/{account,comments,home,live_room,private_chat,wallet}.test.ts'],
          // Of two windows with one user, only one hears what is said once: `asleep.test.ts` takes that liberty itself.
          env: { LIBERTIES: 'all,-delivery' },
        },
      },
    ],
  },
});
