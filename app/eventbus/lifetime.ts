// Everything that a page or session started and has to end: subscriptions, timers, listeners.
import { type EventClass, HotEventBusUtils } from './event_bus_util';

export class Lifetime {
  private ends = new Set<() => void>();

  /** Runs `end` when this lifetime ends; returns what runs it earlier, once. */
  add(end: () => void): () => void {
    const once = () => {
      if (this.ends.delete(once)) end();
    };
    this.ends.add(once);
    return once;
  }

  on<E>(event: EventClass<E>, handler: (event: E) => void): () => void {
    const subscription = HotEventBusUtils.on(event, handler);
    return this.add(() => subscription.cancel());
  }

  after(milliseconds: number, run: () => void): () => void {
    const timer = setTimeout(() => {
      end();
      run();
    }, milliseconds);
    const end = this.add(() => clearTimeout(timer));
    return end;
  }

  every(milliseconds: number, run: () => void): () => void {
    const timer = setInterval(run, milliseconds);
    return this.add(() => clearInterval(timer));
  }

  listen(target: EventTarget, type: string, handler: (event: Event) => void): () => void {
    target.addEventListener(type, handler);
    return this.add(() => target.removeEventListener(type, handler));
  }

  end(): void {
    for (const end of this.ends) end();
  }
}
