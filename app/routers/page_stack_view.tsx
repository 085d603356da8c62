// Draws the page stack: every entry in a frame of its own, with its entrance and exit.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { type CSSProperties, useLayoutEffect, useRef } from 'react';
import { awaitedWrites } from '../utils/awaited_writes';
import { toasts } from '../utils/toast_util';
import { TakeFocus, useKeptFocus } from './entry_focus';
import { PageContext } from './page_context';
import { PageLoader } from './page_loader';
import { type PageEntry, type Transition, pageStack } from './page_stack';

const ENTRANCE: Record<Transition, string> = {
  right: 'slide-in-right',
  up: 'slide-in-up',
  grow: 'grow-in',
  sheet: 'slide-in-up',
  dialog: 'fade-in',
  none: '',
};

export const PageStackView = observer(function PageStackView() {
  return (
    <>
      {pageStack.entries.map((entry) => (
        <EntryFrame key={entry.id} entry={entry} />
      ))}
      {/* The second tap of a double tap on "close" must not reach what comes into sight below. */}
      {pageStack.isLeaving && <div className="absolute inset-0 z-50" />}
      <AwaitedWrites />
      <Toast />
    </>
  );
});

const AwaitedWrites = observer(function AwaitedWrites() {
  if (!awaitedWrites.isShown) return null;
  return (
    <div
      className="pointer-events-none absolute inset-x-0 top-(--safe-top) z-50 h-2 animate-pulse bg-gold"
      role="progressbar"
      aria-label="处理中"
    />
  );
});

/** `invisible` and `inert` have the browser style every element below anew, which a tap would have to wait for. */
const HIDDEN = '[content-visibility:hidden] not-supports-[content-visibility:hidden]:invisible';

const EntryFrame = observer(function EntryFrame({ entry }: { entry: PageEntry }) {
  const { route } = entry;
  const frame = useRef<HTMLDivElement>(null);
  const place = useRef<HTMLDivElement>(null);
  useKeptFocus(frame, entry);
  const animation: CSSProperties = {
    animationName: ENTRANCE[route.transition] || 'none',
    animationDuration: '300ms',
    animationTimingFunction: 'var(--ease-page)',
    animationFillMode: 'both',
  };
  return (
    <div
      ref={frame}
      className={clsx('absolute inset-0 isolate', entry.isHidden && HIDDEN)}
      inert={entry.isBehindPopup}
      data-top={entry.isTop || undefined}
      data-covered={entry.isCovered || undefined}
    >
      {route.barrier && (
        <div
          className={clsx('absolute inset-0 transition-opacity duration-300', entry.isClosing && 'opacity-0')}
          style={{ background: route.barrier, animation: 'fade-in 200ms' }}
          onClick={() => route.isDismissible && entry.dismiss()}
        />
      )}
      <div
        className={clsx('absolute inset-0', !route.isOpaque && 'pointer-events-none', exit(entry))}
        style={entry.isClosing ? undefined : animation}
      >
        <div ref={place} className={clsx(route.isOpaque ? 'h-full bg-white' : placed(route.transition))}>
          <PageContext value={entry}>
            <PageLoader close={entry.close} fallback={route.isOpaque ? undefined : null}>
              {route.element}
              <Arrival entry={entry} />
              {!route.isOpaque && <TakeFocus entry={entry} place={place} />}
            </PageLoader>
          </PageContext>
        </div>
      </div>
    </div>
  );
});

/** Stands beside the content, which may have to be fetched first. */
function Arrival({ entry }: { entry: PageEntry }) {
  useLayoutEffect(() => void (entry.cameAt = performance.now()), [entry]);
  return null;
}

function exit({ isClosing, route }: PageEntry): string {
  if (!isClosing) return '';
  const leaving: Record<Transition, string> = {
    right: 'translate-x-full',
    up: 'translate-y-full',
    sheet: 'translate-y-full',
    grow: 'scale-0',
    dialog: 'opacity-0',
    none: '',
  };
  return clsx('transition-all duration-300 ease-page', leaving[route.transition]);
}

function placed(transition: Transition): string {
  if (transition === 'sheet') return 'absolute inset-x-0 bottom-0 *:pointer-events-auto *:outline-none!';
  if (transition === 'dialog')
    return 'flex h-full items-center justify-center *:pointer-events-auto *:outline-none!';
  return 'h-full *:pointer-events-auto *:outline-none!';
}

const Toast = observer(function Toast() {
  return (
    <div className="pointer-events-none absolute inset-0 z-50 flex items-center justify-center">
      {/* Always there: screen readers speak what changes in it, and not what it came with. */}
      <div role="status">
        {toasts.message && (
          <div
            key={toasts.serial}
            className="mx-40 animate-[fade-in_.15s] overflow-clip rounded-8 bg-[#4b4b4b] px-16 py-10 text-center text-13 text-balance text-white"
          >
            {toasts.message}
          </div>
        )}
      </div>
    </div>
  );
});
