// A small box near the top right corner; a tap beside it closes it.
// Opened by `pageStack.push(PopRoute(Popupwindow, { top, onClick, children }))`.
import type { ReactNode } from 'react';
import { usePage } from '../../routers/page_context';

interface Props {
  children: ReactNode;
  /** Distance from the top of the screen, as a number or a style sheet's length. */
  top: number | string;
  /** A tap on the box closes it and then runs this. */
  onClick?: () => void;
}

export function Popupwindow({ children, top, onClick }: Props) {
  const page = usePage();
  const choose = () => {
    page.close();
    onClick?.();
  };
  return (
    <div className="relative h-full">
      <div className="absolute inset-0" onClick={page.dismiss} />
      <div className="absolute right-12" style={{ top }}>
        {onClick ? <button onClick={choose}>{children}</button> : children}
      </div>
    </div>
  );
}
