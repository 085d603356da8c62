// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest';
import { VideoPlayer } from './video_player';

/** What the browser says of the video. */
let video: { readyState: number; videoWidth: number; paused: boolean; playedFor: number };
let player: VideoPlayer;

beforeEach(() => {
  video = { readyState: 0, videoWidth: 0, paused: true, playedFor: 0 };
  const { prototype } = HTMLMediaElement;
  vi.spyOn(prototype, 'load').mockReturnValue();
  vi.spyOn(prototype, 'pause').mockImplementation(() => void (video.paused = true));
  vi.spyOn(prototype, 'play').mockImplementation(async () => void (video.paused = false));
  vi.spyOn(prototype, 'readyState', 'get').mockImplementation(() => video.readyState);
  Object.assign(prototype, { error: null });
  vi.spyOn(prototype, 'paused', 'get').mockImplementation(() => video.paused);
  vi.spyOn(prototype, 'played', 'get').mockImplementation(() => ({
    length: 1,
    start: () => 0,
    end: () => video.playedFor,
  }));
  vi.spyOn(HTMLVideoElement.prototype, 'videoWidth', 'get').mockImplementation(() => video.videoWidth);
  player = new VideoPlayer();
  player.setSource('/film.mp4');
});

function happens(event: string, news: Partial<typeof video>) {
  Object.assign(video, news);
  player.element.dispatchEvent(new Event(event));
}

test('a picture whose size is known only after the video has begun is no fault', () => {
  happens('loadeddata', { readyState: 4 });
  happens('timeupdate', { playedFor: 0.1 });
  expect(player).toMatchObject({ isPlaying: true, isBroken: false, hasPicture: false });
  happens('resize', { videoWidth: 640 });
  expect(player).toMatchObject({ isPlaying: true, isBroken: false, hasPicture: true });
});

test('a video that goes on without a picture is stopped, and the next one plays', () => {
  happens('loadeddata', { readyState: 4 });
  happens('timeupdate', { playedFor: 0.7 });
  expect(player).toMatchObject({ isPlaying: false, isBroken: true, hasPicture: false });
  // WebKit tells of the one before until the next one has begun.
  video.readyState = 0;
  player.setSource('/next.mp4');
  expect(player).toMatchObject({ isPlaying: true, isBroken: false });
});

test('a video is told where to go on once it has begun, and the next one begins anew', () => {
  Object.defineProperty(player.element, 'currentTime', { value: 0, writable: true });
  player.seekTo(20);
  expect(player.element.currentTime).toBe(0);
  expect(player.currentPosition).toBe(20);
  const seeking = vi.spyOn(HTMLMediaElement.prototype, 'seeking', 'get').mockReturnValue(true);
  happens('loadeddata', { readyState: 4, videoWidth: 640 });
  expect([player.element.currentTime, player.hasPicture]).toEqual([20, false]);
  seeking.mockReturnValue(false);
  happens('timeupdate', {});
  expect(player.hasPicture).toBe(true);
  video.readyState = 0;
  player.setSource('/next.mp4');
  player.seekTo(30);
  player.setSource('/third.mp4');
  happens('loadeddata', { readyState: 4 });
  expect(player.element.currentTime).toBe(20);
});
