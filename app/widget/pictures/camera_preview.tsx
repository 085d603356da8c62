// What the camera sees, filling the place that it is given.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import type { Camera } from '../../platform/camera';

export const CameraPreview = observer(function CameraPreview({ camera }: { camera: Camera }) {
  const screen = useRef<HTMLVideoElement>(null);
  const { stream } = camera;
  useEffect(() => {
    if (screen.current) screen.current.srcObject = stream;
  }, [stream]);
  return (
    <video
      ref={screen}
      autoPlay
      muted
      playsInline
      aria-label="摄像头画面"
      className={clsx('size-full object-cover', camera.isMirrored && '-scale-x-100', !stream && 'invisible')}
    />
  );
});
