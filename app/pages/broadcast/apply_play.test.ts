// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { SpUtil } from '../../platform/sp_util';
import { ApplyPlayPage, LoginPage } from '../../routers/pages';
import { UserInfoUtil } from '../../utils/user_info_util';
import {
  Elsewhere,
  asked,
  backendAnswers,
  later,
  open,
  openPages,
  signInAnn,
  startPhone,
  told,
  topPage,
  wait,
} from '../phone_for_test';
import { ApplyPlayState, Review } from './apply_play';
import { ApplyPlayDialog } from './apply_play_dialog';
import { ApplySuccessPage } from './pages';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');
vi.mock('../../platform/media', () => ({ compressPicture: async (file: Blob) => ({ file }) }));
/** The saved photos come when this says so. */
let savedPhoto: Promise<Blob | null>;
// Vitest moves this call above the imports, so the factory must not read savedPhoto itself. The
// inner arrow reads it at each call, which also lets a test put in another promise later.
vi.mock('../../platform/private_picture', () => ({ fetchPicture: () => savedPhoto }));

const sent = { roomTypeId: 2, realname: '安安', idcard: '1', cardFront: 'f', cardBack: 'b', cardHand: 'h' };

// The room types have to be stored before a state is made, because its constructor reads them
// once. Ids 1 and 2 stand at places 0 and 1.
beforeEach(async () => {
  await startPhone();
  signInAnn();
  SpUtil.putObjectList('roomType', [{ id: 1 }, { id: 2 }]);
  savedPhoto = Promise.resolve(null);
});
afterEach(() => void vi.useRealTimers());

/**
 * Comes back once the first load has had its chance to be answered. An answer wrapped in later is
 * still under way by then, which some tests rely on.
 */
async function apply(application: unknown): Promise<ApplyPlayState> {
  backendAnswers({ 'GET anchor': application, 'POST common/upload': { path: 'new' } });
  const page = open(ApplyPlayPage, {});
  const state = new ApplyPlayState(page);
  page.loss = () => state.loss;
  state.initState();
  await wait(0);
  return state;
}

// A first load opens the dialog unless the application was refused. An approved one replaces the
// form's page, so only the success page is left.
test.each([
  ['nobody has applied', {}, [ApplyPlayPage, ApplyPlayDialog]],
  ['the same, as text', '{}', [ApplyPlayPage, ApplyPlayDialog]],
  ['the same, empty', '', [ApplyPlayPage, ApplyPlayDialog]],
  ['under review', { state: Review.WAITING }, [ApplyPlayPage, ApplyPlayDialog]],
  ['refused', { state: Review.REFUSED }, [ApplyPlayPage]],
  ['approved', { state: Review.APPROVED }, [ApplySuccessPage]],
])('%s', async (_name, application, pages) => {
  await apply(application);
  expect(openPages()).toEqual(pages);
});

test('what is missing is named before anything is sent', async () => {
  const state = await apply({});
  const submit = async () => {
    await state.submitApplyInfo();
    return told().pop();
  };
  expect([await submit(), state.loss]).toEqual(['请输入姓名', '']);
  // The spaces have to be gone from the request: the body is compared with the trimmed name below.
  state.type('realname', ' 安安 ');
  expect(await submit()).toBe('请输入验证码');
  state.type('code', '1234');
  expect(await submit()).toBe('请输入身份证号');
  state.type('idcard', '1');
  expect(await submit()).toBe('请选择直播类型');
  // Place 1 in the stored types, which is sent as roomTypeId 2.
  state.selectType(1);
  // Each photo is asked for in turn, and each pick uploads and gets the path "new", so the next
  // submit gets one step further.
  for (const [index, request] of ['请上传正面照', '请上传背面照', '请上传手持照'].entries()) {
    expect(await submit()).toBe(request);
    await state.photos[index].pick(new Blob());
  }
  expect(state.loss).not.toBe('');
  // From here on the reload after the submit finds a waiting application, which is what empties
  // loss at the end.
  backendAnswers({ 'GET anchor': { ...sent, state: Review.WAITING } });
  // Emptied so that the first entry is the PUT and not an earlier load or upload.
  asked.length = 0;
  expect(await submit()).toBe('申请成功');
  const [{ request, body }] = asked;
  const photos = { cardFront: 'new', cardBack: 'new', cardHand: 'new' };
  expect([request, body]).toEqual(['PUT anchor', { ...sent, ...photos, code: '1234' }]);
  await wait();
  expect([state.state, state.loss]).toEqual([Review.WAITING, '']);
});

// With a refused application the typed name and the type at place 0 stay, and only the empty card
// number is filled in. With a waiting one everything is overwritten, and roomTypeId 2 selects
// place 1.
test.each([
  ['a refused application', Review.REFUSED, ['安娜', '1', 0]],
  ['one that can’t be changed any more', Review.WAITING, ['安安', '1', 1]],
])('what is typed before %s has come', async (_, review, shown) => {
  const state = await apply(later({ ...sent, state: review }));
  state.type('realname', '安娜');
  state.selectType(0);
  await wait();
  expect([state.realname, state.idcard, state.selectedType]).toEqual(shown);
});

// Two states live side by side: the first has loaded and holds typed text, the second has failed
// to load. Signing in again may only make the second one load.
test('who has to sign in again finds the form as it was, with what could not be loaded before', async () => {
  const state = await apply({ state: Review.REFUSED });
  state.type('realname', '安安');
  const late = new ApplyPlayState(open(Elsewhere, {}));
  backendAnswers({ 'GET anchor': null });
  late.initState();
  await wait(0);
  UserInfoUtil.exitLogin(true);
  backendAnswers({ 'GET anchor': { ...sent, state: Review.REFUSED } });
  signInAnn();
  await wait(0);
  expect([state.realname, late.idcard]).toEqual(['安安', '1']);
  expect(openPages()).toEqual([ApplyPlayPage, Elsewhere, LoginPage]);
});

// Signing in as the same user keeps the page with its unsaved name, while another id closes it in
// spite of that.
test('a begun form waits for its user, also behind a sign-in page that was given up, but not for the next one', async () => {
  const state = await apply({ state: Review.REFUSED });
  state.type('realname', '安安');
  UserInfoUtil.exitLogin(true);
  topPage(LoginPage).entry.close();
  await wait();
  expect(openPages()).toEqual([ApplyPlayPage]);
  signInAnn();
  expect(openPages()).toEqual([ApplyPlayPage]);
  signInAnn({ id: 'ben' });
  await wait();
  expect(openPages()).toEqual([]);
});

test('a photo is never sent in place of another: not an older one, nor one that failed', async () => {
  let arrive = (_photo: Blob) => {};
  savedPhoto = new Promise((resolve) => (arrive = resolve));
  const state = await apply({ ...sent, state: Review.REFUSED });
  const [front, back] = state.photos;
  // The saved paths count at once, though the pictures themselves are still held back by
  // savedPhoto.
  expect([front.path, back.path]).toEqual(['f', 'b']);

  const picked = new Blob(['new']);
  const first = front.pick(new Blob(['first']));
  const second = front.pick(picked);
  // While a new picture uploads there is no path, so the old one can't be sent in its place.
  expect(front.path).toBe('');
  // The saved picture arrives last, after both picks, and must not push out the newer file.
  arrive(new Blob(['saved']));
  await Promise.all([first, second]);
  expect([front.file, front.path]).toEqual([picked, 'new']);

  backendAnswers({ 'POST common/upload': [400, { message: '上传失败' }] });
  await back.pick(picked);
  // The failed upload has also cleared the saved path "b": the form can't be sent with the photo
  // the user meant to replace.
  expect([back.path, back.progress, told().at(-1)]).toEqual(['', 'failed', '上传失败']);
});

test('another code may be asked for after 30 seconds', async () => {
  const state = await apply({});
  // Not awaited, so that the second call comes while the first is still asking. It is dropped by
  // the flag, as the countdown is still 0.
  void state.getSms();
  await state.getSms();
  await wait(0);
  expect(state.codeButtonText).toBe('获取(30)s');
  await wait(29_000);
  expect(state.codeButtonText).toBe('获取(1)s');
  await state.getSms();
  await wait(1000);
  expect(state.codeButtonText).toBe('获取');
  // Three calls so far, one request: the second came during the first, the third with one second
  // left.
  expect(asked.filter(({ request }) => request === 'POST sms/user')).toHaveLength(1);

  await state.getSms();
  // Reading the message in another app stops the timers, not the clock.
  vi.setSystemTime(Date.now() + 60_000);
  // One tick after the clock has jumped by 60 seconds is enough, so the countdown has to go by the
  // time and not by the number of ticks.
  await wait(1000);
  expect(state.codeButtonText).toBe('获取');
});
