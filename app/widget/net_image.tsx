// Pictures of the backend: a grey box until they are there, and one of the app's own if they never come.
import { observable, runInAction } from 'mobx';
import { Observer } from 'mobx-react-lite';
import { type CSSProperties, useState } from 'react';
import { gold, picture } from '../utils/gold';

type Progress = 'loading' | 'loaded' | 'failed';
/** A picture that failed longer ago is tried again at the next drawing, such as after a refresh. */
const FAILED_FOR = 30_000;

/** How often there was reason to try lost pictures again. */
const tries = observable.box(0);

/** For when a network is back, or the user asks for everything anew. */
export function tryLostPictures(): void {
  runInAction(() => tries.set(tries.get() + 1));
}

/** How far the loading of that address is, and what its `<img>` has to report. */
function useProgress(address: string, round: number) {
  const [latest, setLatest] = useState<{
    address: string;
    progress: Progress;
    until: number;
    round: number;
  }>();
  const waiting = address ? 'loading' : 'failed';
  const isKnown = latest?.address === address && Date.now() < latest.until && latest.round >= round;
  return {
    progress: isKnown ? latest.progress : waiting,
    reports: {
      onLoad: () => setLatest({ address, progress: 'loaded', until: Infinity, round: Infinity }),
      onError: () => setLatest({ address, progress: 'failed', until: Date.now() + FAILED_FOR, round }),
    },
  };
}

interface Props {
  /** Path or full address. */
  src: string | null;
  /** Shown in its place when it can't be loaded, by its name for `gold`; without one the box stays grey. */
  fallback?: string;
  alt?: string;
  /** Size and shape; the picture covers it. */
  className?: string;
  style?: CSSProperties;
}

/** The configuration, which says where the pictures are, may come later than the page. */
export function NetImage({ src, ...looks }: Props) {
  return <Observer>{() => <Picture address={picture(src)} round={tries.get()} {...looks} />}</Observer>;
}

type PictureProps = Omit<Props, 'src'> & { address: string; round: number };

function Picture({ address, round, fallback, alt = '', className, style }: PictureProps) {
  const { progress, reports } = useProgress(address, round);
  const isLost = progress === 'failed';
  // An image without an address would show the browser's frame.
  if (isLost && !fallback)
    return <span className={className} style={{ display: 'block', background: '#eee', ...style }} />;
  return (
    <img
      // A new element for a new picture: the old one must not stay until the new one is there.
      key={isLost ? 'fallback' : address}
      src={isLost && fallback ? gold(fallback) : address}
      alt={alt}
      decoding="async"
      loading="lazy"
      className={className}
      style={{
        objectFit: 'cover',
        background: progress === 'loaded' || isLost ? undefined : '#eee',
        ...style,
      }}
      {...(isLost ? {} : reports)}
    />
  );
}

interface RoundProps {
  url: string | null;
  errorImagePath: string;
  /** Logical pixels, or any other length of a style. */
  size: number | string;
}

/** Team logos and portraits: round, with a sign of loading. */
export function ViImage({ url, ...looks }: RoundProps) {
  return <Observer>{() => <RoundPicture address={picture(url)} round={tries.get()} {...looks} />}</Observer>;
}

type RoundPictureProps = Omit<RoundProps, 'url'> & { address: string; round: number };

function RoundPicture({ address, round, errorImagePath, size }: RoundPictureProps) {
  const { progress, reports } = useProgress(address, round);
  const ground = { loading: 'bg-[#eee]', loaded: '', failed: 'bg-[#aebbd9]' }[progress];
  return (
    <span
      className={`relative inline-flex shrink-0 items-center justify-center overflow-hidden rounded-full ${ground}`}
      style={{ width: size, height: size }}
    >
      {progress === 'loading' && (
        <span className="flex size-20 animate-[spin_2s_linear_infinite] items-start justify-between text-[#e0e0e0]">
          <i className="size-10 rounded-full bg-current" />
          <i className="size-10 self-end rounded-full bg-current" />
        </span>
      )}
      <img
        key={progress === 'failed' ? 'fallback' : address}
        src={progress === 'failed' ? gold(errorImagePath) : address}
        alt=""
        loading="lazy"
        className="absolute inset-0 size-full object-cover"
        {...(progress === 'failed' ? {} : reports)}
      />
    </span>
  );
}
