// The pages that only comments open; `routers/pages.ts` has those that others open too.
import type { Comment } from '../../model/comment';
import { type Page, publicPage } from '../../routers/lazy_page';
import type { TopicType } from './talk';

export const CommentDetailPage: Page<{ comment: Comment; type: TopicType }> = publicPage(
  async () => (await import('./comment_detail_page')).CommentDetailPage,
);
