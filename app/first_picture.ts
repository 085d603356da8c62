// The first of the app's scripts to run: from here on the line is free for the banner. See `first_visit.ts`.
globalThis.fetchFirstPicture?.();
