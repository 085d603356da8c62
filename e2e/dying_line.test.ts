// An anchor's connections die without a word, as when a router forgets them or a host loses its power: the broadcast
// goes on over new ones, and viewers read of no end before the anchor wants it.
import { setTimeout as wait } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { clockOn, openBrowserWithClock, secondsBehind } from './camera';
import { test } from './on_air';

const UPLOAD = 'GET /publish';

// Milliseconds, from when a new connection would work.
const BACK_WITHIN = 25_000;
const END_TOLD_WITHIN = 5_000;
/** Milliseconds for which the anchor may still read that all is well while nothing gets through. */
const NOTICED_WITHIN = 10_000;

test('a broadcast outlives every connection that dies in silence, and ends once its anchor says so', async ({
  goOnAir,
}) => {
  const { line, anchor, viewer, roomId } = await goOnAir(openBrowserWithClock);
  const isBehind = async () => secondsBehind(viewer, await clockOn(anchor));
  await expect.poll(isBehind).toBeLessThan(10);

  const streams = new Set<string>();
  viewer.on('request', (request) => {
    // Players on a weak network take the same room's smaller picture.
    const [, stream] = /(\w+?)(?:_sd)?\.flv/.exec(request.url()) ?? [];
    if (stream) streams.add(stream);
  });
  let endReadAt = 0;
  const end = viewer.getByText('直播已结束').waitFor({ timeout: 0 });
  void end.then(
    () => (endReadAt = Date.now()),
    () => {},
  );
  const allIsWell = anchor.getByText('网络良好');
  /** Viewers see what the camera sees from now on. */
  const goesOn = async (what: string) => {
    const now = await clockOn(anchor);
    const options = { timeout: BACK_WITHIN, message: `after ${what}: seconds behind` };
    await expect.poll(() => secondsBehind(viewer, now), options).toBeLessThan(0);
    expect(endReadAt, `after ${what}: an end was read of`).toBe(0);
    await allIsWell.waitFor();
  };

  line.die(UPLOAD);
  await goesOn('the death of the upload');

  line.die(UPLOAD);
  await line.loseAnswer(UPLOAD);
  await goesOn('the death of two uploads, one after the other');

  line.die();
  await goesOn('the death of all connections');

  line.isDeadSpot = true;
  line.die();
  await allIsWell.waitFor({ state: 'hidden', timeout: NOTICED_WITHIN });
  await anchor.getByLabel('关闭直播').tap();
  expect(endReadAt).toBe(0);
  await anchor.getByRole('button', { name: '确认' }).tap();
  await wait(5000);
  line.isDeadSpot = false;
  await expect.poll(() => endReadAt, { timeout: END_TOLD_WITHIN }).toBeGreaterThan(0);
  expect([...streams]).toEqual([roomId]);
});

/** From now on the viewer sees what the camera does. */
async function seesTheCamera(viewer: Page, anchor: Page) {
  const now = await clockOn(anchor);
  await expect.poll(() => secondsBehind(viewer, now), { timeout: BACK_WITHIN }).toBeLessThan(0);
}

test('on a long line, a broadcast goes on by itself after some seconds in which nothing gets through', async ({
  goOnAir,
}) => {
  const { line, anchor, viewer } = await goOnAir(openBrowserWithClock);
  line.delay = 600;
  await seesTheCamera(viewer, anchor);
  line.stall(5500);
  await wait(5500);
  await seesTheCamera(viewer, anchor);
  await anchor.getByText('网络良好').waitFor();
  expect(line.requests.filter((request) => request === UPLOAD)).toHaveLength(1);
});

test('viewers of an anchor whose camera another app has taken read of a pause, and see the anchor again afterwards', async ({
  goOnAir,
}) => {
  const { anchor, viewer } = await goOnAir(openBrowserWithClock);
  await seesTheCamera(viewer, anchor);
  await anchor.evaluate(() => {
    navigator.mediaDevices.getUserMedia = () => Promise.reject(new DOMException('', 'NotReadableError'));
    const { srcObject } = document.querySelector('video')!;
    for (const track of (srcObject as MediaStream).getTracks()) {
      track.stop();
      track.dispatchEvent(new Event('ended'));
    }
  });
  await viewer.getByText('主播正在赶来的路上').waitFor({ timeout: NOTICED_WITHIN });
  await anchor.evaluate(() => Reflect.deleteProperty(navigator.mediaDevices, 'getUserMedia'));
  await anchor.getByText('打开摄像头').tap();
  await expect.poll(() => clockOn(anchor)).not.toBeNaN();
  await seesTheCamera(viewer, anchor);
});
