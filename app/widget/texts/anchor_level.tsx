// An anchor's level as a small badge.
import { Badge } from './badge';

export function AnchorLevel({ grade }: { grade: number | null }) {
  const shown = grade ?? 1;
  return (
    <Badge path={`images/anchorLevel/${shown}.png`} className="h-18 w-38 justify-end">
      <span className="w-25 text-center">{shown}</span>
    </Badge>
  );
}
