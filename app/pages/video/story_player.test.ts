// @vitest-environment jsdom
import { observable, runInAction } from 'mobx';
import { beforeEach, expect, test } from 'vitest';
import { Video } from '../../model/video';
import type { VideoPlayer } from '../../platform/video_player';
import type { PageEntry } from '../../routers/page_stack';
import { StoryPlayer } from './story_player';

/** What the player did last, and how it stands. */
let player: {
  isPlaying: boolean;
  hasPicture: boolean;
  isBroken: boolean;
  source: string;
  currentPosition: number;
};
let signing: Map<string, (address: string) => void>;
let fetched: string[];
let stories: StoryPlayer;

const [a, b, c] = ['a', 'b', 'c'].map((id) => Video.create({ id, video: `${id}.mp4` })) as [
  Video,
  Video,
  Video,
];

beforeEach(() => {
  signing = new Map();
  fetched = [];
  player = observable({
    isPlaying: false as boolean,
    hasPicture: false,
    isBroken: false,
    source: '',
    currentPosition: 0,
    duration: 60,
    setSource(source: string) {
      Object.assign(this, { source, isPlaying: true, hasPicture: true, isBroken: false, currentPosition: 0 });
    },
    clear() {
      Object.assign(this, { source: '', isPlaying: false, hasPicture: false, currentPosition: 0 });
    },
    fetchAhead: (address: string) => void fetched.push(address),
    seekTo(seconds: number) {
      this.currentPosition = seconds;
    },
    play() {
      this.isPlaying = true;
    },
    pause() {
      this.isPlaying = false;
    },
  });
  stories = new StoryPlayer(
    player as unknown as VideoPlayer,
    (path) => new Promise((resolve) => signing.set(path, resolve)),
  );
});

async function sign(path: string, address = `signed ${path}`) {
  signing.get(path)?.(address);
  await Promise.resolve();
  await Promise.resolve();
}

test('of fast taps the last one wins, however late the addresses come', async () => {
  void stories.show(a);
  void stories.show(b);
  void stories.show(c);
  await sign('c.mp4');
  await sign('a.mp4');
  await sign('b.mp4');
  expect([stories.video?.id, player.source]).toEqual(['c', 'signed c.mp4']);
});

test('another video silences the one before at once; none plays after leaving', async () => {
  void stories.show(a);
  await sign('a.mp4');
  void stories.show(b);
  expect(player.isPlaying).toBe(false);
  stories.stop();
  await sign('b.mp4');
  expect([player.isPlaying, player.source]).toEqual([false, '']);
});

test('a stopped video goes on from there, but begins anew after its end, or after another one', async () => {
  void stories.show(a);
  await sign('a.mp4');
  const stopAt = (position: number) => {
    player.currentPosition = position;
    stories.stop();
    void stories.show(a);
  };
  stopAt(20);
  expect([player.isPlaying, player.currentPosition]).toEqual([true, 20]);
  stopAt(60);
  expect(player.currentPosition).toBe(0);
  stopAt(20);
  void stories.show(b);
  // Stopped before its address is there.
  stories.stop();
  void stories.show(a);
  expect([player.source, player.currentPosition]).toEqual(['signed a.mp4', 0]);
  stopAt(20);
  void stories.show(b);
  await sign('b.mp4');
  expect([player.source, player.currentPosition]).toEqual(['signed b.mp4', 0]);
});

test('what was fetched ahead plays without asking, from the same address; a broken one asks anew', async () => {
  void stories.expect(b);
  await sign('b.mp4');
  signing.clear();
  void stories.show(b);
  expect([player.source, fetched, signing.size]).toEqual(['signed b.mp4', ['signed b.mp4'], 0]);
  runInAction(() => Object.assign(player, { isPlaying: false, isBroken: true }));
  stories.play();
  await sign('b.mp4', 'signed again');
  expect(player.source).toBe('signed again');
});

test('rests under other pages, and goes on only if it was playing', async () => {
  const page = observable({ isCovered: false });
  const cover = (isCovered: boolean) => runInAction(() => (page.isCovered = isCovered));
  const end = stories.restUnder(page as PageEntry);
  void stories.show(a);
  // Covered before the address is there.
  cover(true);
  await sign('a.mp4');
  expect(player.isPlaying).toBe(false);
  cover(false);
  expect(player.isPlaying).toBe(true);
  stories.playOrPause();
  cover(true);
  cover(false);
  expect(player.isPlaying).toBe(false);
  end();
});

test('what a lost network has broken off goes on from there once it is back', async () => {
  const end = stories.restUnder(observable({ isCovered: false }) as PageEntry);
  void stories.show(a);
  await sign('a.mp4');
  runInAction(() => Object.assign(player, { isPlaying: false, isBroken: true, currentPosition: 40 }));
  window.dispatchEvent(new Event('online'));
  await sign('a.mp4', 'signed again');
  expect(player).toMatchObject({ source: 'signed again', isPlaying: true, currentPosition: 40 });
  end();
});
