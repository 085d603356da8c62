// An anchor without a phone, for tests and benchmarks of those who watch.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { clipFile, makeClips } from '../backend/clips/clips';

export interface OnAir {
  title: string;
  /** Viewers hear of it some seconds later. */
  end: () => void;
}

/** Sends a stream as a phone's broadcast arrives at the media server. */
export async function goOnAir(backendPort: number, title: string): Promise<OnAir> {
  await makeClips();
  const ask = async (method: string, path: string, fields?: object, authorization = '') => {
    const headers = { 'content-type': 'application/json', authorization };
    const body = fields && JSON.stringify(fields);
    return (await fetch(`http://127.0.0.1:${backendPort}/${path}`, { method, headers, body })).json();
  };
  const phone = '13800000004';
  await ask('POST', 'sms', { phone });
  const { token, data } = await ask('POST', 'user/login', { phone, code: '1234' });
  await ask('PUT', 'room/name', { id: data.id, name: title }, token);
  await ask('PUT', 'room/playstate', { layout: 2, playState: true }, token);
  const { pushUrl } = await ask('GET', `room?roomId=${data.id}`, undefined, token);
  const source = ['-re', '-stream_loop', '-1', '-i', clipFile('phone')];
  const output = ['-c', 'copy', '-f', 'flv', `${pushUrl}/${data.id}`];
  const camera = spawn('ffmpeg', ['-nostdin', '-loglevel', 'fatal', ...source, ...output], {
    stdio: 'ignore',
  });
  await once(camera, 'spawn');
  return { title, end: () => void camera.kill('SIGKILL') };
}
