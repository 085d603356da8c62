// The codes that phones are sent by SMS.
import { Refusal } from '../refusal';
import { unixNow } from '../clock';

/** The one code that is right for every phone that asked for one. */
const CODE = '1234';
/** A code that has always expired, to try what clients do about it. */
const EXPIRED = '0000';
const LIFETIME = 300;

export class SmsCodes {
  readonly #sentAt = new Map<string, number>();

  send(area: string, phone: string) {
    this.#sentAt.set(`${area} ${phone}`, unixNow());
  }

  /** Good for one use. */
  check(area: string, phone: string, code: string) {
    const number = `${area} ${phone}`;
    const sentAt = this.#sentAt.get(number) ?? 0;
    if (code === EXPIRED || (code === CODE && unixNow() - sentAt > LIFETIME))
      throw new Refusal('验证码失效！');
    if (code !== CODE) throw new Refusal('验证码有误！');
    this.#sentAt.delete(number);
  }
}
