// Playing a live room on a TV of the phone's network. A browser reaches no TV, so the host does it.
import { computed, makeObservable } from 'mobx';
import { type RecordOf, record, required, text, truth } from '../model/codec';
import { askHost } from './host';
import { SpUtil } from './sp_util';

/** A TV, or a box that plays on one. */
export interface Receiver {
  name: string;
  ip: string;
}

const Found = record('Found', { name: text, ip: text });
const Started = record('Started', { address: required(text) });
const Playing = record('Playing', { isPlaying: required(truth) });

/** What this phone has playing on a TV. */
const Cast = record('Cast', { roomId: text, name: text, ip: text, address: text, wifiName: text });
export type Cast = RecordOf<typeof Cast>;

const KEPT = 'casting';

interface Named {
  name: string | null;
  ip: string | null;
}

export function isSameReceiver(a: Named | null, b: Named | null): boolean {
  return a !== null && a.name === b?.name && a.ip === b?.ip;
}

class Casting {
  #wanted: Receiver | null = null;

  constructor() {
    makeObservable(this, { running: computed });
  }

  /** Kept over a restart, since the TV plays on without the app. */
  get running(): Cast | null {
    const kept = SpUtil.getObject(KEPT);
    return kept && Cast.fromJson(kept);
  }

  /** Names each TV that answers. Returns what ends the search. */
  search(onFound: (receiver: Receiver) => void, onEnd: () => void): () => void {
    const answers = new EventSource('/casting/receivers');
    const end = () => {
      answers.close();
      onEnd();
    };
    answers.addEventListener('message', ({ data }: MessageEvent<string>) => {
      const { name, ip } = Found.fromJson(JSON.parse(data));
      if (name && ip) onFound({ name, ip });
    });
    answers.addEventListener('end', end);
    answers.addEventListener('error', end);
    return () => answers.close();
  }

  /** True once the room's picture moves on that TV; another one that played for this phone then stops. */
  async play(receiver: Receiver, roomId: string, wifiName: string): Promise<boolean> {
    this.#wanted = receiver;
    const started = await askHost('/casting/play', Started, { ...receiver, roomId });
    if (this.#wanted !== receiver) {
      // The viewer has chosen another meanwhile.
      if (started.ok && !isSameReceiver(receiver, this.#wanted)) this.#tellStop(receiver);
      return false;
    }
    const before = this.running;
    if (!started.ok) {
      void this.check();
      return false;
    }
    SpUtil.putObject(KEPT, Cast.toJson({ ...receiver, roomId, wifiName, address: started.value.address }));
    if (before && !isSameReceiver(before, receiver)) this.#tellStop(before);
    return true;
  }

  stop(): void {
    const { running } = this;
    this.#wanted = null;
    SpUtil.putObject(KEPT, null);
    if (running) this.#tellStop(running);
  }

  /** A TV has a remote control of its own, and other phones. */
  async check(): Promise<void> {
    const { running } = this;
    if (!running) return;
    const { name, ip, address } = running;
    const state = await askHost('/casting/state', Playing, { name, ip, address });
    if (state.ok && !state.value.isPlaying && this.running?.address === address) {
      SpUtil.putObject(KEPT, null);
    }
  }

  #tellStop({ name, ip }: Named): void {
    void askHost('/casting/stop', Playing, { name, ip });
  }
}

export const casting = new Casting();
