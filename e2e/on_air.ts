// An anchor's phone on the air over a line that the test can spoil, and somebody who watches.
import type { Browser } from 'playwright-core';
import { expect } from 'vitest';
import { test as base } from './app';
import { setUpBroadcast, signIn } from './people';
import { openLine } from './phone_line';

export const test = base.extend(
  'goOnAir',
  ({ takePhone, servers, complaints }, { onCleanup }) =>
    async (openCamera: () => Promise<Browser>) => {
      complaints.areExpected = true;
      await servers.turn('crowd?talks=false');
      const [line, camera] = await Promise.all([openLine(servers.address), openCamera()]);
      onCleanup(async () => {
        line.close();
        await camera.close();
      });
      const options = { baseURL: line.address, permissions: ['camera', 'microphone'] };
      const anchor = await takePhone(options, camera);
      await anchor.goto('/');
      const roomId = await signIn(anchor, line.address, '13800000004');
      await setUpBroadcast(anchor);
      await anchor.getByText('立即开播').tap();
      /** The backend, about the room. */
      const ask = async (path: string) =>
        (await fetch(`${servers.backendAddress}/${path}?roomId=${roomId}`)).json();
      await expect.poll(async () => (await ask('live')).playState).toBe(true);

      const viewer = await takePhone();
      await viewer.goto('/');
      await viewer.getByText((await ask('live')).name).tap();
      return { line, anchor, viewer, roomId, ask };
    },
);
