// @vitest-environment jsdom
import { runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Constant } from '../../constant/constant';
import { Video } from '../../model/video';
import { backendAnswers, signInAnn, startPhone, told, wait } from '../phone_for_test';
import { MyCreateEditController } from './create/my_create_edit_controller';
import { publishing } from './create/publishing';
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

test('a video that is changed stays of its kind, also while the list of the other one is on its way', async () => {
  signInAnn();
  runInAction(() => (Constant.videoType = [{ id: 3, name: '篮球' }]));
  backendAnswers({ 'GET story/list': [{ id: '7', title: '绝杀', classifyId: 3, verify: 2 }] });
  const list = new MyCreateListController();
  list.selectKind(1);
  await wait();
  const [edited] = list.stories.value ?? [];
  list.selectKind(0);
  const form = new MyCreateEditController({ edited: edited! });
  form.selectAttribute(0);
  form.publish();
  expect(publishing.jobs[0]?.told).toMatchObject({ editedId: '7', type: 2 });
});
