// The sheet in which a viewer picks the TV that is to show the room.
import { clsx } from 'clsx';
import { makeAutoObservable, runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import type { AnchorEntity } from '../../../model/anchor_entity';
import { type Receiver, casting, isSameReceiver } from '../../../platform/casting';
import { network } from '../../../platform/network';
import { usePageState } from '../../../routers/page_context';
import { ownPicture } from '../../../utils/pictures';
import { ToastUtil } from '../../../utils/toast_util';
import { SheetFrame, SheetHeader, SheetTitle } from '../../../widget/dialogs/sheet_frame';

const ROW = 50;
const MOST_ROWS = 6;

export class ScreenProjectionState {
  readonly wifiName = network.wifiName() ?? '请确保手机与TV接入同一WIFI下';
  /** All that were found while the sheet is open, in order of discovery. */
  receivers: Receiver[] = [];
  connecting: Receiver | null = null;
  isSearching = false;
  #isOpen = true;
  #endSearch = () => {};
  readonly #anchorEntity: AnchorEntity;

  constructor(anchorEntity: AnchorEntity) {
    this.#anchorEntity = anchorEntity;
    makeAutoObservable(this, { wifiName: false }, { autoBind: true });
  }

  /** The TV that is being connected, or that shows this room. */
  get selected(): Receiver | undefined {
    const { running } = casting;
    const shown = running?.roomId === this.#anchorEntity.id ? running : null;
    return this.receivers.find((receiver) => isSameReceiver(receiver, this.connecting ?? shown));
  }

  initState(): void {
    this.search();
  }

  /** The cast goes on. */
  dispose(): void {
    this.#isOpen = false;
    this.#endSearch();
  }

  search(): void {
    this.#endSearch();
    this.isSearching = true;
    this.#endSearch = casting.search(this.add, this.rest);
  }

  statusOf(receiver: Receiver): string {
    if (receiver !== this.selected) return '未连接';
    return this.connecting ? '连接中...' : '已连接';
  }

  async choose(receiver: Receiver): Promise<void> {
    if (receiver === this.selected) return;
    this.connecting = receiver;
    const isPlaying = await casting.play(receiver, this.#anchorEntity.id, this.wifiName);
    if (this.connecting !== receiver) return;
    runInAction(() => (this.connecting = null));
    if (!isPlaying && this.#isOpen) ToastUtil.show('投屏失败，请重试');
  }

  private add(found: Receiver): void {
    if (!this.receivers.some((receiver) => isSameReceiver(receiver, found))) this.receivers.push(found);
  }

  private rest(): void {
    this.isSearching = false;
  }
}

export const ScreenProjectionWidget = observer(function ScreenProjectionWidget(props: {
  anchorEntity: AnchorEntity;
}) {
  const state = usePageState(() => new ScreenProjectionState(props.anchorEntity));
  const { receivers, isSearching } = state;
  return (
    <SheetFrame label="投屏" isBlack={false}>
      <SheetHeader>
        <SheetTitle icon="live_Horizontal/icon_TV2">请选择投屏设备</SheetTitle>
        <button className="pressable -mr-12 p-12" aria-label="重新搜索" onClick={state.search}>
          <img
            src={ownPicture('live_Horizontal/icon_refresh')}
            alt=""
            className={clsx('size-20', isSearching && 'animate-spin')}
          />
        </button>
      </SheetHeader>
      <p className="h-26 shrink-0 pt-6 text-center text-12 text-mist">{state.wifiName}</p>
      <ul
        className="min-h-0 overflow-y-auto overscroll-contain transition-[height] duration-200"
        style={{ height: ROW * Math.min(receivers.length, MOST_ROWS) }}
      >
        {receivers.map((receiver) => (
          <ReceiverRow key={`${receiver.ip} ${receiver.name}`} receiver={receiver} state={state} />
        ))}
      </ul>
      <div className="h-8 shrink-0 bg-paper" />
      <div className="h-91 shrink-0 px-12 pt-9 text-12 leading-20 text-mist">
        <h3 className="mb-4 flex items-center gap-4 text-ink">
          为什么投屏失败？
          <img src={ownPicture('live_Horizontal/icon_question')} alt="" className="size-14" />
        </h3>
        <p>1.可能是电视、盒子与手机没有连接同一个WIFI</p>
        <p>2.机型老旧，不支持投屏功能</p>
      </div>
    </SheetFrame>
  );
});

const ReceiverRow = observer(function ReceiverRow(props: {
  receiver: Receiver;
  state: ScreenProjectionState;
}) {
  const { receiver, state } = props;
  const status = state.statusOf(receiver);
  return (
    <li>
      <button
        className="pressable flex h-50 w-full items-center gap-12 border-b-[0.5px] border-line px-12 text-left"
        onClick={() => void state.choose(receiver)}
      >
        <span className="min-w-0 grow truncate">{receiver.name}</span>
        <span
          className={clsx(
            'shrink-0 text-12',
            status === '已连接' ? 'font-semibold text-[#f5882d]' : 'text-mist',
          )}
        >
          {status}
        </span>
      </button>
    </li>
  );
});
