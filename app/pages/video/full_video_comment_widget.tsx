// The comments on a full-screen video, on a sheet over it.
import { observer } from 'mobx-react-lite';
import type { Video } from '../../model/video';
import { SheetClose, SheetFrame, SheetHeader, SheetTitle } from '../../widget/dialogs/sheet_frame';
import { CommentsView } from '../comments/comments_view';
import { videoTopic } from '../comments/topic';

export const FullVideoCommentWidget = observer(function FullVideoCommentWidget({ video }: { video: Video }) {
  return (
    <SheetFrame label="评论" isBlack={false} className="h-500 max-h-[80dvh] pb-0!">
      <SheetHeader>
        <SheetTitle>{`精彩评论（${video.comment}）`}</SheetTitle>
        <SheetClose />
      </SheetHeader>
      <div className="relative min-h-0 grow">
        <CommentsView topic={videoTopic(video)} />
      </div>
    </SheetFrame>
  );
});
