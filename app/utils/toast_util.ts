// Short messages in the middle of the screen.
import { makeAutoObservable, reaction } from 'mobx';
import { Lifetime } from '../eventbus/lifetime';
import { isAppHidden } from '../platform/app_visibility';

const SHOWN_FOR = 1000;
/** Longer ones stay as long as it takes to read them. */
const PER_CHARACTER = 150;
/** One that quotes a very long name lies in the way. */
const SHOWN_AT_MOST = 6000;

class Toasts {
  message = '';
  serial = 0;
  private readonly life = new Lifetime();

  constructor() {
    makeAutoObservable(this);
  }

  show(message: string): void {
    if (!message) return;
    this.hide();
    this.message = message;
    this.serial += 1;
    const needed = Math.min(Math.max(SHOWN_FOR, message.length * PER_CHARACTER), SHOWN_AT_MOST);
    let stopCounting = () => {};
    // Nobody reads while the app is out of sight.
    const count = (isHidden: boolean) => {
      stopCounting();
      if (!isHidden) stopCounting = this.life.after(needed, () => this.hide());
    };
    this.life.add(reaction(isAppHidden, count, { fireImmediately: true }));
  }

  hide(): void {
    this.message = '';
    this.life.end();
  }
}

export const toasts = new Toasts();

export const ToastUtil = {
  show(message: string): void {
    toasts.show(message);
  },
};
