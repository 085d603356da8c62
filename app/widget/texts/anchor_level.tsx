// An anchor's level as a small badge.
import { badgeGround } from '../buttons/button_ground';

export function AnchorLevel({ grade }: { grade: number | null }) {
  const shown = grade ?? 1;
  return (
    <span
      className="inline-flex h-18 w-38 shrink-0 items-center justify-end rounded-full p-2 align-middle text-10 leading-none text-white text-shadow-none"
      style={badgeGround(`images/anchorLevel/${shown}.png`)}
    >
      <span className="w-25 text-center">{shown}</span>
    </span>
  );
}
