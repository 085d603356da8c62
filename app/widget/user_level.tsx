// A user's level as a small badge.
import { picture } from '../utils/gold';

export function UserLevel({ grade }: { grade: number | null }) {
  if (grade === null) return null;
  return (
    <span
      className="inline-flex h-16 w-40 shrink-0 items-center justify-center rounded-full bg-[#9aa5b4] bg-size-[100%_100%] align-middle text-10 leading-none font-semibold text-white text-shadow-none"
      style={{ backgroundImage: `url(${picture(`images/userLevel/${grade}.png`)})` }}
    >
      LV.{grade}
    </span>
  );
}
