// Pictures of the backend: a grey box until they are there, and one of the app's own if they never come.
import { observable, runInAction } from 'mobx';
import { Observer } from 'mobx-react-lite';
import { type CSSProperties, useState } from 'react';
import { ownPicture, picture } from '../../utils/pictures';
import { tryOwnPictures } from './own_pictures';

type Progress = 'loading' | 'loaded' | 'failed';
/** A picture that failed longer ago is tried again at the next drawing, such as after a refresh. */
const FAILED_FOR = 30_000;

/** How often there was reason to try lost pictures again. */
const tries = observable.box(0);

/** For when a network is back, or the user asks for everything anew. */
export function tryLostPictures(): void {
  runInAction(() => tries.set(tries.get() + 1));
  tryOwnPictures();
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
  /** Comes before others, even before it is known to be in sight. */
  isUrgent?: boolean;
  /** Is about to come into sight, which the browser can't know: it comes now, after those that are seen. */
  isNext?: boolean;
  /** Size and shape; the picture covers it. */
  className?: string;
  style?: CSSProperties;
}

/** The configuration, which says where the pictures are, may come later than the page. */
export function NetImage({ src, ...looks }: Props) {
  return <Observer>{() => <Picture address={picture(src)} round={tries.get()} {...looks} />}</Observer>;
}

type PictureProps = Omit<Props, 'src'> & { address: string; round: number };

function Picture(props: PictureProps) {
  const { address, round, fallback, alt = '', isUrgent = false, isNext = false, className, style } = props;
  const { progress, reports } = useProgress(address, round);
  if (progress === 'failed')
    return <StandIn picture={fallback} alt={alt} className={className} style={style} />;
  return (
    <img
      // A new element for a new picture: the old one must not stay until the new one is there.
      key={address}
      src={address}
      alt={alt}
      decoding="async"
      loading={isUrgent || isNext ? 'eager' : 'lazy'}
      fetchPriority={isUrgent ? 'high' : 'auto'}
      className={className}
      style={{ objectFit: 'cover', background: '#eee', ...style }}
      // Drawing it once more would cost a list that is scrolled a part of its frames.
      onLoad={({ currentTarget }) => (currentTarget.style.background = String(style?.background ?? ''))}
      onError={reports.onError}
    />
  );
}

interface StandInProps extends Pick<Props, 'alt' | 'className' | 'style'> {
  picture: string | undefined;
}

/** A ground and not an image: that would show the browser's frame, should it be lost as well. */
function StandIn({ picture: name, alt, className, style }: StandInProps) {
  const ground = name ? `#eee url(${ownPicture(name)}) center / cover` : '#eee';
  return (
    <span
      role={alt ? 'img' : undefined}
      aria-label={alt || undefined}
      className={className}
      style={{ display: 'block', background: ground, ...style }}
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
        // In a hidden tab the picture isn't asked for yet, and drawing the waiting would never end.
        <span className="flex size-20 animate-[spin_2s_linear_infinite] in-[[inert]]:[animation-play-state:paused] items-start justify-between text-[#e0e0e0]">
          <i className="size-10 rounded-full bg-current" />
          <i className="size-10 self-end rounded-full bg-current" />
        </span>
      )}
      {progress === 'failed' ? (
        <StandIn picture={errorImagePath} className="absolute inset-0 size-full" />
      ) : (
        <img
          key={address}
          src={address}
          alt=""
          loading="lazy"
          className="absolute inset-0 size-full object-cover"
          {...reports}
        />
      )}
    </span>
  );
}
