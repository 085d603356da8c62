// Short messages in the middle of the screen.
import { makeAutoObservable, when } from 'mobx';
import { isAppHidden } from '../platform/app_visibility';

const SHOWN_FOR = 1000;
/** Longer ones stay as long as it takes to read them. */
const PER_CHARACTER = 150;
/** One that quotes a very long name lies in the way. */
const SHOWN_AT_MOST = 6000;

class Toasts {
  message = '';
  serial = 0;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private stopWaiting = () => {};

  constructor() {
    makeAutoObservable(this);
  }

  show(message: string): void {
    if (!message) return;
    this.message = message;
    this.serial += 1;
    clearTimeout(this.timer);
    this.stopWaiting();
    const needed = Math.max(SHOWN_FOR, message.length * PER_CHARACTER);
    const count = () => void (this.timer = setTimeout(() => this.hide(), Math.min(needed, SHOWN_AT_MOST)));
    // Nobody reads while the app is out of sight.
    this.stopWaiting = when(() => !isAppHidden(), count);
  }

  hide(): void {
    this.message = '';
  }
}

export const toasts = new Toasts();

export const ToastUtil = {
  show(message: string): void {
    toasts.show(message);
  },
};
