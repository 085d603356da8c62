// A reply on the page of its comment.
import { observer } from 'mobx-react-lite';
import type { Comment, ReplyList } from '../../model/comment';
import { EmojiText } from '../../widget/texts/emoji_text';
import { openReplySheet } from './comment_with_submit_widget';
import { RemarkRow } from './remark_row';
import { type TopicType, talks } from './talk';

interface Props {
  comment: Comment;
  reply: ReplyList;
  type: TopicType;
}

export const ReplyItem = observer(function ReplyItem({ comment, reply, type }: Props) {
  return (
    <RemarkRow
      remark={reply}
      reported={{ type: `${type}Reply`, selectId: reply.id, anchorId: comment.id }}
      onLike={() => void talks[type].replyLikes.tap(reply)}
      onTap={() => openReplySheet({ comment, type, to: reply })}
    >
      <p className="text-14 leading-20">
        <EmojiText content={reply.body} imageSize={20} reply={reply} />
      </p>
    </RemarkRow>
  );
});
