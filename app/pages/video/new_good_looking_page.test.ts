// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { backendAnswers } from '../../http/backend_for_test';
import { CustomRoute, PageEntry, pageStack } from '../../routers/page_stack';
import { NewGoodLookingPageState } from './new_good_looking_page';
import type { StoryPlayer } from './story_player';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');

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
  const page = new PageEntry(
    CustomRoute(() => null, {}),
    pageStack,
  );
  const state = new NewGoodLookingPageState(page, stories as unknown as StoryPlayer);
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
