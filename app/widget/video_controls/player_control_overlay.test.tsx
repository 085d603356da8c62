// @vitest-environment jsdom
import { act } from 'react';
import { expect, test } from 'vitest';
import { VideoPlayer } from '../../platform/video_player';
import { PageContext } from '../../routers/page_context';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { renderForTest } from '../render_for_test';
import { PlayerControlOverlay } from './player_control_overlay';

test('a drag on the picture seeks; a mouse that only passes over it does not', () => {
  HTMLElement.prototype.setPointerCapture = () => {};
  const { find, place } = renderForTest(
    <PageContext value={pageStack.push(CustomRoute(() => null, {}))}>
      <div id="app" />
      <PlayerControlOverlay
        controller={new VideoPlayer()}
        playOnDoubleTap
        seekOnHorizontalDrag
        pauseOthersOnPlay
        showTitleBar={false}
      />
    </PageContext>,
  );
  const point = (type: string, clientX: number, buttons: number) =>
    act(() => {
      find('[data-swiped]').dispatchEvent(new MouseEvent(type, { bubbles: true, clientX, buttons }));
    });
  const tip = () => place.querySelector('[role=status]')?.textContent;
  point('pointerdown', 100, 1);
  point('pointerup', 100, 0);
  point('pointermove', 160, 0);
  expect(tip()).toBeUndefined();
  point('pointerdown', 100, 1);
  point('pointermove', 130, 1);
  expect(tip()).toBe('+3s');
});
