// The window in which another service asks its user. Each service has one: a new try takes it from the one before.
// The answer comes over a channel of the same name, since the window may lose sight of this one.

const WATCH = 500;

export class AnsweringWindow {
  private static readonly latest = new Map<string, AnsweringWindow>();
  /** A window that has answered is about to close, and would take the next page with it: the next one is another. */
  private static answered = 0;
  private readonly opened: Window | null;
  /** Ends the wait for an answer: a newer window has taken the place. */
  giveUp = () => {};

  /** To be made right in a tap: later, browsers open no window. */
  constructor(
    private readonly name: 'wechat' | 'weibo',
    address: URL | string,
  ) {
    AnsweringWindow.latest.get(name)?.giveUp();
    AnsweringWindow.latest.set(name, this);
    this.opened = window.open(address, `${name}${AnsweringWindow.answered}`);
  }

  get isOpen(): boolean {
    return this.opened !== null;
  }

  private get isReplaced(): boolean {
    return AnsweringWindow.latest.get(this.name) !== this;
  }

  goTo(address: URL): void {
    if (!this.isReplaced) this.opened?.location.replace(address);
  }

  close(): void {
    if (!this.isReplaced) this.opened?.close();
  }

  /** The first answer that is `isMine`; null when the user closes the window without one. */
  answer<A extends object>(isMine: (answer: A) => boolean): Promise<A | 'replaced' | null> {
    if (this.isReplaced) return Promise.resolve('replaced');
    return new Promise((resolve) => {
      const channel = new BroadcastChannel(this.name);
      const finish = (answer: A | 'replaced' | null) => {
        if (answer !== 'replaced') AnsweringWindow.answered += 1;
        clearInterval(watch);
        channel.close();
        resolve(answer);
      };
      let wasClosed = false;
      const watch = setInterval(() => {
        // Some pages cut the tie to who opened them, and then count as closed: the user must be back as well.
        const isClosed = this.opened?.closed === true && document.hasFocus();
        // The answer may arrive a moment after its window has gone.
        if (isClosed && wasClosed) finish(null);
        wasClosed = isClosed;
      }, WATCH);
      channel.onmessage = ({ data }: MessageEvent<A>) => {
        if (isMine(data)) finish(data);
      };
      this.giveUp = () => finish('replaced');
    });
  }
}
