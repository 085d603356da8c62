// A tool of a sheet: an icon over its name.
import { ownPicture } from '../../utils/pictures';

interface Props {
  /** Of the app's pictures. */
  icon: string;
  name: string;
  onClick: () => void;
}

export function IconTile({ icon, name, onClick }: Props) {
  return (
    <button
      className="pressable flex min-w-0 flex-1 flex-col items-center gap-8 py-12 text-12 text-slate night:text-white"
      onClick={onClick}
    >
      <img src={ownPicture(icon)} alt="" className="size-44 object-contain" />
      {name}
    </button>
  );
}
