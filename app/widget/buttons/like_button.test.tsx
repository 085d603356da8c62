// @vitest-environment jsdom
import { makeAutoObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { act, createRef } from 'react';
import { expect, test } from 'vitest';
import { LikeButton, type LikeButtonState } from './like_button';
import { discRing, dotRings } from './like_burst';
import { renderForTest } from '../render_for_test';

// There is nothing to paint on here.
HTMLCanvasElement.prototype.getContext = () => null;

class Owner {
  isGood = false;
  good = 9;
  readonly button = createRef<LikeButtonState>();
  constructor() {
    makeAutoObservable(this, { button: false }, { autoBind: true });
  }
  press() {
    this.isGood = !this.isGood;
    this.good += this.isGood ? 1 : -1;
    this.button.current?.onPressed();
  }
}

const Page = observer(function Page({ owner }: { owner: Owner }) {
  return (
    <button onClick={owner.press}>
      <LikeButton ref={owner.button} isLiked={owner.isGood} likeCount={owner.good} />
    </button>
  );
});

test('heart and count follow the record, however fast one taps; only a given heart bursts', () => {
  const owner = new Owner();
  const { find, place } = renderForTest(<Page owner={owner} />);
  const seen = () => [
    find('img').getAttribute('alt'),
    place.textContent,
    place.querySelector('canvas') !== null,
  ];
  const tap = () => act(() => find('button').click());
  expect(seen()).toEqual(['点赞', '9', false]);
  tap();
  expect(seen()).toEqual(['已点赞', '10', true]);
  tap();
  expect(seen()).toEqual(['点赞', '9', false]);
  tap();
  expect(seen()).toEqual(['已点赞', '10', true]);
});

test('a heart that was given before, or elsewhere, doesn’t burst', () => {
  const { draw, place } = renderForTest(<LikeButton isLiked likeCount={1} />);
  draw(<LikeButton isLiked={false} likeCount={0} />);
  draw(<LikeButton isLiked likeCount={1} />);
  expect(place.querySelector('canvas')).toBeNull();
});

test('the burst begins and ends with nothing, and its dots fly out before they shrink', () => {
  for (const time of [0, 1]) expect(discRing(time).outer).toBeLessThan(discRing(time).inner);
  expect(discRing(0.25).outer).toBeGreaterThan(discRing(0.25).inner);

  expect(dotRings(0)).toMatchObject({ outer: { dotSize: 0 }, inner: { dotSize: 0 } });
  const quarter = dotRings(0.25);
  expect(quarter.outer.radius).toBeCloseTo((0.25 / 0.3) * 0.8 * 35.2);
  expect(quarter.outer.dotSize).toBeCloseTo(2.4);
  expect(quarter.inner.dotSize).toBeCloseTo(2.4 - (0.05 / 0.3) * 0.7 * 2.4);
  expect(dotRings(0.8).alpha).toBeCloseTo(0.5);
  expect(dotRings(1)).toMatchObject({ alpha: 0, outer: { radius: 35.2 } });
});
