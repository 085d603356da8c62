// The app-wide event bus: pages tell one another what changed without knowing each other.

/** The class of an event; what it is fired with is an instance of it. */
export type EventClass<E> = abstract new (...args: never[]) => E;

export interface EventSubscription {
  cancel(): void;
}

interface Receiver {
  accepts(event: object): boolean;
  receive(event: object): void;
  cancelled: boolean;
}

const receivers = new Set<Receiver>();

export const HotEventBusUtils = {
  on<E>(eventClass: EventClass<E>, handler: (event: E) => void): EventSubscription {
    const receiver: Receiver = {
      cancelled: false,
      accepts: (event) => event instanceof eventClass,
      receive: (event) => {
        if (event instanceof eventClass) handler(event);
      },
    };
    receivers.add(receiver);
    return {
      cancel() {
        receiver.cancelled = true;
        receivers.delete(receiver);
      },
    };
  },

  /** Reaches those subscribed now, in a later turn: a sender never runs its receivers. */
  fire(event: object): void {
    for (const receiver of [...receivers].filter((each) => each.accepts(event))) {
      queueMicrotask(() => {
        if (!receiver.cancelled) receiver.receive(event);
      });
    }
  },
};
