// The pictures, videos and voice of chats: picked or recorded, kept on the phone, sent and fetched. What a bubble
// needs to know of a file stands in its message's body.
import { md5 } from 'js-md5';
import { runInAction } from 'mobx';
import { Constant } from '../../../constant/constant';
import { ask } from '../../../http/ask';
import { DioManager } from '../../../http/dio_manager';
import { signedIn } from '../../../http/signed_in';
import { readDict } from '../../../model/codec';
import { FileInfo, type PrivateMessage } from '../../../model/private_message';
import { files } from '../../../platform/files';
import { compressPicture, firstFrame } from '../../../platform/media';
import { type Source, pickPicture, pickVideo } from '../../../platform/picture_picker';
import { reachForReading } from '../../../platform/relay';
import { type Recording, makeMp3 } from '../../../platform/voice_recorder';
import { randomId } from '../../../platform/random_id';
import { ToastUtil } from '../../../utils/toast_util';
import { readFileInfo } from './message_frames';
import type { MessageStore } from './message_store';
import { type ConversationKey, MessageType, isFileType } from './message_types';
import type { Outbox } from './outbox';

/** What a new message is made of. */
export interface ChatFile {
  type: number;
  info: FileInfo;
}

export const FOLDER = `${DioManager.getInstance().getPhoneLocalPath()}/Pictures`;
const MEGABYTE = 1024 * 1024;
const FETCHED_AT_ONCE = 3;

/** Null when the user picked none, or one that can't be sent, of which they are told. */
export async function pickChatPicture(source: Source): Promise<ChatFile | null> {
  const picked = await pickPicture(source);
  if (!picked || !mayBeSent(picked, Constant.imageSize, '图片')) return null;
  try {
    const { file, width, height } = await compressPicture(picked);
    return await localFile(MessageType.PICTURE, file, 'jpg', { width, height });
  } catch {
    ToastUtil.show('图片无法打开，请换一张');
    return null;
  }
}

export async function pickChatVideo(source: Source): Promise<ChatFile | null> {
  const picked = await pickVideo(source);
  if (!picked || !mayBeSent(picked, Constant.videoSize, '视频')) return null;
  const frame = await firstFrame(picked);
  const cover = frame ? await keep(frame.file, 'jpg').catch(() => '') : '';
  const extension = /\.(\w+)$/.exec(picked.name)?.[1] ?? 'mp4';
  const { width = null, height = null } = frame ?? {};
  return localFile(MessageType.VIDEO, picked, extension, { cover, width, height });
}

export async function chatVoice({ file, seconds }: Recording): Promise<ChatFile | null> {
  const length = Math.ceil(seconds);
  if (length <= 1) {
    ToastUtil.show('说话时间太短！');
    return null;
  }
  return localFile(MessageType.VOICE, file, file.type.includes('mp4') ? 'm4a' : 'webm', { length });
}

function mayBeSent(file: File, limit: number, name: string): boolean {
  if (limit === 0 || file.size <= limit) return true;
  const megabytes = limit / MEGABYTE;
  ToastUtil.show(`选择${name}不超过${Number.isInteger(megabytes) ? megabytes.toFixed(1) : megabytes}M`);
  return false;
}

async function localFile(
  type: number,
  file: Blob,
  extension: string,
  more: Partial<FileInfo>,
): Promise<ChatFile | null> {
  const path = await keep(file, extension).catch(() => '');
  if (!path) {
    ToastUtil.show('手机存储空间不足，无法发送');
    return null;
  }
  const info = FileInfo.create({
    url: path,
    localUrl: path,
    cover: '',
    localFile: true,
    rate: 1,
    length: 0,
    ...more,
  });
  return { type, info };
}

async function keep(file: Blob, extension: string): Promise<string> {
  const path = `${FOLDER}/${randomId()}.${extension}`;
  await files.write(path, file);
  return path;
}

/** Proves who asks for a file. Never to be shown or logged. */
const digest = () => md5(`${signedIn.id}${signedIn.token}`);

/** Of a picture, video or voice message: its path on this phone, or where it can be loaded from. */
export function chatFileAddress({ type, body }: PrivateMessage, { isGroup, id }: ConversationKey): string {
  const { url, localFile, localUrl } = readFileInfo({ body });
  if (localFile && localUrl) return localUrl;
  if (type === MessageType.PICTURE) return reachForReading(`${Constant.pictureUrl}${url}`);
  const query = new URLSearchParams({ auth: digest(), userId: signedIn.id });
  if (isGroup) query.set('roomId', id);
  query.set('path', url ?? '');
  return reachForReading(`${Constant.chatUploadUrl}download?${query}`);
}

export class ChatFiles {
  /**
   * By id, the messages whose file is on its way, or has found no room; a chat that was opened again has a new one for
   * the same file.
   */
  private readonly coming = new Map<string, PrivateMessage[]>();
  private readonly waiting: (() => Promise<void>)[] = [];
  private running = 0;

  constructor(
    private readonly store: MessageStore,
    private readonly outbox: Outbox,
  ) {}

  /** The message is shown, stored and in the outbox already. Whatever goes wrong, it stays and can be sent again. */
  async send(message: PrivateMessage, to: ConversationKey): Promise<void> {
    change([message], { rate: 0 });
    const form = await this.form(message, to);
    if (!form) {
      this.finish(message);
      this.outbox.fail(message, false);
      return;
    }
    const progress = (sent: number, all: number) => {
      if (message.type === MessageType.VIDEO && all > 0)
        change([message], { rate: Math.min(sent / all, 0.99) });
      if (sent >= all) this.outbox.markOut(message, true);
    };
    const address = reachForReading(`${Constant.chatUploadUrl}upload`);
    const sent = await ask.upload(address, form, measures, progress);
    if (sent.ok) {
      this.finish(message, sent.value);
      this.outbox.markTaken(message);
      return;
    }
    this.finish(message);
    if (sent.isLost) {
      this.outbox.markLost(message);
      return;
    }
    // Whoever has signed in since knows nothing of it.
    if (this.store.userId === signedIn.id) ToastUtil.show(sent.message);
    this.outbox.fail(message, false);
  }

  /** Brings the file of a message to this phone, unless it is here or on its way. */
  fetch(message: PrivateMessage, from: ConversationKey): void {
    const id = message.id ?? '';
    if (!isFileType(message.type) || readFileInfo(message).localFile) return;
    const underWay = this.coming.get(id);
    if (underWay) {
      underWay.push(message);
      return;
    }
    this.coming.set(id, [message]);
    this.waiting.push(() => this.download(id, from));
    void this.goOn();
  }

  private async goOn(): Promise<void> {
    if (this.running === FETCHED_AT_ONCE) return;
    const next = this.waiting.shift();
    if (!next) return;
    this.running += 1;
    // What could not be stored must not keep others from coming.
    await next().catch((fault: unknown) => console.error(fault));
    this.running -= 1;
    void this.goOn();
  }

  private async download(id: string, from: ConversationKey): Promise<void> {
    const messages = this.coming.get(id) ?? [];
    const [message] = messages;
    if (!message || this.store.userId !== signedIn.id) return;
    const { size } = readFileInfo(message);
    const progress = (received: number) => {
      const isShown = message.type === MessageType.VIDEO && size;
      if (isShown) change(messages, { localFile: true, rate: Math.min(received / size, 0.99) });
    };
    const file = await ask.download(chatFileAddress(message, from), progress);
    // It would be loaded in vain each time that the chat is opened.
    const hasNoRoom = file.ok && !file.value;
    if (!hasNoRoom) this.coming.delete(id);
    if (!file.ok || hasNoRoom) {
      change(messages, { localFile: null, rate: null });
      return;
    }
    change(messages, { localFile: true, rate: 1, localUrl: file.value });
    const isWanted = await this.store.setFile(id, String(message.body));
    if (!isWanted) await files.remove(file.value);
  }

  /** Null when the file is gone, or can't be made into what is sent. */
  private async form(message: PrivateMessage, to: ConversationKey): Promise<FormData | null> {
    const path = readFileInfo(message).localUrl ?? '';
    const file = await files.read(path).catch(() => null);
    const sent = file && message.type === MessageType.VOICE ? await makeMp3(file, signedIn.token) : file;
    if (!sent || this.store.userId !== signedIn.id) return null;
    const name = path.slice(path.lastIndexOf('/') + 1);
    const form = new FormData();
    form.append('uFile', sent, message.type === MessageType.VOICE ? name.replace(/\w+$/, 'mp3') : name);
    // The service makes the cover itself, of the same video.
    if (message.type === MessageType.VIDEO) form.append('cFile', sent, name);
    const fields = {
      auth: digest(),
      userId: signedIn.id,
      [to.isGroup ? 'roomId' : 'toUserId']: to.id,
      type: String((message.type ?? 0) - 1),
      time: String(this.outbox.secondOf(message)),
    };
    for (const [key, value] of Object.entries(fields)) form.append(key, value);
    return form;
  }

  /** Nothing moves any more. */
  private finish(message: PrivateMessage, more: Partial<FileInfo> = {}): void {
    change([message], { ...more, rate: 1 });
    void this.store.setFile(message.id ?? '', String(message.body));
  }
}

/** In the bubbles; what is stored is told apart. */
function change(messages: readonly PrivateMessage[], news: Partial<FileInfo>): void {
  runInAction(() => {
    for (const message of messages) {
      message.body = JSON.stringify(FileInfo.toJson({ ...readFileInfo(message), ...news }));
    }
  });
}

/** What the service found out about the file; nothing when it can't be read, since the file has arrived all the same. */
function measures(answer: unknown): Partial<FileInfo> {
  try {
    const { width, height } = FileInfo.fromJson(readDict(answer));
    return { width, height };
  } catch {
    return {};
  }
}
