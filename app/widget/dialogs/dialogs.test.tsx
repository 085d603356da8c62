// @vitest-environment jsdom
// When the shared dialogs close, and when they call back, on the real page stack.
import { runInAction } from 'mobx';
import { type ReactElement, act } from 'react';
import { type Root, createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { signedIn } from '../../http/signed_in';
import { VerisonInfo, isNewerRelease } from '../../model/config';
import { UserInfo } from '../../model/user_info';
import { device } from '../../platform/device';
import { SpUtil } from '../../platform/sp_util';
import { lazyPage } from '../../routers/lazy_page';
import { CustomRoute, FunctionUtil, TRANSITION, pageStack, showSheet } from '../../routers/page_stack';
import { PageStackView } from '../../routers/page_stack_view';
import { toasts } from '../../utils/toast_util';
import { AddTagsDialog } from './add_tags_dialog';
import { ListDialogWidget } from './list_dialog_widget';
import { ModifyValueDialog } from './modify_value_dialog';
import { ShowConfirmDialog } from './show_confirm_dialog';
import { UpdateDialog } from './update_dialog';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');

const Page = Object.assign(() => <p>page</p>, { isPublic: true });
const Opener = () => <button>opener</button>;
let root: Root;

beforeEach(() => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  vi.useFakeTimers();
  const place = document.createElement('div');
  document.body.replaceChildren(place);
  root = createRoot(place);
  act(() => {
    pageStack.push(CustomRoute(Page, {}));
    root.render(<PageStackView />);
  });
});

afterEach(() => {
  act(() => root.unmount());
  runInAction(() => pageStack.entries.clear());
  vi.restoreAllMocks();
  vi.useRealTimers();
});

const names = () =>
  pageStack.entries.filter((entry) => !entry.isClosing).map(({ route }) => route.element.type);

function find(selector: string, text = ''): HTMLElement {
  const all = [...document.querySelectorAll<HTMLElement>(selector)];
  const found = all.find((element) => element.textContent === text);
  if (!found) throw new Error(`no ${selector} ${text}`);
  return found;
}

const tap = (text: string) => act(async () => find('button', text).click());

async function type(text: string) {
  const input = document.querySelector('input');
  if (!input) throw new Error('no field');
  await act(async () => {
    Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(input, text);
    input.dispatchEvent(new Event('input', { bubbles: true }));
  });
}

test('a question is put to nobody else than who was signed in', async () => {
  await SpUtil.getInstance();
  signedIn.save(UserInfo.create({ id: 'ann' }));
  act(
    () =>
      void FunctionUtil.popDialog(ShowConfirmDialog, { content: '兑换？', items: ['确认'], onTap: vi.fn() }),
  );
  act(() => signedIn.save(UserInfo.create({ id: 'bob' })));
  expect(names()).toEqual([Page]);
});

test('a confirmation calls back once and closes itself, not the page that the callback opened', async () => {
  const onTap = vi.fn(() => void pageStack.push(CustomRoute(Page, {})));
  act(
    () =>
      void FunctionUtil.popDialog(ShowConfirmDialog, { content: '删除？', items: ['确认', '取消'], onTap }),
  );
  const button = find('button', '取消');
  await act(async () => {
    button.click();
    button.click();
  });
  expect(onTap.mock.calls).toEqual([[1]]);
  expect(names()).toEqual([Page, Page]);
});

test.each([
  ['goes back to what opened it', () => {}, 'opener'],
  ['stays away from a page that was covered', () => void pageStack.push(CustomRoute(Page, {})), ''],
])('the focus that a dialog took %s', (_, onTap, focused) => {
  act(() => void pageStack.push(CustomRoute(Opener, {})));
  find('button', 'opener').focus();
  act(() => void FunctionUtil.popDialog(ShowConfirmDialog, { content: '删除？', items: ['确认'], onTap }));
  expect(document.activeElement?.textContent).toContain('删除？');
  act(() => find('button', '确认').click());
  act(() => void vi.advanceTimersByTime(TRANSITION));
  const { activeElement } = document;
  expect(activeElement === document.body ? '' : activeElement?.textContent).toBe(focused);
});

test('a sheet whose code comes late takes the focus too; a dialog in its place gives it back', async () => {
  let arrive = (_sheet: () => ReactElement) => {};
  const Late = lazyPage(() => new Promise<() => ReactElement>((resolve) => (arrive = resolve)));
  act(() => void pageStack.push(CustomRoute(Opener, {})));
  find('button', 'opener').focus();
  const sheet = await act(async () => showSheet(Late, {}));
  await act(() => vi.advanceTimersByTimeAsync(TRANSITION));
  expect(document.activeElement).toBe(document.body);
  await act(async () => arrive(() => <section>late</section>));
  expect(document.activeElement?.textContent).toBe('late');
  act(() => {
    sheet.close();
    FunctionUtil.popDialog(ShowConfirmDialog, { content: '删除？', items: ['确认'], onTap: vi.fn() });
  });
  await act(() => vi.advanceTimersByTimeAsync(TRANSITION));
  expect(document.activeElement?.textContent).toContain('删除？');
  act(() => find('button', '确认').click());
  expect(document.activeElement?.textContent).toBe('opener');
});

test.each([
  [true, [Page, UpdateDialog]],
  [false, [Page]],
])('Back leaves an update whose force is %s', async (force, left) => {
  const release = VerisonInfo.create({ version: 2, force });
  act(() => void FunctionUtil.popDialog(UpdateDialog, { release }));
  act(() => void pageStack.back());
  expect(names()).toEqual(left);
});

test('a necessary release that is to be had elsewhere lets its user in, now and later', async () => {
  const opened = vi.spyOn(window, 'open').mockReturnValue(window);
  const release = VerisonInfo.create({ version: 58, force: true, url: 'https://releases.test/' });
  act(() => void FunctionUtil.popDialog(UpdateDialog, { release }));
  await tap('立即更新');
  expect(opened).toHaveBeenCalledWith('https://releases.test/', '_blank');
  expect([names(), isNewerRelease(release, device.buildNumber)]).toEqual([[Page], false]);
});

test('a list sheet is closed when it calls back; cancelling calls nobody', async () => {
  const seen: unknown[] = [];
  const onItemClick = (index: number) => seen.push(index, names());
  const open = () =>
    act(() => void showSheet(ListDialogWidget, { list: ['私信', '加入黑名单'], onItemClick }));
  open();
  await tap('取消');
  expect(seen).toEqual([]);
  await act(() => vi.runAllTimersAsync());
  open();
  await tap('加入黑名单');
  expect(seen).toEqual([1, [Page]]);
});

test('a value is handed back trimmed; blanks alone, or a refusal, keep the dialog and its text', async () => {
  const value = vi.fn();
  act(() => void FunctionUtil.popDialog(ModifyValueDialog, { title: '群备注修改', hint: '', value }));
  await type('   ');
  await tap('保存');
  expect(toasts.message).toBe('内容不能为空');
  expect(names()).toEqual([Page, ModifyValueDialog]);
  value.mockResolvedValueOnce(false);
  await type(' 一 二 ');
  await tap('保存');
  expect(names()).toEqual([Page, ModifyValueDialog]);
  expect(document.querySelector('input')?.value).toBe(' 一 二 ');
  await tap('保存');
  expect(value.mock.calls).toEqual([['一 二'], ['一 二']]);
  expect(names()).toEqual([Page]);
});

test('a tag is saved once; a failure keeps the dialog and its text', async () => {
  let answer: (isAdded: boolean) => void = () => {};
  const addTag = vi.fn((_tag: string) => new Promise<boolean>((resolve) => (answer = resolve)));
  act(() => void FunctionUtil.popDialog(AddTagsDialog, { room: { tags: ['x', 'y'], addTag } }));

  await type('a,b');
  await tap('保存');
  expect(addTag).not.toHaveBeenCalled();

  await type(' c ');
  await tap('保存');
  await tap('保存');
  expect(addTag.mock.calls).toEqual([['c']]);
  await act(async () => answer(false));
  expect(names()).toEqual([Page, AddTagsDialog]);
  expect(document.querySelector('input')?.value).toBe(' c ');

  await tap('保存');
  // Who writes on has the next one in hand.
  await type(' c d');
  await act(async () => answer(true));
  expect(names()).toEqual([Page, AddTagsDialog]);

  await tap('保存');
  await act(async () => answer(true));
  expect(names()).toEqual([Page]);
});
