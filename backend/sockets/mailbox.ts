// What a member was sent and may not have received. A letter stays until a phone has proved that it is there:
// a phone asks for a sign of life only after the last one came, and with it all that was sent before.

export type Frame = Record<string, unknown> & { id: string };

export interface ChatMessage {
  id: string;
  /** The group's id, or empty. */
  roomId: string;
  userId: string;
  nickname: string;
  face: string;
  sex: number;
  userLevel: number;
  body: string;
  type: number;
  time: number;
}

/** Missed messages are counted and asked for; missed frames are just sent again. Some messages are told as a frame. */
export type Letter = { message: ChatMessage; frame?: Frame } | { frame: Frame };

const MOST_PAST = 200;

export class Mailbox {
  readonly #letters = new Set<Letter>();
  /** The last that came, also what was received, and all that wasn't. */
  readonly past = new Set<Letter>();

  put(letter: Letter) {
    this.#letters.add(letter);
    this.past.add(letter);
    for (const old of this.past) {
      if (this.past.size <= MOST_PAST) break;
      if (!this.#letters.has(old)) this.past.delete(old);
    }
  }

  take(letters: Iterable<Letter>) {
    for (const letter of letters) this.#letters.delete(letter);
  }

  /** Nobody is to read it any more. */
  withdraw(messageId: string) {
    const withdrawn = [...this.past].filter(
      (letter) => 'message' in letter && letter.message.id === messageId,
    );
    this.take(withdrawn);
    for (const letter of withdrawn) this.past.delete(letter);
  }

  missedBy(phone: Phone): Letter[] {
    return [...this.#letters].filter((letter) => !phone.knows(letter));
  }
}

/** One connection of a member. */
export class Phone {
  /** Sent since the last sign of life, and before it. */
  #sent = new Set<Letter>();
  #covered = new Set<Letter>();

  constructor(
    private readonly mailbox: Mailbox,
    private readonly write: (frame: Frame) => void,
    /** What is written counts as delivered. */
    private readonly isTrusted: () => boolean,
  ) {}

  knows(letter: Letter): boolean {
    return this.#sent.has(letter) || this.#covered.has(letter);
  }

  send(letter: Letter) {
    this.#add([letter]);
    this.write('message' in letter ? (letter.frame ?? received(letter.message)) : letter.frame);
  }

  /** In one frame, however many there are. */
  sendHistory(id: string, letters: Letter[]) {
    this.#add(letters);
    this.write({ id, list: letters.flatMap((letter) => ('message' in letter ? letter.message : [])) });
  }

  answerSignOfLife(time: number) {
    this.mailbox.take(this.#covered);
    this.#covered = this.#sent;
    this.#sent = new Set();
    this.write({ id: 'im.health', time });
  }

  tell(frame: Frame) {
    this.write(frame);
  }

  #add(letters: Letter[]) {
    for (const letter of letters) this.#sent.add(letter);
    if (this.isTrusted()) this.mailbox.take(letters);
  }
}

export function received({ id, ...message }: ChatMessage): Frame {
  return { ...message, id: 'im.receive', msgId: id };
}
