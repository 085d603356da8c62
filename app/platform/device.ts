// What the app knows about the phone that it runs on, and about itself.
import { preferences } from './preferences';
import { randomId } from './random_id';

declare const __VERSION_NAME__: string;

const DEVICE_ID = 'deviceId';
const BUILD_NUMBER = 'buildNumber';

export const device = {
  /** iPads say that they are Macs, but Macs have no touch screen. */
  get isIOS(): boolean {
    if (typeof navigator === 'undefined') return false;
    return (
      /iPhone|iPad|iPod/.test(navigator.userAgent) ||
      (/Macintosh/.test(navigator.userAgent) && navigator.maxTouchPoints > 1)
    );
  },

  /**
   * An iPhone's Safari gives no notices, and deletes all that a page keeps after a week of its use without a visit. It
   * spares what was added to the home screen.
   */
  get isInSafari(): boolean {
    return device.isIOS && !window.matchMedia('(display-mode: standalone)').matches;
  },

  /**
   * Browsers inside other apps, as messengers have them, and iPhones' apps on the home screen: what a page opens there
   * takes its place, or stays out of its reach.
   */
  get hasOneWindow(): boolean {
    const { userAgent } = navigator;
    return /; wv\)|MicroMessenger/.test(userAgent) || (device.isIOS && !userAgent.includes('Safari/'));
  },

  /** As the backend calls it. */
  get platform(): string {
    return device.isIOS ? 'IOS' : 'Android';
  },

  id(): string {
    const stored = preferences.get(DEVICE_ID);
    if (stored) return stored;
    const made = randomId();
    preferences.set(DEVICE_ID, made);
    return made;
  },

  versionName: __VERSION_NAME__,

  /** Of the release that this phone has, as the backend counts them. While none is known, no other is newer. */
  get buildNumber(): number {
    return Number(preferences.get(BUILD_NUMBER) ?? Infinity);
  },

  takeRelease(buildNumber: number): void {
    preferences.set(BUILD_NUMBER, String(buildNumber));
  },

  /** What a phone opens for the first time is the newest there is. */
  learnNewest(buildNumber: number): void {
    if (preferences.get(BUILD_NUMBER) === null) device.takeRelease(buildNumber);
  },

  /** Short haptic feedback, where the phone has it. */
  vibrate(): void {
    if ('vibrate' in navigator) navigator.vibrate(10);
  },
};
