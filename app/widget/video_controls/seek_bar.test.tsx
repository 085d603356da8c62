// @vitest-environment jsdom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { renderForTest } from '../render_for_test';
import { type ProgressValue, SeekBar } from './seek_bar';

const looks = { progresseight: 2, trackColor: 'grey', fillColor: 'gold' };

beforeEach(() => {
  // A bar from 100 to 300, which takes hold of whatever presses it.
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(100, 0, 200, 10));
  Element.prototype.setPointerCapture = () => {};
  Element.prototype.hasPointerCapture = () => true;
});

const point = (element: Element, type: string, clientX: number) =>
  void act(() => element.dispatchEvent(new PointerEvent(type, { clientX, bubbles: true, pointerId: 1 })));

test('a touch and every move report where they are, held at both ends', () => {
  const seen: ProgressValue[] = [];
  const { find } = renderForTest(<SeekBar {...looks} value={0} onValueChanged={(at) => seen.push(at)} />);
  const bar = find('[role=slider]');
  for (const [type, x] of [
    ['pointerdown', 150],
    ['pointermove', 20],
    ['pointermove', 900],
    ['pointerup', 900],
  ] as const) {
    point(bar, type, x);
  }
  expect(seen).toEqual([
    { progress: 0.25, value: 25 },
    { progress: 0, value: 0 },
    { progress: 1, value: 100 },
  ]);
});

test('the bar stays where it was touched until its owner draws it again', () => {
  const bar = (value: number) => <SeekBar {...looks} value={value} />;
  const { draw, find } = renderForTest(bar(40));
  const shown = () => find('[role=slider]').getAttribute('aria-valuetext');
  point(find('[role=slider]'), 'pointerdown', 260);
  expect(shown()).toBe('80%');
  draw(bar(40));
  expect(shown()).toBe('40%');
});

test('a bar that only shows takes no touch', () => {
  const onValueChanged = vi.fn();
  const { find } = renderForTest(
    <SeekBar {...looks} value={37.6} isCanTouch={false} onValueChanged={onValueChanged} />,
  );
  point(find('[role=progressbar]'), 'pointerdown', 260);
  expect(onValueChanged).not.toHaveBeenCalled();
  expect(find('[role=progressbar]').getAttribute('aria-valuetext')).toBe('38%');
});
