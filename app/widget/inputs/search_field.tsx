// Where one types what a list or a page is to be searched for.
import { clsx } from 'clsx';
import type { InputHTMLAttributes, Ref } from 'react';
import { ownPicture } from '../../utils/pictures';

interface Props extends Omit<InputHTMLAttributes<HTMLInputElement>, 'onChange' | 'className'> {
  ref?: Ref<HTMLInputElement>;
  onType: (text: string) => void;
  /** Of the box around it. */
  className?: string;
}

export function SearchField({ onType, className = 'h-34', ...field }: Props) {
  return (
    <label className={clsx('flex items-center gap-8 rounded-4 bg-[#f5f6f7] px-10', className)}>
      <img src={ownPicture('home/home_icon_search')} alt="" className="size-15" />
      <input
        className="h-full min-w-0 grow bg-transparent text-14 text-ellipsis placeholder:text-mist"
        onChange={(event) => onType(event.target.value)}
        {...field}
      />
    </label>
  );
}
