// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { backendAnswers } from '../../http/backend_for_test';
import { CustomRoute, PageEntry, pageStack } from '../../routers/page_stack';
import { NewGoodLookingPageState } from './new_good_looking_page';
import type { StoryPlayer } from './story_player';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');

function open(stories: object) {
  const page = new PageEntry(
    CustomRoute(() => null, {}),
    pageStack,
  );
  return new NewGoodLookingPageState(page, stories as unknown as StoryPlayer);
}

test('the video that a lost network has broken off goes on once it is back', () => {
  backendAnswers({}, () => []);
  const resume = vi.fn();
  const state = open({ resume, stop() {}, dispose() {}, isUnder: () => false, player: {} });
  state.initState();
  window.dispatchEvent(new Event('online'));
  expect(resume).toHaveBeenCalledOnce();
  state.dispose();
});

test('a refresh brings another order, unless somebody has begun to watch meanwhile', async () => {
  let order = ['1', '2', '3'];
  backendAnswers({}, () => order.map((id) => ({ id })));
  const stories = {
    video: null as unknown,
    async show(video: unknown) {
      this.video = video;
    },
    stop() {
      this.video = null;
    },
  };
  const state = open(stories);
  const shown = () => state.feed.rows.map(({ id }) => id);
  await state.refresh();

  order = ['4', '3', '1'];
  const refresh = state.refresh();
  state.play(state.feed.rows[1]);
  await refresh;
  expect(shown()).toEqual(['1', '2', '3', '4']);
  await state.refresh();
  expect(shown()).toEqual(['4', '3', '1']);
});
