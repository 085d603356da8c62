// The notice of a room, written by its anchor.
import { clsx } from 'clsx';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { WebviewPage } from '../../routers/pages';
import { HtmlText } from '../../widget/texts/html_text';

interface Props {
  notice: string;
  className: string;
  /** Says in front what it is. */
  isNamed?: boolean;
}

export function RoomNotice({ notice, className, isNamed = true }: Props) {
  return (
    <HtmlText
      // The name joins the notice's first paragraph.
      html={isNamed ? `<p>房间公告：${notice.replace('<p>', '')}` : notice}
      className={clsx('[&_p]:whitespace-pre-wrap', className)}
      onLink={(url) => pageStack.push(CustomRoute(WebviewPage, { url, title: '' }))}
    />
  );
}
