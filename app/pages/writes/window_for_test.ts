// A page's window for tests that run a server too: its modules find their files only where tests run as in Node.
// To be imported first.
import { builtinEnvironments } from 'vitest/runtime';

await builtinEnvironments.jsdom.setup(globalThis, {});
