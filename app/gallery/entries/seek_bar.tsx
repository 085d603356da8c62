import { type ComponentProps, useState } from 'react';
import { SeekBar } from '../../widget/video_controls/seek_bar';
import type { Exhibit } from '../exhibit';

function Bar({ start, ...options }: { start: number } & Partial<ComponentProps<typeof SeekBar>>) {
  const [value, setValue] = useState(start);
  return (
    <div className="mx-24 flex h-20 items-center gap-12">
      <SeekBar
        value={value}
        progresseight={2}
        trackColor="#e5e5e5"
        fillColor="#efb36e"
        onValueChanged={(position) => setValue(position.value)}
        {...options}
      />
      <span className="w-40 text-12">{value.toFixed(1)}</span>
    </div>
  );
}

export default {
  title: 'Seek bar',
  states: {
    'To drag': () => <Bar start={37.6} />,
    'At its start': () => <Bar start={0} />,
    'Without indicator, not to touch': () => (
      <Bar start={60} progresseight={4} indicatorRadius={0} isCanTouch={false} />
    ),
  },
} satisfies Exhibit;
