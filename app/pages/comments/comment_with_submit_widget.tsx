// The sheet in which one answers a comment or a reply from its row.
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { Comment, ReplyList } from '../../model/comment';
import { usePage } from '../../routers/page_context';
import { PopRoute, pageStack } from '../../routers/page_stack';
import { isolated } from '../../utils/isolated';
import { UserInfoUtil } from '../../utils/user_info_util';
import { WritingSheet } from '../../widget/inputs/writing_sheet';
import type { TopicType } from './talk';
import { writeReply } from './writing';

interface Props {
  comment: Comment;
  type: TopicType;
  /** The reply that is answered; without one it is the comment. */
  to?: ReplyList;
}

export function openReplySheet(props: Props): void {
  if (UserInfoUtil.isLoginOrGotoLogin()) pageStack.push(PopRoute(CommentWithSubmitWidget, props));
}

const CommentWithSubmitWidget = observer(function CommentWithSubmitWidget(props: Props) {
  const { comment, type, to } = props;
  const page = usePage();
  const [writing] = useState(() => writeReply(comment, type, to));
  async function send() {
    if (await writing.send()) page.close();
  }
  return (
    <WritingSheet
      text={writing.text}
      onType={writing.type}
      onSend={() => void send()}
      hint={`回复 ${isolated((to ?? comment).username)}：`}
    />
  );
});
