// @vitest-environment jsdom
import { act } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { NetImage, ViImage, tryLostPictures } from './net_image';
import { renderForTest } from '../render_for_test';

afterEach(() => void vi.useRealTimers());

const face = 'https://pictures.test/face.jpg';

test.each([
  ['a picture', () => <NetImage src={face} fallback="cover.jpg" />],
  ['a logo', () => <ViImage url={face} errorImagePath="cover.jpg" size={20} />],
])('%s that failed gives way to its stand-in, and is tried again after a while', (_, make) => {
  vi.useFakeTimers();
  const { draw, find, place } = renderForTest(make());
  const shown = () => place.querySelector('img')?.getAttribute('src') ?? place.innerHTML;
  expect(shown()).toBe(face);
  act(() => void find('img').dispatchEvent(new Event('error')));
  draw(make());
  expect(shown()).toContain('/assets/images/gold/cover.jpg');
  vi.advanceTimersByTime(30_000);
  draw(make());
  expect(shown()).toBe(face);
});

test('a lost picture is tried again at once when there is reason to; without a stand-in it is a plain box', () => {
  const { find, place } = renderForTest(<NetImage src={face} alt="封面" />);
  act(() => void find('img').dispatchEvent(new Event('error')));
  expect(place.querySelector('img')).toBeNull();
  act(tryLostPictures);
  expect(find('img').getAttribute('src')).toBe(face);
});
