// The cover of a video: one of its frames, or a picture that the phone has.
import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useCarousel } from '../../../widget/bars/carousel';
import { reachForReading } from '../../../platform/relay';
import { pickPicture } from '../../../platform/picture_picker';
import { type Answer, NETWORK_ERROR, send } from '../../../platform/transport';
import { usePage, usePageState } from '../../../routers/page_context';
import { Loaded } from '../../../utils/loaded';
import { ownPicture } from '../../../utils/pictures';
import { getMP4Str } from '../../../utils/video_address';
import { MyAppBar } from '../../../widget/bars/my_app_bar';
import { ButtonDefault } from '../../../widget/buttons/button_default';
import { LoadedView } from '../../../widget/lists/loaded_view';
import { BlobImage } from '../../../widget/pictures/blob_image';
import { cutFrames, toBlob } from './clips';
import type { ClipSource } from './looping_player';

export interface SelectCoverProps {
  source: ClipSource;
  onFrame: (frame: Blob) => void;
  /** Not examined yet. */
  onPicture: (picture: File) => void;
}

class MyCreateSelectCoverController {
  selectCover = 0;
  picked: File | null = null;
  readonly frames: Loaded<string[]>;

  constructor(source: ClipSource) {
    this.frames = new Loaded(() => framesOf(source));
    makeAutoObservable(this, { frames: false, picked: observableRef }, { autoBind: true });
  }

  get frame(): string | undefined {
    return this.frames.value?.[this.selectCover];
  }

  initState(): void {
    void this.frames.load();
  }

  /** The frame counts again, whatever was picked before. */
  showFrame(index: number): void {
    this.picked = null;
    this.selectCover = index;
  }

  async pick(): Promise<void> {
    const picture = await pickPicture('gallery');
    if (picture) runInAction(() => (this.picked = picture));
  }
}

async function framesOf(source: ClipSource): Promise<Answer<string[]>> {
  if (typeof source !== 'string') return cutFrames(source);
  const url = reachForReading(await getMP4Str(source));
  const clip = await send({ method: 'GET', url, headers: {}, progress: () => {} });
  return clip?.status === 200 ? cutFrames(clip.body) : { ok: false, message: NETWORK_ERROR };
}

export const MyCreateSelectCoverPage = observer(function MyCreateSelectCoverPage({
  source,
  onFrame,
  onPicture,
}: SelectCoverProps) {
  const page = usePage();
  const state = usePageState(() => new MyCreateSelectCoverController(source));
  const { picked, frame } = state;

  async function confirm() {
    page.close();
    if (picked) onPicture(picked);
    else if (frame) onFrame(await toBlob(frame));
  }

  return (
    <div className="flex h-full flex-col bg-white">
      <MyAppBar title="封面" />
      <div className="no-scrollbar min-h-0 grow overflow-y-auto">
        <div className="h-[4.21rem] bg-black *:size-full *:object-contain">
          {picked ? <BlobImage file={picked} alt="封面" /> : frame && <img src={frame} alt="封面" />}
        </div>
        <MyCreateSelectCoverTitle text="视频截取选取" icon="video_message/icon_screenshots" />
        <div className="h-[3rem]">
          <LoadedView of={state.frames}>
            {(frames) => (
              <Frames frames={frames} selected={picked ? -1 : state.selectCover} onSelect={state.showFrame} />
            )}
          </LoadedView>
        </div>
        <MyCreateSelectCoverTitle text="本地图片上传" icon="video_message/icon_local" />
        <div className="flex items-center gap-16 px-16 pb-24">
          <button
            className="pressable flex h-[2.66rem] w-[2rem] shrink-0 flex-col items-center justify-center gap-8 rounded-4 bg-paper text-14 font-bold"
            onClick={state.pick}
          >
            <img src={ownPicture('video_message/icon_add4')} alt="" className="size-[1rem]" />
            本地图片
          </button>
          <p className="text-12 leading-20 text-mist">
            封面图片推荐比例为3:4，图片大小不超过1M，支持JPEG、PNG格式
          </p>
        </div>
      </div>
      <div className="shrink-0 border-t-[0.5px] border-line px-16 pb-safe">
        <div className="py-8">
          <ButtonDefault
            text="确认保存"
            fontSize={18}
            height={44}
            isDisabled={!picked && !frame}
            onTap={confirm}
          />
        </div>
      </div>
    </div>
  );
});

function MyCreateSelectCoverTitle({ text, icon }: { text: string; icon: string }) {
  const line = <i className="h-px w-40 bg-line" />;
  return (
    <h2 className="flex h-[1.2rem] items-center justify-center gap-10 text-14 font-bold">
      {line}
      <img src={ownPicture(icon)} alt="" className="size-16" />
      {text}
      {line}
    </h2>
  );
}

interface FramesProps {
  frames: readonly string[];
  selected: number;
  onSelect: (index: number) => void;
}

function Frames({ frames, selected, onSelect }: FramesProps) {
  const [viewport, carousel] = useCarousel({ align: 'center', containScroll: false });
  useEffect(() => {
    const follow = () => carousel && onSelect(carousel.selectedScrollSnap());
    carousel?.on('select', follow);
    return () => void carousel?.off('select', follow);
  }, [carousel, onSelect]);

  function tap(index: number) {
    carousel?.scrollTo(index);
    onSelect(index);
  }

  return (
    <div ref={viewport} className="held h-full">
      <div className="flex h-full">
        {frames.map((frame, index) => (
          <button
            key={index}
            className="mx-5 h-full w-[2.25rem] shrink-0 overflow-hidden rounded-4 border-2 border-transparent aria-pressed:border-gold"
            aria-label={`第${index * 10}秒`}
            aria-pressed={index === selected}
            onClick={() => tap(index)}
          >
            <img src={frame} alt="" className="size-full object-cover" draggable={false} />
          </button>
        ))}
      </div>
    </div>
  );
}
