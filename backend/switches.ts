// What tests and developers do to the answers: delay, fail and reorder them, or announce a newer release.
import { setTimeout as wait } from 'node:timers/promises';
import type { FastifyRequest } from 'fastify';
import { Liberties } from './liberties';
import { Refusal } from './refusal';
import { settings } from './settings';

interface Spoil {
  /** As in requests, without the leading slash: "live/list". "*" is every path. */
  path: string;
  method: string;
  /** How many more requests it meets. */
  left: number;
  delay: number;
  /** Answers with this status instead; 0 lets the request through. */
  status: number;
  message: string;
}

interface Batch {
  path: string;
  size: number;
  release: (() => void)[];
}

export class Switches {
  #spoils: Spoil[] = [];
  #batches: Batch[] = [];
  #delayed: (() => void)[] = [];
  /** Build number of the newest release that the configuration names. */
  release = 1;

  constructor(readonly liberties = new Liberties()) {}

  reset() {
    this.#spoils = [];
    for (const batch of this.#batches) batch.release.forEach((release) => release());
    this.#batches = [];
    this.#delayed.forEach((release) => release());
    this.#delayed = [];
    this.release = 1;
    this.liberties.take(settings.liberties);
  }

  spoil(spoil: Spoil) {
    this.#spoils.push(spoil);
  }

  /** Holds the next answers back until `size` of them wait, then gives them in reverse order. */
  reverse(path: string, size: number) {
    this.#batches.push({ path, size, release: [] });
  }

  /** Runs before each request is handled. */
  async interfere(request: FastifyRequest) {
    const path = request.url.slice(1).split('?')[0];
    const meets = (each: { path: string }) => each.path === '*' || each.path === path;
    const batch = this.#batches.find(meets);
    if (batch) await this.#holdBack(batch);
    const spoil = this.#spoils.find(
      (each) => meets(each) && (each.method === '' || each.method === request.method),
    );
    if (!spoil) return;
    if (--spoil.left === 0) this.#spoils.splice(this.#spoils.indexOf(spoil), 1);
    if (spoil.delay > 0) await this.#delay(spoil.delay);
    if (spoil.status > 0) throw new Refusal(spoil.message, spoil.status);
  }

  /** Or until the reset. */
  #delay(time: number) {
    return new Promise<void>((resolve) => {
      setTimeout(resolve, time).unref();
      this.#delayed.push(resolve);
    });
  }

  async #holdBack(batch: Batch) {
    const turn = new Promise<void>((resolve) => batch.release.push(resolve));
    if (batch.release.length === batch.size) {
      this.#batches.splice(this.#batches.indexOf(batch), 1);
      void releaseBackwards(batch.release);
    }
    await turn;
  }
}

async function releaseBackwards(release: (() => void)[]) {
  for (const next of release.toReversed()) {
    next();
    await wait(30);
  }
}
