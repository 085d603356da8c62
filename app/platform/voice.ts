// What connections say that follow each other: the next one's words wait until the one before has been heard to its end.
export class Voice {
  private readonly held: string[] = [];
  hasEnded = false;

  /** `line` has all that speak, in their turn; this one comes last. */
  constructor(
    private readonly line: Voice[],
    private readonly hear: (text: string) => void,
  ) {
    line.push(this);
  }

  get hasTurn(): boolean {
    return this.line[0] === this;
  }

  say(text: string): void {
    if (this.hasTurn) this.hear(text);
    else this.held.push(text);
  }

  end(): void {
    this.hasEnded = true;
    while (this.line[0]?.hasEnded) {
      this.line.shift();
      const [next] = this.line;
      for (const text of next?.held.splice(0) ?? []) next?.hear(text);
    }
  }
}
