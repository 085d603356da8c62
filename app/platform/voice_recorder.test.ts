// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { VoiceRecorder } from './voice_recorder';

class FakeRecorder extends EventTarget {
  state = 'inactive';
  mimeType = 'audio/webm';
  constructor(readonly stream: object) {
    super();
  }
  start() {
    this.state = 'recording';
  }
  stop() {
    this.state = 'inactive';
    this.dispatchEvent(Object.assign(new Event('dataavailable'), { data: new Blob(['sound']) }));
    this.dispatchEvent(new Event('stop'));
  }
}

test.each([false, true])('gives what was said; the microphone was taken away: %s', async (isTaken) => {
  const made: FakeRecorder[] = [];
  const track = { stop: vi.fn() };
  vi.stubGlobal('MediaRecorder', function record(stream: object) {
    const recorder = new FakeRecorder(stream);
    made.push(recorder);
    return recorder;
  });
  vi.stubGlobal('navigator', {
    mediaDevices: { getUserMedia: async () => ({ getTracks: () => [track] }) },
  });
  const recorder = new VoiceRecorder();
  expect(await recorder.start()).toBe(true);
  if (isTaken) made[0]?.stop();
  expect((await recorder.stop())?.file.size).toBe(5);
  expect(track.stop).toHaveBeenCalled();
});
