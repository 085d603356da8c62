// The app's own vector animations, which run for as long as they are shown.
import type { AnimationItem } from 'lottie-web';
import { useEffect, useRef } from 'react';

interface Props {
  /** Of assets/file: 'record.json', or an archive with one animation in it. */
  name: string;
  className?: string;
}

export function VectorAnimation({ name, className }: Props) {
  const place = useRef<HTMLSpanElement>(null);
  useEffect(() => {
    let isOver = false;
    let running: AnimationItem | undefined;
    const player = import('lottie-web/build/player/lottie_light');
    Promise.all([player, read(name)]).then(
      ([{ default: lottie }, animationData]) => {
        if (!isOver && place.current)
          running = lottie.loadAnimation({ container: place.current, animationData });
      },
      () => {
        // Without a network its place stays empty.
      },
    );
    return () => {
      isOver = true;
      running?.destroy();
    };
  }, [name]);
  return <span ref={place} aria-hidden className={className} />;
}

async function read(name: string): Promise<unknown> {
  const answer = await fetch(`/assets/file/${name}`);
  if (!name.endsWith('.zip')) return answer.json();
  return new Response(unpacked(await answer.arrayBuffer())).json();
}

/** The first file of a ZIP archive, whose sizes stand before it. */
function unpacked(archive: ArrayBuffer): ReadableStream {
  const header = new DataView(archive);
  const start = 30 + header.getUint16(26, true) + header.getUint16(28, true);
  const file = new Blob([archive.slice(start, start + header.getUint32(18, true))]).stream();
  const isPacked = header.getUint16(8, true) !== 0;
  return isPacked ? file.pipeThrough(new DecompressionStream('deflate-raw')) : file;
}
