// Locks the controls over a full-screen picture: while it is on, only this button is left of them.
import { IconButton } from './icon_button';

export function LockButton({ isLocked, onClick }: { isLocked: boolean; onClick: () => void }) {
  return (
    <IconButton
      icon={isLocked ? 'live/icon_locked' : 'live/icon_unlock'}
      label="锁定"
      isPressed={isLocked}
      size="size-32 m-12"
      onClick={onClick}
    />
  );
}
