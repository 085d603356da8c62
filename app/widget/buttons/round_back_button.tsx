// The way back on a ground of its own, for pages that scroll below it.
import { usePage } from '../../routers/page_context';
import { IconButton } from './icon_button';

export function RoundBackButton() {
  const page = usePage();
  return (
    <span className="pointer-events-auto flex rounded-full bg-black/35 p-4">
      <IconButton icon="video_message/icon_return_white" label="返回" size="size-28" onClick={page.close} />
    </span>
  );
}
