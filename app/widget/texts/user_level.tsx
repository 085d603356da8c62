// A user's level as a small badge.
import { Badge } from './badge';

export function UserLevel({ grade }: { grade: number | null }) {
  if (grade === null) return null;
  return (
    <Badge path={`images/userLevel/${grade}.png`} className="h-16 w-40 justify-center font-semibold">
      LV.{grade}
    </Badge>
  );
}
