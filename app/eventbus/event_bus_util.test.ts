import { expect, test, vi } from 'vitest';
import { type EventSubscription, HotEventBusUtils } from './event_bus_util';

class ScoreEvent {
  constructor(readonly score: number) {}
}
class OtherEvent {}

const later = () => new Promise((resolve) => setTimeout(resolve));

test('events arrive after `fire` has returned, in order, at handlers of their class', async () => {
  const seen: string[] = [];
  const subscriptions = [
    HotEventBusUtils.on(ScoreEvent, ({ score }) => seen.push(`first ${score}`)),
    HotEventBusUtils.on(ScoreEvent, ({ score }) => seen.push(`second ${score}`)),
    HotEventBusUtils.on(OtherEvent, () => seen.push('other')),
  ];
  HotEventBusUtils.fire(new ScoreEvent(1));
  HotEventBusUtils.fire(new ScoreEvent(2));
  expect(seen).toEqual([]);
  await later();
  expect(seen).toEqual(['first 1', 'second 1', 'first 2', 'second 2']);
  for (const subscription of subscriptions) subscription.cancel();
});

test('whoever subscribes after an event was fired doesn’t get it, and whoever cancels before it arrives neither', async () => {
  const seen: string[] = [];
  const cancelled = HotEventBusUtils.on(OtherEvent, () => seen.push('cancelled'));
  let neighbour: EventSubscription;
  const first = HotEventBusUtils.on(OtherEvent, () => {
    seen.push('first');
    neighbour.cancel();
  });
  neighbour = HotEventBusUtils.on(OtherEvent, () => seen.push('neighbour'));
  HotEventBusUtils.fire(new OtherEvent());
  cancelled.cancel();
  const late = HotEventBusUtils.on(OtherEvent, () => seen.push('late'));
  await later();
  expect(seen).toEqual(['first']);
  first.cancel();
  late.cancel();
});

test('a handler that throws stops nobody, and its fault is reported', async () => {
  const faults: unknown[] = [];
  const listeners = process.listeners('uncaughtException');
  process.removeAllListeners('uncaughtException');
  process.on('uncaughtException', (fault) => faults.push(fault));
  const fault = new Error('fault of a page');
  const received = vi.fn();
  const subscriptions = [
    HotEventBusUtils.on(OtherEvent, () => {
      throw fault;
    }),
    HotEventBusUtils.on(OtherEvent, received),
  ];
  HotEventBusUtils.fire(new OtherEvent());
  await later();
  process.removeAllListeners('uncaughtException');
  for (const listener of listeners) process.on('uncaughtException', listener);
  expect(received).toHaveBeenCalledOnce();
  expect(faults).toEqual([fault]);
  for (const subscription of subscriptions) subscription.cancel();
});
