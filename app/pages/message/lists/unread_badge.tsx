// The red mark at the corner of an avatar: with a number, or just a dot.

export function UnreadBadge({ count }: { count: number | null }) {
  if (!count) return null;
  return (
    <span className="absolute -top-4 left-[calc(100%-12px)] flex h-16 min-w-16 items-center justify-center rounded-full border border-white bg-alert px-3 text-10 leading-none text-white tabular-nums">
      {count}
    </span>
  );
}

export function UnreadDot() {
  return (
    <i
      className="absolute -top-1 -right-1 size-10 rounded-full border border-white bg-alert"
      aria-label="未读"
    />
  );
}
