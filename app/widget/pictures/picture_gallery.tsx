// Pictures on black, one at a time: swiped, pinched and double-tapped; a single tap leaves.
import { clsx } from 'clsx';
import { type PointerEvent, type ReactNode, useEffect, useRef, useState } from 'react';
import Lightbox, { type ControllerRef, type GenericSlide } from 'yet-another-react-lightbox';
import Inline from 'yet-another-react-lightbox/plugins/inline';
import Zoom from 'yet-another-react-lightbox/plugins/zoom';
import 'yet-another-react-lightbox/styles.css';
import { usePage } from '../../routers/page_context';
import { usePictureAddress } from './file_image';
import { Spinner } from '../../routers/loading_dots';

interface PictureSlide extends GenericSlide {
  type: 'picture';
  path: string;
}

declare module 'yet-another-react-lightbox' {
  interface SlideTypes {
    picture: PictureSlide;
  }
}

/** A finger that comes down within this time after another one zooms. */
const DOUBLE_TAP = 300;
/** A finger that moved further has dragged. */
const DRAG = 10;

interface Props {
  /** Addresses, or paths of the app's files. */
  pictures: readonly string[];
  start: number;
  dots: (index: number, show: (index: number) => void) => ReactNode;
}

export function PictureGallery({ pictures, start, dots }: Props) {
  const page = usePage();
  const [index, setIndex] = useState(() => Math.max(0, Math.min(start, pictures.length - 1)));
  const controller = useRef<ControllerRef>(null);
  const press = useRef({ x: 0, y: 0, fingers: 0, time: -Infinity, isSecond: false });
  const closing = useRef<ReturnType<typeof setTimeout>>(undefined);

  useEffect(() => {
    // The arrow keys reach it at once.
    controller.current?.focus();
    return () => clearTimeout(closing.current);
  }, []);

  const show = (wanted: number) => {
    if (wanted > index) controller.current?.next({ count: wanted - index });
    if (wanted < index) controller.current?.prev({ count: index - wanted });
  };
  const takePress = (event: PointerEvent) => {
    clearTimeout(closing.current);
    press.current = {
      x: event.clientX,
      y: event.clientY,
      fingers: event.isPrimary ? 1 : press.current.fingers + 1,
      time: event.timeStamp,
      isSecond: event.timeStamp - press.current.time < DOUBLE_TAP,
    };
  };
  const takeRelease = (event: PointerEvent) => {
    const { x, y, fingers, isSecond } = press.current;
    const isTap = fingers === 1 && Math.hypot(event.clientX - x, event.clientY - y) < DRAG;
    // The second tap of two clears this when it goes down, and then must not start it again.
    if (isTap && !isSecond) closing.current = setTimeout(page.close, DOUBLE_TAP);
  };

  return (
    <div className="relative size-full bg-black" role="dialog" aria-label="图片">
      <div className="size-full" onPointerDownCapture={takePress} onPointerUpCapture={takeRelease}>
        <Lightbox
          plugins={[Inline, Zoom]}
          slides={pictures.map((path): PictureSlide => ({ type: 'picture', path }))}
          index={index}
          on={{ view: (shown) => setIndex(shown.index) }}
          carousel={{ finite: true, padding: 0, spacing: 20 }}
          controller={{ ref: controller, touchAction: 'none', closeOnEscape: false }}
          toolbar={{ buttons: [] }}
          zoom={{ supports: ['picture'], maxZoom: 4 }}
          render={{
            slide: ({ slide }) => (slide.type === 'picture' ? <Picture path={slide.path} /> : null),
            buttonZoom: () => null,
            buttonPrev: () => null,
            buttonNext: () => null,
          }}
        />
      </div>
      {dots(index, show)}
    </div>
  );
}

function Picture({ path }: { path: string }) {
  const address = usePictureAddress(path);
  const [status, setStatus] = useState<'loading' | 'shown' | 'failed'>('loading');
  return (
    <div className="relative flex size-full items-center justify-center text-14 text-white/60">
      {status === 'loading' && <Spinner />}
      {status === 'failed' && '图片加载失败'}
      {address && (
        <img
          src={address}
          alt=""
          draggable={false}
          className={clsx('absolute size-full object-contain', status !== 'shown' && 'opacity-0')}
          onLoad={() => setStatus('shown')}
          onError={() => setStatus('failed')}
        />
      )}
    </div>
  );
}
