// The page's part of `random_taps.ts`: which control each finger touched, and which one the app was told of.
export interface Point {
  x: number;
  y: number;
}
interface Watch {
  /** So long (ms) the page works when a finger comes down. */
  work: number;
  pick(count: number): Point[];
  judge(): [verdict: string, story: string][];
}
declare global {
  var watch: Watch;
}

/** In the page, before the app's own scripts: notes what each finger touched, and what the app was told of it. */
export function watchTaps() {
  interface Tap extends Point {
    finger: number;
    /** The control that was there when one looked, and the one on which the finger came down. */
    meant: Element | undefined;
    touched: Element | null;
    place: string;
    pressed: Element[];
    /** When the finger left, and when the page heard of it. */
    time: number;
    heardAt: number;
    stays: boolean;
    top: Element | null;
  }
  let meant: Element[] = [];
  let taps: Tap[] = [];
  let earlier: Tap[] = [];
  let current: Tap | undefined;
  let top: Element | null = null;
  const closings: number[] = [];

  const CONTROL = 'button, a, [role=button]';
  const controlOf = (target: unknown) => (target instanceof Element ? target.closest(CONTROL) : null);
  const controlAt = ({ x, y }: Point) => controlOf(document.elementFromPoint(x, y));
  const placeOf = (element: Element | null) => JSON.stringify(element?.getBoundingClientRect());
  const nameOf = (element?: Element | null) =>
    element
      ? (element.getAttribute('aria-label') || element.textContent || element.className).slice(0, 14)
      : '-';

  const touch = ({ pointerId: finger, clientX: x, clientY: y, target, timeStamp: time }: PointerEvent) => {
    const touched = controlOf(target);
    const place = placeOf(touched);
    const rest = { pressed: [], heardAt: 0, stays: false, top };
    taps.push({ finger, x, y, meant: meant.shift(), touched, place, time, ...rest });
    for (const end = performance.now() + watch.work; performance.now() < end;);
  };
  const hear = (event: MouseEvent) => {
    // Where another window took the finger, its number says nothing.
    const isOf = (tap: Tap) =>
      event instanceof PointerEvent &&
      tap.finger === event.pointerId &&
      Math.hypot(tap.x - event.clientX, tap.y - event.clientY) < 20;
    const tap = taps.findLast(isOf);
    if (!event.isTrusted || !tap) return;
    const stays = placeOf(tap.touched) === tap.place && controlAt(tap) === tap.touched;
    Object.assign(tap, { time: event.timeStamp, heardAt: performance.now(), stays, top });
    current = tap;
    setTimeout(() => current === tap && (current = undefined));
  };
  addEventListener('pointerdown', touch, true);
  addEventListener('click', hear, true);
  addEventListener('DOMContentLoaded', () => {
    const app = document.getElementById('app');
    if (!app) return;
    const take = ({ target }: Event) => {
      const control = controlOf(target);
      if (control) current?.pressed.push(control);
    };
    app.addEventListener('click', take, true);
    const look = () => {
      const now = app.querySelector(':scope > [data-top]');
      if (top && now && top !== now && (!top.isConnected || now.compareDocumentPosition(top) & 4))
        closings.push(performance.now());
      top = now;
    };
    new MutationObserver(look).observe(app, {
      subtree: true,
      childList: true,
      attributeFilter: ['data-top'],
    });
  });

  function verdictOn(tap: Tap, index: number): string {
    const { touched, pressed } = tap;
    if (pressed.some((control) => control !== touched)) return touched ? 'WRONG' : 'beside';
    if (pressed.length > 1) return 'TWICE';
    if (pressed.length === 1) return touched === tap.meant ? 'right' : 'what came up there';
    if (!touched) return 'on no control';
    if (!tap.heardAt) return 'no click';
    if (!tap.stays) return 'gone';
    const before = [...earlier, ...taps.slice(0, index)];
    const near = before.filter((each) => Math.hypot(each.x - tap.x, each.y - tap.y) < 40);
    const isSwitch = touched.matches('[aria-pressed], [role=switch], :is([aria-pressed], [role=switch]) *');
    if (isSwitch && before.some((each) => each.touched === touched)) return 'one change of a switch';
    const hasGone = (each: Tap) => each.touched && controlAt(each) !== each.touched;
    if (near.some((each) => each.top !== tap.top || hasGone(each))) return 'refused: double tap';
    if (closings.some((at) => at < tap.heardAt && tap.time < at + 400)) return 'refused: closed';
    if (touched !== tap.meant) return 'refused: came up there';
    return 'LOST';
  }

  globalThis.watch = {
    work: 0,
    pick(count) {
      const seen = [...document.querySelectorAll(`#app > [data-top] :is(${CONTROL})`)].flatMap((control) => {
        const { left, top, width, height } = control.getBoundingClientRect();
        const part = () => 0.1 + 0.8 * Math.random();
        const point = { x: left + width * part(), y: top + height * part() };
        const isFree = controlAt(point) === control && !/退出登录|支付|注销/.test(nameOf(control));
        return isFree ? [{ point, control }] : [];
      });
      const picked: typeof seen = [];
      while (seen.length > 0 && picked.length < count) {
        const last = picked.at(-1);
        picked.push(last && Math.random() < 0.35 ? last : seen[Math.floor(Math.random() * seen.length)]!);
      }
      meant.push(...picked.map(({ control }) => control));
      return picked.map(({ point }) => point);
    },
    judge() {
      const judged = taps.map((tap, index): [string, string] => {
        const controls = [nameOf(tap.meant), nameOf(tap.touched), tap.pressed.map(nameOf).join()];
        const numbers = [tap.x, tap.y, tap.time, tap.heardAt - tap.time].map(Math.round);
        return [
          verdictOn(tap, index),
          `meant ${controls[0]}, touched ${controls[1]}, pressed ${controls[2]} (${numbers})`,
        ];
      });
      earlier = taps;
      taps = [];
      meant = [];
      return judged;
    },
  };
}
