// The signed-in anchor's own room. Each change is stored at once; the record has what the backend has accepted.
import { isObservable, makeAutoObservable, observable, runInAction } from 'mobx';
import { type Answer, ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { PictureKind, uploadPicture } from '../../http/upload_picture';
import { AnchorEntity } from '../../model/anchor_entity';
import { leftOut } from '../../model/codec';
import { RoomType } from '../../model/config';
import { compressPicture } from '../../platform/media';
import { SpUtil } from '../../platform/sp_util';
import { carryOut } from '../../utils/carry_out';
import { Queue } from '../../utils/queue';
import { ToastUtil } from '../../utils/toast_util';
import { TAG_SEPARATOR } from '../../widget/dialogs/add_tags_dialog';

const MOST_TAGS = 10;

export class OwnRoom {
  /** The object stays the same. Until it is loaded, it is an anchor's who hasn't set anything up yet. */
  readonly anchorEntity: AnchorEntity;
  readonly types = (SpUtil.getObjectList('roomType') ?? []).map(RoomType.fromJson);
  isLoaded = false;
  /** As it stands in the field. */
  title = usualTitle();
  #isTitleTyped = false;
  #untold: ReadonlySet<string> = new Set();
  readonly #changes: Queue;

  /** Of a record that other pages show too, it changes the fields. */
  constructor(anchorEntity = AnchorEntity.create({ id: signedIn.id, chatState: true })) {
    const shared = sharedBy(anchorEntity);
    this.anchorEntity = shared.room;
    this.#changes = shared.changes;
    makeAutoObservable(this, { anchorEntity: false, types: false }, { autoBind: true });
  }

  get typeNames(): string[] {
    return this.types.map(({ name }) => name ?? '');
  }

  /** Its place among the types, -1 for none of them. */
  get typeIndex(): number {
    return this.types.findIndex(({ id }) => id === this.anchorEntity.roomTypeId);
  }

  get tags(): string[] {
    return this.anchorEntity.tags.split(TAG_SEPARATOR).filter(Boolean);
  }

  /** True once it is there, with all that was changed before. Quiet where nobody has asked for it. */
  load(isQuiet = false): Promise<boolean> {
    // In its turn: what was typed meanwhile is newer than this answer.
    return this.#changes.add(async () => {
      if (this.isLoaded) return true;
      const room = await ask.get(ServiceUrl.GET_ROOM, { roomId: signedIn.id }, AnchorEntity.fromJson);
      if (room.ok) this.take(room.value);
      else if (!isQuiet) ToastUtil.show(room.message);
      return room.ok;
    });
  }

  /** An empty title is stored as the usual one, and nothing that an input method still works on. */
  changeTitle(title: string, isComposing = false): void {
    this.title = title;
    this.#isTitleTyped = true;
    if (isComposing) return;
    // In order: else an older title might be the one that stays. What was typed on meanwhile comes after it.
    void this.#changes.add(async () => title === this.title && this.storeTitle());
  }

  /** True once the room is loaded and has the title that stands in the field. */
  async prepare(): Promise<boolean> {
    if (!(await this.load())) return false;
    return this.#changes.add(async () => {
      const isStored = !this.#isTitleTyped || this.titleToStore === this.anchorEntity.name;
      return isStored || this.storeTitle();
    });
  }

  async chooseType(index: number): Promise<boolean> {
    const roomTypeId = this.types[index]?.id;
    if (!roomTypeId) return false;
    // In order: else the repeat of an earlier one might be what stays.
    return this.#changes.add(() => this.change(ServiceUrl.DO_ROOM_TYPE, { roomTypeId }));
  }

  /** What the backend doesn't say may well be there. */
  lacks(field: 'name' | 'cover'): boolean {
    return this.anchorEntity[field] === '' && !this.#untold.has(field);
  }

  /** Lets viewers chat, or mutes them all. */
  async toggleChat(): Promise<void> {
    const chatState = !this.anchorEntity.chatState;
    const isDone = await this.change(ServiceUrl.DO_ROOM_CHATSTATE, { chatState });
    // The button tells what holds, and reads like what it does.
    if (isDone) ToastUtil.show(chatState ? '已允许观众发言' : '已全场禁言，观众不能发言');
  }

  async changeCover(picture: Blob): Promise<void> {
    await carryOut(this.saveCover(picture), () => {});
  }

  /** As it was picked, at the size of an upload. */
  async changeCoverUncut(picked: Blob): Promise<void> {
    const { file } = await compressPicture(picked).catch(() => ({ file: null }));
    if (file) await this.changeCover(file);
    else ToastUtil.show('图片无法打开，请换一张');
  }

  /** The user is told when there is none. */
  hasRoomForTag(): boolean {
    const hasRoom = this.tags.length < MOST_TAGS;
    if (!hasRoom) ToastUtil.show('标签最多保存10个');
    return hasRoom;
  }

  async addTag(tag: string): Promise<boolean> {
    // In order: each request holds what the one before has left.
    const isAdded = await this.#changes.add(
      async () => this.hasRoomForTag() && this.storeTags([...this.tags, tag].join(TAG_SEPARATOR)),
    );
    if (isAdded) ToastUtil.show('添加标签成功~');
    return isAdded;
  }

  async removeTag(tag: string): Promise<void> {
    const isRemoved = await this.#changes.add(async () => {
      const place = this.tags.indexOf(tag);
      if (place < 0) return false;
      return this.storeTags(
        this.tags
          .toSpliced(place, 1)
          .map((each) => each + TAG_SEPARATOR)
          .join(''),
      );
    });
    if (isRemoved) ToastUtil.show('删除标签成功~');
  }

  /** Stored elsewhere. */
  takeNotice(notice: string): void {
    this.anchorEntity.notice = notice;
  }

  private get titleToStore(): string {
    return this.title.trim() ? this.title : usualTitle();
  }

  private storeTitle(): Promise<boolean> {
    return this.change(ServiceUrl.DO_ROOM_NAME, { name: this.titleToStore });
  }

  private storeTags(tags: string): Promise<boolean> {
    return this.change(ServiceUrl.DO_ROOM_TAGS, { tags });
  }

  private async saveCover(picture: Blob): Promise<Answer<unknown>> {
    const uploaded = await uploadPicture(picture, PictureKind.ROOM_COVER);
    if (!uploaded.ok) return uploaded;
    return this.store(ServiceUrl.GET_ROOM, { cover: uploaded.value });
  }

  private take(room: AnchorEntity): void {
    Object.assign(this.anchorEntity, room);
    this.#untold = leftOut(room);
    if (!this.#isTitleTyped) this.title = room.name;
    this.isLoaded = true;
  }

  private async change(url: string, fields: Partial<AnchorEntity>): Promise<boolean> {
    const stored = await this.store(url, fields);
    if (!stored.ok) ToastUtil.show(stored.message);
    return stored.ok;
  }

  private async store(url: string, fields: Partial<AnchorEntity>): Promise<Answer<unknown>> {
    const stored = await ask.put(url, { id: this.anchorEntity.id, ...fields });
    if (stored.ok) runInAction(() => Object.assign(this.anchorEntity, fields));
    return stored;
  }
}

const usualTitle = () => `${signedIn.user?.username}正在直播中`;

interface Shared {
  room: AnchorEntity;
  changes: Queue;
}

/** By the room's id: its pages change it in turn. */
const sharedRooms = new Map<string, Shared>();

/** While a change is under way, a page that opens has an older copy than the one that it changes. */
function sharedBy(copy: AnchorEntity): Shared {
  const shared = sharedRooms.get(copy.id);
  if (shared && !shared.changes.isIdle) return shared;
  const room = isObservable(copy) ? copy : observable(copy);
  const fresh = { room, changes: shared?.changes ?? new Queue() };
  sharedRooms.set(copy.id, fresh);
  return fresh;
}
