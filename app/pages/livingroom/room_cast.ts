// The TV that shows an open room, if there is one.
import { makeAutoObservable } from 'mobx';
import type { Lifetime } from '../../eventbus/lifetime';
import { type Cast, casting } from '../../platform/casting';

/** How often it is asked whether it still shows the room. */
const LOOK_AT_TV = 10_000;

export class RoomCast {
  constructor(readonly roomId: string) {
    makeAutoObservable(this, { roomId: false }, { autoBind: true });
  }

  get running(): Cast | null {
    const { running } = casting;
    return running?.roomId === this.roomId ? running : null;
  }

  watch(life: Lifetime): void {
    this.check();
    life.every(LOOK_AT_TV, this.check);
  }

  stop(): void {
    casting.stop();
  }

  private check(): void {
    if (this.running) void casting.check();
  }
}
