import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Constant } from '../../../constant/constant';
import type { Answer } from '../../../http/ask';
import { DioManager } from '../../../http/dio_manager';
import { signedIn } from '../../../http/signed_in';
import { FileInfo, PrivateMessage } from '../../../model/private_message';
import { UserInfo } from '../../../model/user_info';
import { files } from '../../../platform/files';
import { openMemoryDatabase } from '../../../platform/memory_database_for_test';
import { SpUtil } from '../../../platform/sp_util';
import { NETWORK_ERROR, type Progress } from '../../../platform/transport';
import { toasts } from '../../../utils/toast_util';
import { ChatFiles, chatFileAddress, chatVoice, pickChatPicture } from './chat_files';
import { readFileInfo } from './message_frames';
import { MessageStore } from './message_store';
import { schema } from './message_tables';
import { Outbox } from './outbox';

const picked = vi.hoisted(() => ({ file: null as File | null }));
const kept = vi.hoisted(() => new Map<string, Blob>());
vi.mock('../../../platform/picture_picker', () => ({ pickPicture: async () => picked.file }));
vi.mock('../../../platform/files', () => ({
  files: {
    read: async (path: string) => kept.get(path) ?? null,
    write: async (path: string, file: Blob) => void kept.set(path, file),
  },
}));
vi.mock('../../../platform/media', () => ({
  compressPicture: async (file: Blob) => ({ file, width: 4, height: 3 }),
}));
vi.stubGlobal('location', { origin: 'http://app', protocol: 'http:', host: 'app' });

const partner = { isGroup: false, id: '7' };
let store: MessageStore;
let outbox: Outbox;
let chatFiles: ChatFiles;

beforeEach(async () => {
  await SpUtil.getInstance();
  signedIn.save(UserInfo.create({ id: 'me', token: 'secret' }));
  store = new MessageStore(await openMemoryDatabase(schema), 'me');
  outbox = new Outbox(store);
  chatFiles = new ChatFiles(store, outbox);
  kept.set('/a.mp4', new Blob(['video']));
});
afterEach(() => {
  outbox.end();
  toasts.hide();
  vi.restoreAllMocks();
});

async function ownVideo() {
  const info = FileInfo.create({ localUrl: '/a.mp4', localFile: true, rate: 1 });
  const body = JSON.stringify(FileInfo.toJson(info));
  const message = PrivateMessage.create({
    id: 't1',
    userId: '7',
    self: 1,
    type: 3,
    time: 5,
    isChat: 0,
    body,
  });
  await store.addOwn(message, outbox.add(message));
  return message;
}

it.each([
  ['taken', { ok: true, value: '{"width":8,"height":6}' }, 3, ''],
  ['taken with an unreadable answer', { ok: true, value: 'ok' }, 3, ''],
  ['lost on the way', { ok: false, message: NETWORK_ERROR, isLost: true }, 4, ''],
  ['refused', { ok: false, message: '服务器忙' }, 4, '服务器忙'],
] satisfies [string, Answer<unknown>, number | null, string][])(
  'a file that is %s',
  async (_name, outcome, isChat, toast) => {
    const message = await ownVideo();
    const upload = vi.spyOn(DioManager.prototype, 'fileMap').mockResolvedValue(outcome);
    await chatFiles.send(message, partner);
    const sent = upload.mock.calls[0]![1];
    expect(sent instanceof FormData && [...sent.keys()]).toEqual([
      'uFile',
      'cFile',
      'auth',
      'userId',
      'toUserId',
      'type',
      'time',
    ]);
    expect([message.isChat, toasts.message]).toEqual([isChat, toast]);
    const [stored] = (await store.page(partner)).messages;
    expect(stored).toMatchObject({ id: 't1', isChat, body: message.body });
    expect(readFileInfo(message).rate).toBe(1);
  },
);

it('shows how far a video is, and confirms it under its one id', async () => {
  const message = await ownVideo();
  let progress: Progress = () => {};
  let answer: (outcome: Answer<unknown>) => void = () => {};
  vi.spyOn(DioManager.prototype, 'fileMap').mockImplementation((_url, _form, report) => {
    progress = report!;
    return new Promise((resolve) => (answer = resolve));
  });
  const sent = chatFiles.send(message, partner);
  await vi.waitFor(() => expect(progress.length).toBeGreaterThan(0));
  progress(100, 400);
  expect(readFileInfo(message).rate).toBe(0.25);
  progress(400, 400);
  outbox.confirm('s1', outbox.secondOf(message) ?? 0);
  answer({ ok: true, value: '{"width":8,"height":6}' });
  await sent;
  const { messages } = await store.page(partner);
  expect(messages.map(({ id, isChat }) => [id, isChat])).toEqual([['s1', null]]);
  expect(readFileInfo(messages[0]!)).toMatchObject({ width: 8, rate: 1 });
});

it('says of no upload that it has failed while the service may still confirm it', async () => {
  outbox = new Outbox(store, 50);
  chatFiles = new ChatFiles(store, outbox);
  const message = await ownVideo();
  vi.spyOn(DioManager.prototype, 'fileMap').mockImplementation(async (_url, _form, report) => {
    report?.(400, 400);
    await new Promise((resolve) => setTimeout(resolve, 200));
    expect(message.isChat).toBe(0);
    return { ok: false, message: NETWORK_ERROR, isLost: true };
  });
  await chatFiles.send(message, partner);
  expect(message.isChat).toBe(0);
  await vi.waitFor(() => expect(message.isChat).toBe(4));
  outbox.confirm('s1', outbox.secondOf(message) ?? 0);
  expect(message.isChat).toBeNull();
});

it('fetches a file once, and leaves it as it was when that fails', async () => {
  const body = '{"url":"video/b.mp4","size":200}';
  const message = PrivateMessage.create({ id: 'a', userId: '7', type: 3, time: 1, body });
  await store.addReceived([message]);
  const outcomes: Answer<string>[] = [
    { ok: false, message: NETWORK_ERROR },
    { ok: true, value: '/b.mp4' },
  ];
  const download = vi
    .spyOn(DioManager.prototype, 'downloadFile')
    .mockImplementation(async (_url, progress) => {
      progress?.(50, 999);
      expect(readFileInfo(message)).toMatchObject({ localFile: true, rate: 0.25 });
      return outcomes.shift()!;
    });
  chatFiles.fetch(message, partner);
  chatFiles.fetch(message, partner);
  await vi.waitFor(() => expect(readFileInfo(message)).toMatchObject({ localFile: null, rate: null }));
  chatFiles.fetch(message, partner);
  await vi.waitFor(() =>
    expect(readFileInfo(message)).toMatchObject({ localFile: true, localUrl: '/b.mp4' }),
  );
  chatFiles.fetch(message, partner);
  expect(download).toHaveBeenCalledTimes(2);
  const [stored] = (await store.page(partner)).messages;
  expect(readFileInfo(stored!).localUrl).toBe('/b.mp4');
});

it('loads what the phone has no room for once, and what the network has lost again', async () => {
  const message = PrivateMessage.create({ id: 'a', type: 4, body: '{"url":"b.mp3"}' });
  const outcomes: Answer<string>[] = [
    { ok: false, message: NETWORK_ERROR },
    { ok: true, value: '' },
  ];
  const download = vi
    .spyOn(DioManager.prototype, 'downloadFile')
    .mockImplementation(async () => outcomes.shift() ?? { ok: true, value: '/b.mp3' });
  for (const times of [1, 2, 2]) {
    chatFiles.fetch(message, partner);
    await new Promise((resolve) => setTimeout(resolve));
    expect(download).toHaveBeenCalledTimes(times);
  }
});

it('goes on fetching when the phone has no room for what it learned of a file', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  vi.spyOn(store, 'setFile').mockRejectedValue(new Error('full'));
  const download = vi
    .spyOn(DioManager.prototype, 'downloadFile')
    .mockResolvedValue({ ok: true, value: '/b.mp4' });
  for (const id of ['a', 'b', 'c', 'd']) {
    chatFiles.fetch(PrivateMessage.create({ id, type: 3, body: '{"url":"b.mp4"}' }), partner);
  }
  await vi.waitFor(() => expect(download).toHaveBeenCalledTimes(4));
});

it('says so when there is no room for a recording', async () => {
  vi.spyOn(files, 'write').mockRejectedValue(new Error('full'));
  expect(await chatVoice({ file: new Blob(['voice']), seconds: 3 })).toBeNull();
  expect(toasts.message).toBe('手机存储空间不足，无法发送');
});

it('refuses what is larger than the service takes', async () => {
  picked.file = new File(['12345'], 'a.png');
  Constant.imageSize = 5;
  expect((await pickChatPicture('gallery'))?.info).toMatchObject({ width: 4, localFile: true });
  Constant.imageSize = 4;
  expect(await pickChatPicture('gallery')).toBeNull();
  Constant.imageSize = 0;
  expect(await pickChatPicture('gallery')).not.toBeNull();
  picked.file = null;
  expect(await pickChatPicture('gallery')).toBeNull();
});

it('names a path in an address so that nothing else can be said with it', () => {
  Constant.chatUploadUrl = 'https://files.test/';
  const message = PrivateMessage.create({ type: 4, body: '{"url":"a b&userId=8.mp3"}' });
  const address = new URL(chatFileAddress(message, { isGroup: true, id: '9' }));
  expect(address.pathname).toBe('/relay/https/files.test/download');
  expect(Object.fromEntries(address.searchParams)).toMatchObject({
    userId: 'me',
    roomId: '9',
    path: 'a b&userId=8.mp3',
  });
});
