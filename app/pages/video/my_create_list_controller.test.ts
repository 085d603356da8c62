// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Video } from '../../model/video';
import { backendAnswers, signInAnn, startPhone, told, wait } from '../phone_for_test';
import { MyCreateEditController } from './create/my_create_edit_controller';
import { MyCreateListController } from './my_create_list_controller';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');
vi.mock('../../platform/media', () => ({ compressPicture: async (file: File) => ({ file }) }));

beforeEach(startPhone);
afterEach(() => void vi.useRealTimers());

test('a video can be changed once the network is back, although nothing could be had at the start', async () => {
  signInAnn();
  backendAnswers({}, [400, { message: '' }]);
  const list = new MyCreateListController();
  list.initState();
  await wait();
  const settings = {
    'GET config/dict?key=videoConfig': { coverExt: 'png', coverSize: 9 },
    'GET config/dict?key=storyType': [200, [{ id: 3, name: '篮球' }]],
  };
  backendAnswers(settings, []);
  window.dispatchEvent(new Event('online'));
  await wait();
  const form = new MyCreateEditController({ edited: Video.create({ id: '7', classifyId: 3 }) });
  await form.checkCover(new File(['x'], 'cover.png'));
  expect([form.category?.name, form.cover?.size, told()]).toEqual(['篮球', 1, []]);
  list.dispose();
});
