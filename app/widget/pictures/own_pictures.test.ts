// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { tryOwnPictures, watchOwnPictures } from './own_pictures';

test('a lost picture is marked until another try brings it; emoji keep their words', () => {
  watchOwnPictures();
  document.body.innerHTML = '<img src="/assets/a.png" alt=""><img src="/assets/b.png" alt="[笑]">';
  const images = [...document.images];
  const lost = () => images.map((image) => 'lost' in image.dataset);
  for (const image of images) image.dispatchEvent(new Event('error'));
  expect(lost()).toEqual([true, false]);
  const asked = vi.spyOn(HTMLImageElement.prototype, 'src', 'set').mockImplementation(function (
    this: HTMLImageElement,
  ) {
    // WebKit would do nothing.
    expect(this.hasAttribute('src')).toBe(false);
  });
  tryOwnPictures();
  expect(asked.mock.calls).toEqual([['/assets/a.png']]);
  images[0]?.dispatchEvent(new Event('load'));
  expect(lost()).toEqual([false, false]);
});
