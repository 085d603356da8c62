// Puts silence into a live stream where its sound never comes, stops or pauses: browsers show no picture without the
// sound beside it. Once there is sound again, it is heard.

/** So long (ms) the picture goes on alone first. By the stream's own clock: a slow line is no silence. */
const PATIENCE = 1000;
/** Sound may come in lumps so long (ms). For longer ones the picture would have to wait too long. */
const LONGEST_LUMP = 2500;

/** What stands before the first tag. */
const BEGINNING = 13;
/** As much of a tag as matters here; the rest of it is as long as its content. */
const HEAD = 15;
const SOUND = 8;
const PICTURE = 9;

/** The first byte of a tag with AAC. The second tells how it is coded (0) from the sound itself (1). */
const AAC = 0xaf;
const STEREO = [AAC, 0, 0x12, 0x10];
const SILENCE_IN_MONO = [AAC, 1, 0x00, 0xc8, 0x00, 0x80, 0x23, 0x80];
const SILENCE_IN_STEREO = [AAC, 1, 0x21, 0x00, 0x49, 0x90, 0x02, 0x19, 0x00, 0x23, 0x80];

export class FlvSilence {
  /** Of the tag that is coming. */
  readonly #head: number[] = [];
  /** Bytes until the next tag. */
  #rest = BEGINNING;
  /** Tags to be put before the next one. */
  #due: number[] = [];
  /** As the stream's own sound is coded; null where that isn't AAC. */
  #silence: number[] | null | undefined;
  /** When the latest sound came, and the first picture after it. */
  #sound: number | undefined;
  #alone: number | undefined;
  /** How long silence has stood for the sound that is missing. */
  #silent = 0;
  #patience = PATIENCE;
  /** There was sound of another coding after all, which the player can't go over to. */
  wasWrong = false;
  readonly #onLumps: () => void;

  /** After one that was wrong, the next start waits for the stream's own sound, of whose lumps `onLumps` tells. */
  constructor(before?: FlvSilence, onLumps = () => {}) {
    if (before?.wasWrong) this.#silence = null;
    this.#onLumps = onLumps;
  }

  /** What has come, in parts, with the silence between them. */
  *fill(bytes: Uint8Array<ArrayBuffer>): Generator<Uint8Array<ArrayBuffer>> {
    let given = 0;
    for (let at = 0; at < bytes.length;) {
      if (this.#rest > 0) {
        const step = Math.min(this.#rest, bytes.length - at);
        this.#rest -= step;
        at += step;
        continue;
      }
      if (this.#due.length > 0) {
        yield bytes.slice(given, at);
        yield Uint8Array.from(this.#due.splice(0));
        given = at;
      }
      this.#head.push(bytes[at++]);
      if (this.#head.length === HEAD) this.readTag(this.#head.splice(0));
    }
    yield bytes.slice(given);
  }

  private readTag(head: number[]): void {
    const [kind, a, b, c, t2, t1, t0, t3, , , , coding, part, , shape] = head;
    this.#rest = (a << 16) | (b << 8) | c;
    const time = ((t3 << 24) | (t2 << 16) | (t1 << 8) | t0) >>> 0;
    // An empty one says nothing of the coding.
    if (this.#rest === 0) return;
    const isAac = coding >> 4 === AAC >> 4;
    // Pictures in newer codings (HEVC, AV1) tell their part before the coding's name.
    const isNewer = kind === PICTURE && coding >= 0x80;
    // Tells how what follows is coded, and may be hours old.
    const isPreface = (isNewer ? coding & 15 : part) === 0;
    if (kind === SOUND && isAac && isPreface) {
      this.#silence = ((shape >> 3) & 15) === 1 ? SILENCE_IN_MONO : SILENCE_IN_STEREO;
    } else if (kind === SOUND) {
      if (!isAac) {
        this.wasWrong ||= Boolean(this.#silence);
        this.#silence = null;
      }
      // It hadn't stopped: its tags come in lumps, and silence in their place would drown them.
      const isLump = this.#silent > 0 && time < this.#sound! + PATIENCE / 2;
      if (isLump && this.#silent < LONGEST_LUMP) {
        this.#patience = LONGEST_LUMP;
        this.#onLumps();
      }
      this.#sound = time;
      this.#alone = undefined;
      this.#silent = 0;
    } else if (kind === PICTURE && !isPreface) {
      this.#sound ??= time;
      this.#alone ??= time;
      const passed = time - this.#alone;
      if (passed > this.#patience) this.keepSilence(this.#sound, this.#sound + passed);
    }
  }

  /** The player's library fills up what lies between two tags. */
  private keepSilence(from: number, to: number): void {
    if (this.#silence === null) return;
    if (!this.#silence) this.#due.push(...tag(from, STEREO));
    this.#silence ??= SILENCE_IN_STEREO;
    if (!this.#silent) this.#due.push(...tag(from, this.#silence));
    this.#due.push(...tag(to, this.#silence));
    this.#silent = to - from;
  }
}

function tag(time: number, content: number[]): number[] {
  const { length } = content;
  const clock = [(time >> 16) & 255, (time >> 8) & 255, time & 255, time >>> 24];
  return [SOUND, 0, 0, length, ...clock, 0, 0, 0, ...content, 0, 0, 0, length + 11];
}
