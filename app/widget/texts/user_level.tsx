// A user's level as a small badge.
import { badgeGround } from '../buttons/button_ground';

export function UserLevel({ grade }: { grade: number | null }) {
  if (grade === null) return null;
  return (
    <span
      className="inline-flex h-16 w-40 shrink-0 items-center justify-center rounded-full p-2 align-middle text-10 leading-none font-semibold text-white text-shadow-none"
      style={badgeGround(`images/userLevel/${grade}.png`)}
    >
      LV.{grade}
    </span>
  );
}
