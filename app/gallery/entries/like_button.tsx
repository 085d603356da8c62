import { useRef, useState } from 'react';
import { LikeButton, type LikeButtonState } from '../../widget/buttons/like_button';
import type { Exhibit } from '../exhibit';

function Heart({ count }: { count: number }) {
  const button = useRef<LikeButtonState>(null);
  const [isLiked, setIsLiked] = useState(false);
  const press = () => {
    setIsLiked(!isLiked);
    button.current?.onPressed();
  };
  return (
    <div className="flex justify-center bg-midnight py-16">
      <button onClick={press}>
        <LikeButton ref={button} isLiked={isLiked} likeCount={count + (isLiked ? 1 : 0)} />
      </button>
    </div>
  );
}

export default {
  title: 'Like button',
  states: { 'To press': () => <Heart count={9999} />, Many: () => <Heart count={123_456} /> },
} satisfies Exhibit;
