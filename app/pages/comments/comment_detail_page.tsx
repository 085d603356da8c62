// One comment with all its replies.
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { Comment } from '../../model/comment';
import { usePageState } from '../../routers/page_context';
import { isolated } from '../../utils/isolated';
import { TitleBar } from '../../widget/bars/title_bar';
import { EmojiText } from '../../widget/texts/emoji_text';
import { FootBar } from './foot_bar';
import { RemarkRow, ReplyCount } from './remark_row';
import { ReplyItem } from './reply_item';
import { type TopicType, talks } from './talk';
import { repliesTo } from './thread';
import { ThreadView } from './thread_view';
import { writeReply } from './writing';

interface Props {
  comment: Comment;
  type: TopicType;
}

export function CommentDetailPage({ comment, type }: Props) {
  const thread = usePageState(() => repliesTo(comment, type));
  return (
    <div className="flex h-full flex-col bg-paper">
      <TitleBar title="评论回复" className="z-1 bg-white shadow-[0_1px_4px_rgb(0_0_0/8%)]" />
      <div className="relative min-h-0 grow pt-10">
        <ThreadView
          thread={thread}
          title={
            <>
              <Answered comment={comment} type={type} />
              <Count of={comment} />
            </>
          }
          empty={null}
          bar={<ReplyWidget comment={comment} type={type} />}
        >
          {(reply) => <ReplyItem comment={comment} reply={reply} type={type} />}
        </ThreadView>
      </div>
    </div>
  );
}

const Answered = observer(function Answered({ comment, type }: Props) {
  const { id, userId, body, reply } = comment;
  return (
    <RemarkRow
      remark={comment}
      reported={{ type: `${type}Comment`, selectId: id, anchorId: userId }}
      onLike={() => void talks[type].commentLikes.tap(comment)}
      isCountMarked
      foot={<ReplyCount count={reply} />}
    >
      <p className="selectable text-14 leading-20">
        <EmojiText content={body} imageSize={20} />
      </p>
    </RemarkRow>
  );
});

const Count = observer(function Count({ of: { reply } }: { of: Comment }) {
  return <h2 className="mt-10 bg-white px-12 pt-12 text-14 font-semibold">{`共${reply}条回复`}</h2>;
});

function ReplyWidget({ comment, type }: Props) {
  const [writing] = useState(() => writeReply(comment, type));
  return <FootBar writing={writing} hint={`回复 ${isolated(comment.username)}：`} isRound />;
}
