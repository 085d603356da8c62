// A flood of chat lines over a playing stream, on a cheap phone’s processor.
import { SLOWDOWN } from '../slow_phone';
import { type RunningApp, framesIn, waitForPicture, withApp } from '../with_app';

export const name = `1,000 chat lines a second for 8 s at 1/${SLOWDOWN} of the processor’s speed`;

const SECONDS = 8;
const LINES = 1000 * SECONDS;
const WANTED = 0.85;

export async function run(): Promise<{ isGood: boolean; text: string }> {
  const results = await withApp(async (app) => {
    const both = [];
    // The tabbed room, and the portrait one with its lines over the picture.
    for (const layout of [1, 2]) both.push(await flood(app, layout));
    return both;
  });
  return {
    isGood: results.every(({ isGood }) => isGood),
    text: results.map(({ text }) => text).join('; '),
  };
}

async function flood({ page, tools, turn, liveRooms }: RunningApp, layout: number) {
  await turn('crowd?talks=false');
  const room = (await liveRooms()).find((each) => each.layout === layout);
  if (!room) throw new Error('no such room is live');
  await page.goto('/');
  await page.getByText(room.name).first().tap();
  await waitForPicture(page);
  await page.waitForTimeout(3000);

  await tools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
  const before = await framesIn(page, SECONDS);
  await turn(`room/flood?roomId=${room.id}&perSecond=1000&seconds=${SECONDS}`);
  const during = await framesIn(page, SECONDS);
  await page.waitForTimeout(5000);
  const after = await framesIn(page, SECONDS);
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 1 });

  const idle = (before + after) / 2;
  const numbers = await page.evaluate(readLines);
  const isWhole = numbers.length === LINES && numbers.every((number, index) => number === index + 1);
  return {
    isGood: during >= WANTED * idle && isWhole,
    text:
      `${layout === 1 ? 'tabbed' : 'portrait'} room: ${Math.round((during / idle) * 100)}% of the idle frames ` +
      `(${during} of ${idle}, ${WANTED * 100}% wanted), ${numbers.length} lines ${isWhole ? 'in order' : 'WRONG'}`,
  };
}

/** The numbers of all lines from the first to the last; only those in sight are ever drawn. */
async function readLines(): Promise<number[]> {
  const list = document.querySelector('[role=log]');
  if (!list) throw new Error('no chat');
  const numbers = new Set<number>();
  const settle = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
  list.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
  list.scrollTop = 0;
  for (;;) {
    await settle();
    for (const [, number] of (list.textContent ?? '').matchAll(/第(\d+)条/g)) numbers.add(Number(number));
    const { scrollTop } = list;
    list.scrollTop += list.clientHeight / 2;
    if (list.scrollTop === scrollTop) return [...numbers];
  }
}
