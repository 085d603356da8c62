import { expect, test } from 'vitest';
import { streamAddress } from './stream_address';

const room = { rtmp: 'rtmp://s/live/a', flv: 'http://s/live.flv/a.flv' };

test.each([
  ['rtmp', 0, 'u', 'rtmp://s/live/a?token=d&id=u'],
  ['rtmp', 1, 'u', 'rtmp://s/live/a_sd?token=d&id=u'],
  ['rtmp', 2, 'u', 'rtmp://s/live/a'],
  ['flv', 0, '', 'http://s/live.flv/a.flv?token=d&id='],
  ['flv', 1, 'u', 'http://s/live_sd.flv/a_sd.flv?token=d&id=u'],
  ['flv', 2, 'u', 'http://s/live.flv/a.flv'],
] as const)('%s in definition %i', (kind, definition, userId, address) => {
  expect(streamAddress(room, kind, definition, { deviceId: 'd', userId })).toBe(address);
});

test.each([
  ['rtmp', 0, 'rtmp://s/live/a?sign=1?2&token=d&id=u'],
  ['rtmp', 1, 'rtmp://s/live/a_sd?sign=1?2&token=d&id=u'],
  ['flv', 1, 'https://s/a_sd.flv?sign=1?2&token=d&id=u'],
] as const)('%s with a query of its own, in definition %i', (kind, definition, address) => {
  const signed = { rtmp: 'rtmp://s/live/a?sign=1?2', flv: 'https://s/a.flv?sign=1?2' };
  expect(streamAddress(signed, kind, definition, { deviceId: 'd', userId: 'u' })).toBe(address);
});

test('no address without a stream of that kind', () => {
  const viewer = { deviceId: 'd', userId: 'u' };
  expect(streamAddress({ rtmp: 'rtmp://s/live/a', flv: '' }, 'flv', 0, viewer)).toBe('');
});
