// Where one comments on an article or a video, with what else the page offers while nobody writes.
import { type ReactNode, useState } from 'react';
import { FootBar } from './foot_bar';
import type { Topic } from './topic';
import { writeComment } from './writing';

export function CommentWidget({ topic, idle }: { topic: Topic; idle?: ReactNode }) {
  const [writing] = useState(() => writeComment(topic));
  return <FootBar writing={writing} hint="说点什么~" sendsOnEnter idle={idle} />;
}
