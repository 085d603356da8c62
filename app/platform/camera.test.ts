import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Camera } from './camera';

class Track {
  isStopped = false;
  constructor(
    readonly kind: string,
    readonly settings: MediaTrackSettings = {},
    readonly capabilities = {},
  ) {}
  stop = () => void (this.isStopped = true);
  getSettings = () => this.settings;
  getCapabilities = () => this.capabilities;
  applyConstraints = vi.fn(() => Promise.resolve());
}

class Stream {
  constructor(readonly tracks: Track[]) {}
  getTracks = () => this.tracks;
  getVideoTracks = () => this.tracks.filter(({ kind }) => kind === 'video');
  getAudioTracks = () => this.tracks.filter(({ kind }) => kind === 'audio');
}

beforeEach(() => void vi.stubGlobal('MediaStream', Stream));
afterEach(() => void vi.unstubAllGlobals());

/** A phone with these cameras; each name is also the side that it looks to, if it is one. */
function phone(...names: string[]) {
  const lent: Track[] = [];
  const getUserMedia = vi.fn(async ({ video, audio }: MediaStreamConstraints) => {
    const { facingMode, deviceId } = Object(video);
    if (names.length === 0) throw new DOMException('', 'NotFoundError');
    const name = deviceId?.exact ?? names.find((each) => each === facingMode.ideal) ?? names[0];
    if (lent.some((track) => track.kind === 'video' && !track.isStopped))
      throw new DOMException('', 'NotReadableError');
    const tracks = [new Track('video', { deviceId: name, facingMode: name }, { torch: name !== 'user' })];
    if (audio) tracks.push(new Track('audio'));
    lent.push(...tracks);
    return new Stream(tracks) as unknown as MediaStream;
  });
  const enumerateDevices = async () =>
    names.map((deviceId) => ({ kind: 'videoinput', deviceId }) as MediaDeviceInfo);
  const camera = new Camera(undefined, { getUserMedia, enumerateDevices });
  return {
    camera,
    getUserMedia,
    lent,
    shown: () => camera.stream?.getVideoTracks()[0].getSettings().deviceId,
  };
}

test('the rear camera comes first; flipping keeps the microphone and lends one camera at a time', async () => {
  const { camera, shown, lent } = phone('user', 'environment');
  expect(await camera.open()).toBe(true);
  expect([shown(), camera.canFlip, camera.canTorch, camera.isMirrored]).toEqual([
    'environment',
    true,
    true,
    false,
  ]);
  const microphone = camera.stream?.getAudioTracks()[0];
  await camera.toggleTorch();
  expect(camera.isTorchOn).toBe(true);
  expect(await camera.flip()).toBe(true);
  expect([shown(), camera.canTorch, camera.isMirrored, camera.isTorchOn]).toEqual([
    'user',
    false,
    true,
    false,
  ]);
  expect(camera.stream?.getAudioTracks()[0]).toBe(microphone);
  await camera.flip();
  expect(shown()).toBe('environment');
  camera.close();
  expect(lent.every(({ isStopped }) => isStopped)).toBe(true);
});

test('cameras that know no sides are taken in turn', async () => {
  const { camera, shown } = phone('left', 'right');
  await camera.open();
  const seen = [shown()];
  for (let i = 0; i < 2; i++) {
    await camera.flip();
    seen.push(shown());
  }
  expect(seen).toEqual(['left', 'right', 'left']);
});

test('a side that fails gives the old one back', async () => {
  const { camera, shown, getUserMedia } = phone('environment', 'user');
  await camera.open();
  getUserMedia.mockRejectedValueOnce(new DOMException('', 'NotReadableError'));
  expect(await camera.flip()).toBe(false);
  expect([shown(), camera.problem]).toEqual(['environment', null]);
});

test.each([
  ['NotAllowedError', 'refused'],
  ['NotFoundError', 'missing'],
  ['NotReadableError', 'busy'],
])('%s is told as %s', async (name, problem) => {
  const { camera, getUserMedia } = phone('environment');
  getUserMedia.mockRejectedValueOnce(new DOMException('', name));
  expect(await camera.open()).toBe(false);
  expect([camera.problem, camera.stream, camera.canFlip]).toEqual([problem, null, false]);
});

test('what is closed while it waits for the user gives the camera back', async () => {
  const { camera, lent } = phone('environment');
  const opening = camera.open();
  camera.close();
  expect(await opening).toBe(false);
  expect(lent.map(({ isStopped }) => isStopped)).toEqual([true, true]);
  expect(camera.stream).toBeNull();
});
