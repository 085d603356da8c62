// A row of a settings page: what it is about on the left, how things stand on the right.
import { clsx } from 'clsx';
import type { ReactNode } from 'react';
import { ownPicture } from '../../utils/pictures';

interface Props {
  label: string;
  /** By its name for `gold`. */
  icon?: string;
  children?: ReactNode;
  /** Without one, the row is there to be read. */
  onTap?: () => void;
}

export function MenuRow({ label, icon, children, onTap }: Props) {
  const Row = onTap ? 'button' : 'div';
  return (
    <Row
      className={clsx(
        'flex min-h-54 w-full items-center gap-10 border-b-[0.5px] border-line bg-white px-16 text-left text-15 last:border-0',
        onTap && 'active:bg-paper',
      )}
      onClick={onTap}
    >
      {icon && <img src={ownPicture(icon)} alt="" className="size-22 object-contain" />}
      <span className="shrink-0">{label}</span>
      <span className="flex min-w-0 grow items-center justify-end gap-8 text-14 text-slate">{children}</span>
      {onTap && <img src={ownPicture('personal_center/icon_enter')} alt="" className="-mr-4 size-20" />}
    </Row>
  );
}
