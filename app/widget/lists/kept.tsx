// Keeps the place of something that is on its way.
export function Kept({ className }: { className: string }) {
  return <div className={`shrink-0 animate-pulse rounded-4 bg-[#f1f2f4] ${className}`} />;
}
