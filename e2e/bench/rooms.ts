// What is left after many rooms have been opened and left.
import type { CDPSession, Page } from 'playwright-core';
import { goOnAir } from '../anchor';
import { countStreams } from '../phone';
import { type RunningApp, waitForPicture, withApp } from '../with_app';

export const name = '50 rooms opened and left';

const ROOMS = 50;
/** The first rooms fetch code and fill caches. */
const WARM = 5;
/** Every tenth is watched to its end. */
const ENDS_EVERY = 10;
const GROWTH = 1.1;
const TITLE = '今晚看球';

export async function run(): Promise<{ isGood: boolean; text: string }> {
  return withApp(async (app) => {
    const { page, turn, liveRooms, backendPort } = app;
    const streams = countStreams(page);
    await page.addInitScript(watchTimers);
    let anchor = await goOnAir(backendPort, TITLE);
    while (!(await liveRooms()).some(({ name }) => name === TITLE)) await page.waitForTimeout(50);
    await page.goto('/');
    const rooms = (await liveRooms()).filter(({ name }) => name !== TITLE).slice(0, 4);
    let early = await count(app);
    for (let visit = 1; visit <= ROOMS; visit++) {
      const ends = visit % ENDS_EVERY === 0;
      const room = ends ? TITLE : rooms[visit % rooms.length].name;
      await page.getByText(room).first().tap();
      await waitForPicture(page);
      if (ends) {
        anchor.end();
        await page.getByText('直播已结束').waitFor();
      }
      await page.goBack();
      while (await page.locator('video').count()) await page.waitForTimeout(50);
      if (ends) anchor = await goOnAir(backendPort, TITLE);
      if (visit === WARM) early = await count(app);
    }
    anchor.end();
    const late = await count(app);
    const { rooms: sockets } = (await turn('state')) as { rooms: object };
    const left = {
      sockets: Object.keys(sockets).length,
      players: await page.locator('video').count(),
      streams: streams(),
      workers: late.workers - early.workers,
      timers: late.timers - early.timers,
    };
    const growth = late.objects / early.objects;
    const heapGrowth = late.heap / early.heap;
    return {
      isGood: Object.values(left).every((each) => each <= 0) && growth <= GROWTH,
      text:
        `left over: ${Object.entries(left).map(([what, number]) => `${number} ${what}`)}; ` +
        `objects ${growth.toFixed(2)} × those after ${WARM} rooms (${GROWTH} allowed), ` +
        `${heapGrowth.toFixed(2)} × with the code that the browser has compiled since`,
    };
  });
}

async function count({ page, tools }: RunningApp) {
  // Transitions and the last words of sockets take their time.
  await page.waitForTimeout(3000);
  await tools.send('HeapProfiler.collectGarbage');
  const { usedSize: heap } = await tools.send('Runtime.getHeapUsage');
  const objects = await sizeOfObjects(tools);
  return { heap, objects, workers: page.workers().length, timers: await timersOf(page) };
}

/** Of all that the app holds, in bytes. The heap has compiled code as well, which grows while the browser learns. */
async function sizeOfObjects(tools: CDPSession): Promise<number> {
  let text = '';
  const take = ({ chunk }: { chunk: string }) => void (text += chunk);
  tools.on('HeapProfiler.addHeapSnapshotChunk', take);
  await tools.send('HeapProfiler.takeHeapSnapshot');
  tools.off('HeapProfiler.addHeapSnapshotChunk', take);
  const { snapshot, nodes }: HeapSnapshot = JSON.parse(text);
  const { node_fields: fields, node_types: types } = snapshot.meta;
  const [type, size] = [fields.indexOf('type'), fields.indexOf('self_size')];
  let sum = 0;
  for (let node = 0; node < nodes.length; node += fields.length) {
    if (!['code', 'native'].includes(types[0][nodes[node + type]])) sum += nodes[node + size];
  }
  return sum;
}

interface HeapSnapshot {
  snapshot: { meta: { node_fields: string[]; node_types: [string[]] } };
  nodes: number[];
}

const timersOf = (page: Page) => page.evaluate(() => window.intervals.size);

declare global {
  interface Window {
    intervals: Set<number>;
  }
}

/** Intervals are what would go on for ever. */
function watchTimers() {
  const { setInterval: start, clearInterval: end } = window;
  window.intervals = new Set();
  window.setInterval = ((...given: Parameters<typeof start>) => {
    const timer = start(...given);
    window.intervals.add(timer);
    return timer;
  }) as typeof start;
  window.clearInterval = (timer) => {
    window.intervals.delete(Number(timer));
    end(timer);
  };
}
