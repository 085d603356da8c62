// Lies over a chat while its user speaks a message: how long already, and how to think better of it.
import { useEffect, useState } from 'react';
import { DateUtil } from '../../../utils/date_util';
import { ownPicture } from '../../../utils/pictures';

export function DoRecordDialog() {
  const [seconds, setSeconds] = useState(0);
  useEffect(() => {
    const start = Date.now();
    const timer = setInterval(() => setSeconds(Math.round((Date.now() - start) / 1000)), 1000);
    return () => clearInterval(timer);
  }, []);
  return (
    <div className="pointer-events-none absolute inset-0 flex items-center justify-center">
      <div
        role="status"
        className="flex w-180 flex-col items-center gap-12 rounded-12 bg-[#333]/60 py-20 text-14 text-white backdrop-blur-md"
      >
        <div className="flex items-center gap-8">
          <img src={ownPicture('video_message/microphone')} alt="" className="h-50" />
          <img src={ownPicture('video_message/voice.gif')} alt="" className="h-50" />
        </div>
        <time className="tabular-nums">{DateUtil.durationTransform(seconds)}</time>
        <p>手指上滑，取消发送</p>
      </div>
    </div>
  );
}
