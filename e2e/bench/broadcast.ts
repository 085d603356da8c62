// How far a viewer is behind the camera, in the app's room and in a bare player beside it.
import type { Page } from 'playwright-core';
import { setUpBroadcast, signIn } from '../people';
import { waitForPicture, withApp } from '../with_app';

export const name = 'From the camera to a viewer';

const LIMIT = 1.2;
/** A player catches up first. */
const SETTLED = 12_000;
const LOOKS = 100;
const LOOK_EVERY = 150;

export async function run(): Promise<{ isGood: boolean; text: string }> {
  const [room, bare] = await withApp(async ({ page: anchor, turn, liveRooms }) => {
    const context = anchor.context();
    await turn('crowd?talks=false');
    await anchor.addInitScript(filmClock);
    const { origin } = new URL(await goLive(anchor));

    const viewer = await context.newPage();
    await viewer.goto('/');
    const [{ name: title, flv }] = await liveRooms();
    await viewer.getByText(title).first().tap();
    await waitForPicture(viewer);
    const beside = await context.newPage();
    // A page without rules for its scripts.
    await beside.goto(`${origin}/manifest.webmanifest`);
    await beside.addScriptTag({ path: 'node_modules/mpegts.js/dist/mpegts.js' });
    await beside.evaluate(playBare, flv);
    await waitForPicture(beside);
    await beside.waitForTimeout(SETTLED);
    return Promise.all([delayOf(viewer), delayOf(beside)]);
  });
  return {
    isGood: room <= bare * LIMIT,
    text: `${Math.round(room)} ms in the room, ${Math.round(bare)} ms in a bare player (${LIMIT} × that allowed)`,
  };
}

/** Answers the app's address. */
async function goLive(anchor: Page): Promise<string> {
  await anchor.goto('/');
  const address = anchor.url();
  await signIn(anchor, new URL(address).origin, '13800000004');
  await setUpBroadcast(anchor);
  await anchor.getByText('立即开播').tap();
  await anchor.getByText(/00:00:\d[1-9]/).waitFor();
  return address;
}

/** The median of many looks, in milliseconds. */
async function delayOf(page: Page): Promise<number> {
  const delays: number[] = [];
  for (let look = 0; look < LOOKS; look++) {
    delays.push(await page.evaluate(readClock));
    await page.waitForTimeout(LOOK_EVERY);
  }
  return delays.sort((a, b) => a - b)[LOOKS / 2];
}

/** In place of the camera: the time in 5 × 4 fields, black for 0 and white for 1. */
function filmClock() {
  const canvas = document.createElement('canvas');
  canvas.width = 360;
  canvas.height = 640;
  const pen = canvas.getContext('2d');
  setInterval(() => {
    if (!pen) return;
    const time = Date.now() % 2 ** 20;
    for (let field = 0; field < 20; field++) {
      pen.fillStyle = (time >> field) & 1 ? 'white' : 'black';
      pen.fillRect((field % 4) * 90, Math.floor(field / 4) * 128, 90, 128);
    }
  }, 50);
  const sound = new AudioContext().createMediaStreamDestination();
  navigator.mediaDevices.getUserMedia = async () =>
    new MediaStream([...canvas.captureStream().getTracks(), ...sound.stream.getTracks()]);
}

/** How long ago the picture was taken that is in sight. */
function readClock(): number {
  const video = document.querySelector('video');
  const canvas = document.createElement('canvas');
  canvas.width = 4;
  canvas.height = 5;
  const pen = canvas.getContext('2d');
  if (!video || !pen) return Infinity;
  pen.drawImage(video, 0, 0, 4, 5);
  const { data } = pen.getImageData(0, 0, 4, 5);
  let time = 0;
  for (let field = 0; field < 20; field++) if (data[field * 4] > 127) time += 2 ** field;
  return (Date.now() - time) & (2 ** 20 - 1);
}

async function playBare(url: string) {
  const video = document.createElement('video');
  video.muted = true;
  document.documentElement.append(video);
  const { mpegts } = window as unknown as { mpegts: typeof import('mpegts.js').default };
  const player = mpegts.createPlayer({ type: 'flv', isLive: true, url }, { liveBufferLatencyChasing: true });
  player.attachMediaElement(video);
  player.load();
  await player.play();
}
