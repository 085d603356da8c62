// All comments on an article or a video, and where one adds to them. It stands in a box that is `relative` and
// reaches down to the screen's lower edge; another topic needs another `key`.
import type { ReactNode } from 'react';
import { usePageState } from '../../routers/page_context';
import { EmptyWidget } from '../../widget/lists/empty_widget';
import { CommentItem } from './comment_item';
import { CommentWidget } from './comment_widget';
import { commentsOn } from './thread';
import { ThreadView } from './thread_view';
import type { Topic } from './topic';

interface Props {
  topic: Topic;
  /** Scrolls along above the comments. */
  header?: ReactNode;
  /** The first line of the comments. */
  title?: ReactNode;
  empty?: ReactNode;
  /** At the foot, in place of the button that sends, while nobody writes. */
  idle?: ReactNode;
}

export function CommentsView({ topic, header, title, empty = NOTHING, idle }: Props) {
  const thread = usePageState(() => commentsOn(topic));
  return (
    <ThreadView
      thread={thread}
      header={header}
      title={title}
      empty={empty}
      bar={<CommentWidget topic={topic} idle={idle} />}
    >
      {(comment) => <CommentItem comment={comment} type={topic.type} />}
    </ThreadView>
  );
}

const NOTHING = <EmptyWidget image="home/img_blank" text="暂无相关评论~" />;
