// Brings up the controls over a picture by key or screen reader; a finger taps the picture itself.
import { observer } from 'mobx-react-lite';
import type { Cover } from './cover';

/** Stands before them, as large as the picture. */
export const CoverButton = observer(function CoverButton({ cover }: { cover: Cover }) {
  const toggle = () => {
    if (cover.showCover) return cover.dispose();
    cover.hideCover();
    // Who uses no finger takes longer.
    cover.hold();
  };
  return (
    <button
      className="pointer-events-none absolute inset-0 -outline-offset-2"
      aria-label="画面控件"
      aria-expanded={cover.showCover}
      onClick={toggle}
    />
  );
});
