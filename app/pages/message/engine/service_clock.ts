// What time it is at the message service. A phone's clock may be wrong, be set while the app is open, or stand still
// with the phone asleep; the service tells its own every few seconds.
import { serviceTime } from '../../../platform/service_time';
import { SpUtil } from '../../../platform/sp_util';

const STORE = 'clockOffset';
/** Seconds since 1970 are less than this, milliseconds more. */
const LONG_AGO = 1e11;
const WORTH_KEEPING = 500;
/** Milliseconds between the message service and the backend beyond which one of them tells no time of day. */
const CREDIBLE = 7 * 24 * 3600 * 1000;

/** Seconds by which the service may be ahead of what the phone knows of its clock. */
const AHEAD = 1;

const isCredible = (time: number) => Math.abs(time - serviceTime.present()) < CREDIBLE;

class ServiceClock {
  /** One moment on the service's clock and on the page's own, which nobody sets. In milliseconds. */
  private anchor: { service: number; page: number } | null = null;
  private isNew = true;

  /** A new connection may lead to a service whose clock is another. */
  begin(): void {
    this.isNew = true;
  }

  /** Services needn't tell the time: any number that changes will do for them. */
  learn(time: number): void {
    const service = time < LONG_AGO ? time * 1000 : time;
    if (!isCredible(service)) return;
    const known = this.toService(performance.now());
    // Every answer was on its way for a while: the latest time is the truest, and still not ahead of the service.
    if (this.isNew || known === null || service > known) this.anchor = { service, page: performance.now() };
    this.isNew = false;
    const offset = Math.round((this.toService(performance.now()) ?? 0) - Date.now());
    if (Math.abs(offset - SpUtil.getInt(STORE)) > WORTH_KEEPING) SpUtil.putInt(STORE, offset);
  }

  /** In seconds, by the phone's clock and what is known of it. */
  get now(): number {
    const learned = Date.now() + SpUtil.getInt(STORE);
    return Math.floor((isCredible(learned) ? learned : serviceTime.present()) / 1000);
  }

  /** When something was said that is told by now, whatever its sender's clock says. */
  saidAt(time: number | null): number {
    // The phone's clock may have been set back just now, the page's stands still during sleep, and not every service
    // tells the time: it isn't in the future as long as one of them has reached it.
    const clocks = [
      this.now * 1000,
      this.toService(performance.now()) ?? 0,
      serviceTime.present(),
      serviceTime.steady(),
    ];
    return Math.min(time ?? this.now, Math.floor(Math.max(...clocks) / 1000) + AHEAD);
  }

  /** The second of a moment of `performance.now()`, never ahead of the service; null while it hasn't told. */
  secondOf(moment: number): number | null {
    const service = this.toService(moment);
    return service === null ? null : Math.floor(service / 1000);
  }

  private toService(moment: number): number | null {
    return this.anchor && this.anchor.service + moment - this.anchor.page;
  }
}

export const serviceClock = new ServiceClock();
