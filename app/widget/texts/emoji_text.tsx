// A text with its emoji codes as pictures. Text size and colour are inherited.
import type { ReplyList } from '../../model/comment';
import { EmojiUtil } from '../../utils/emoji_util';

interface Props {
  content: string;
  /** Width and height of an emoji. */
  imageSize: number;
  /** Goes on in one line, whatever breaks the text has. */
  isOneLine?: boolean;
  /** Says in front whom the text answers. */
  reply?: ReplyList;
  /** Also says in front who answers. */
  namesAuthor?: boolean;
}

export function EmojiText({ content, imageSize, isOneLine, reply, namesAuthor = false }: Props) {
  return (
    <span className={isOneLine ? 'whitespace-nowrap' : 'wrap-anywhere whitespace-pre-wrap'}>
      {reply && <Answered reply={reply} namesAuthor={namesAuthor} />}
      {EmojiUtil.getEmojiTextList(content).map((piece, index) =>
        typeof piece === 'string' ? (
          piece
        ) : (
          <img
            key={index}
            src={`/${piece.url}`}
            alt={piece.phrase ?? ''}
            className="mx-1 inline align-text-bottom"
            style={{ width: imageSize, height: imageSize }}
          />
        ),
      )}
    </span>
  );
}

function Answered({ reply, namesAuthor }: { reply: ReplyList; namesAuthor: boolean }) {
  if (!namesAuthor && !reply.atUserId) return null;
  return (
    <>
      {namesAuthor && (
        <>
          <Name>{reply.username}</Name>{' '}
        </>
      )}
      {'回复 '}
      <Name>{reply.atUsername}</Name>
      {' ：'}
    </>
  );
}

/** A long one leaves room for what was said. */
function Name({ children }: { children: string | null }) {
  return <span className="inline-block max-w-[8em] truncate align-bottom text-gold">{children}</span>;
}
