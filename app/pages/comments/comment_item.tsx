// A comment in a list, with the newest of its replies.
import { observer } from 'mobx-react-lite';
import type { Comment } from '../../model/comment';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { EmojiText } from '../../widget/texts/emoji_text';
import { openReplySheet } from './comment_with_submit_widget';
import { CommentDetailPage } from './pages';
import { RemarkRow, ReplyCount } from './remark_row';
import { type TopicType, talks } from './talk';

/** From so many replies on it says how many there are. */
const MANY = 4;

export const CommentItem = observer(function CommentItem({
  comment,
  type,
}: {
  comment: Comment;
  type: TopicType;
}) {
  const { id, body, reply, replyList, topicId } = comment;
  return (
    <RemarkRow
      remark={comment}
      reported={{ type: `${type}Comment`, selectId: id, anchorId: topicId }}
      onLike={() => void talks[type].commentLikes.tap(comment)}
      isCountMarked
      onTap={() => openReplySheet({ comment, type })}
      foot={<ReplyCount count={reply} />}
    >
      <p className="text-14 leading-20">
        <EmojiText content={body} imageSize={20} />
      </p>
      {replyList.length > 0 && (
        <button
          className="pressable mt-8 flex w-full flex-col gap-4 rounded-4 bg-[#f4f5f6] p-8 text-left text-12 text-slate"
          onClick={() => pageStack.push(CustomRoute(CommentDetailPage, { comment, type }))}
        >
          {replyList.map((each) => (
            <span key={each.id} className="line-clamp-3">
              <EmojiText content={each.body} imageSize={15} reply={each} namesAuthor />
            </span>
          ))}
          {reply >= MANY && <span className="text-gold">{`共${reply}条回复>`}</span>}
        </button>
      )}
    </RemarkRow>
  );
});
