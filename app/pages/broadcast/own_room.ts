// The signed-in anchor's own room. Each change is stored at once; the record has what the backend has accepted.
import { isObservable, makeAutoObservable, observable, runInAction } from 'mobx';
import { type Answer, ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { PictureKind, uploadPicture } from '../../http/upload_picture';
import { AnchorEntity } from '../../model/anchor_entity';
import { RoomType } from '../../model/config';
import { compressPicture } from '../../platform/media';
import { SpUtil } from '../../platform/sp_util';
import { carryOut } from '../../utils/carry_out';
import { Queue } from '../../utils/queue';
import { ToastUtil } from '../../utils/toast_util';

export class OwnRoom {
  /** The object stays the same. Until it is loaded, it is an anchor's who hasn't set anything up yet. */
  readonly anchorEntity: AnchorEntity;
  readonly types = (SpUtil.getObjectList('roomType') ?? []).map(RoomType.fromJson);
  isLoaded = false;
  /** As it stands in the field. */
  title = usualTitle();
  #isTitleTyped = false;
  readonly #changes = new Queue();

  /** Of a record that other pages show too, it changes the fields. */
  constructor(anchorEntity = AnchorEntity.create({ id: signedIn.id, chatState: true })) {
    this.anchorEntity = isObservable(anchorEntity) ? anchorEntity : observable(anchorEntity);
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
    return this.anchorEntity.tags.split(',').filter(Boolean);
  }

  /** True once it is there, with all that was changed before. */
  load(): Promise<boolean> {
    // In its turn: what was typed meanwhile is newer than this answer.
    return this.#changes.add(async () => {
      if (this.isLoaded) return true;
      const room = await ask.get(ServiceUrl.GET_ROOM, { roomId: signedIn.id }, AnchorEntity.fromJson);
      if (!room.ok) ToastUtil.show(room.message);
      else this.take(room.value);
      return room.ok;
    });
  }

  /** An empty title is stored as the usual one, and nothing that an input method still works on. */
  changeTitle(title: string, isComposing = false): void {
    this.title = title;
    this.#isTitleTyped = true;
    if (isComposing) return;
    const name = title.trim() ? title : usualTitle();
    // In order: else an older title might be the one that stays.
    void this.#changes.add(() => this.change(ServiceUrl.DO_ROOM_NAME, { name }));
  }

  async chooseType(index: number): Promise<boolean> {
    const roomTypeId = this.types[index]?.id;
    if (!roomTypeId) return false;
    // In order: else the repeat of an earlier one might be what stays.
    return this.#changes.add(() => this.change(ServiceUrl.DO_ROOM_TYPE, { roomTypeId }));
  }

  /** Lets viewers chat, or mutes them all. */
  async toggleChat(): Promise<void> {
    await this.change(ServiceUrl.DO_ROOM_CHATSTATE, { chatState: !this.anchorEntity.chatState });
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

  async removeTag(tag: string): Promise<void> {
    // In order: each request holds what the one before has left.
    const isRemoved = await this.#changes.add(async () => {
      const place = this.tags.indexOf(tag);
      if (place < 0) return false;
      return this.change(ServiceUrl.DO_ROOM_TAGS, { tags: written(this.tags.toSpliced(place, 1)) });
    });
    if (isRemoved) ToastUtil.show('删除标签成功~');
  }

  /** Resolves when all that was changed is stored, or refused. */
  settled(): Promise<void> {
    return this.#changes.add(async () => {});
  }

  /** Stored by the dialog that has asked for it. */
  takeTag(tag: string): void {
    this.anchorEntity.tags = written([...this.tags, tag]);
  }

  /** Stored elsewhere. */
  takeNotice(notice: string): void {
    this.anchorEntity.notice = notice;
  }

  private async saveCover(picture: Blob): Promise<Answer<unknown>> {
    const uploaded = await uploadPicture(picture, PictureKind.ROOM_COVER);
    if (!uploaded.ok) return uploaded;
    return this.store(ServiceUrl.GET_ROOM, { cover: uploaded.value });
  }

  private take(room: AnchorEntity): void {
    Object.assign(this.anchorEntity, room);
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

const written = (tags: readonly string[]) => tags.map((tag) => `${tag},`).join('');
