// A small sign that something is on its way. It waits a moment: what comes at once needs none.
export function LoadingDots() {
  return (
    <div className="flex h-full min-h-60 items-center justify-center" role="progressbar" aria-label="加载中">
      <Spinner />
    </div>
  );
}

export function Spinner({ size = 30 }: { size?: number }) {
  return (
    <span
      className="inline-block animate-[fade-in_.2s_.15s_both] text-gold"
      style={{ width: size, height: size }}
    >
      <svg viewBox="0 0 30 30" className="animate-spin">
        <circle cx="15" cy="4.5" r="3.5" fill="currentColor" />
        <circle cx="24" cy="20" r="3" fill="currentColor" opacity=".6" />
        <circle cx="6" cy="20" r="2.5" fill="currentColor" opacity=".3" />
      </svg>
    </span>
  );
}
