// A room's connection to its chat service: replaced when it goes quiet, and what the viewer says gets through.
import { Constant } from '../../../constant/constant';
import { settings } from '../../../platform/settings';
import { openSocket } from '../../../platform/socket';
import type { TextSocket } from '../../../platform/text_socket';
import { Lifetime } from '../../../eventbus/lifetime';
import { UserInfoUtil } from '../../../utils/user_info_util';
import { type RoomFrame, readFrame, sentFrames } from './room_protocol';

const TICK = 3000;
/** A network too slow for the keep-alive would have the room read a line again and again. */
const SAID_AT_MOST = 2;

export class RoomConnection {
  private socket: TextSocket | null = null;
  private isReady = false;
  /** What the viewer has said, until the service answers something later: a lost connection may have lost it. */
  private unheard: { frame: string; timesSaid: number }[] = [];
  /** How many of them the next answer to "im.health" confirms. */
  private asked = 0;
  private healthTime = 0;
  private lastHealthTime = 0;
  private readonly life = new Lifetime();

  /** `pass` takes what the service sends; the first frame of each connection is "im.connect". */
  constructor(
    private readonly roomId: string,
    private readonly pass: (frame: RoomFrame) => void,
  ) {}

  /** Also replaces a connection that is open. */
  open(): void {
    // Armed first, so that a connection that can't even be tried is tried again.
    this.life.end();
    this.life.every(TICK, () => this.sendHealth());
    this.socket?.close();
    this.socket = null;
    this.isReady = false;
    this.asked = 0;
    const address = `${settings.plainRoomSocket ? 'ws' : 'wss'}://${Constant.imUrl}/ws`;
    this.socket = openSocket(address, this.roomId, (frameText) => this.receive(frameText));
  }

  close(): void {
    this.life.end();
    this.socket?.send(sentFrames.disconnect());
    this.socket?.close();
    this.socket = null;
  }

  /** Somebody else is signed in now, or nobody: the service has to learn it. */
  changeUser(): void {
    this.unheard = [];
    this.open();
  }

  /** Without a connection it goes out as soon as there is one. */
  say(content: string): void {
    this.unheard.push({ frame: sentFrames.send(content), timesSaid: 0 });
    if (this.isReady) this.send(this.unheard.slice(-1));
  }

  /** A connection that has answered nothing new since the last tick is given up. */
  private sendHealth(): void {
    if (this.lastHealthTime === this.healthTime) {
      this.open();
      return;
    }
    this.lastHealthTime = this.healthTime;
    this.asked = this.unheard.length;
    this.socket?.send(sentFrames.health());
  }

  private receive(frameText: string): void {
    const frame = readFrame(frameText);
    if (!frame) return;
    if (frame.id === 'im.connect') this.greet();
    if (frame.id === 'im.health') {
      this.healthTime = frame.time ?? 0;
      this.unheard.splice(0, this.asked);
      this.asked = 0;
    }
    this.pass(frame);
  }

  private greet(): void {
    if (UserInfoUtil.isLogin()) this.socket?.send(sentFrames.check(UserInfoUtil.getUserInfo()));
    this.socket?.send(sentFrames.userList());
    this.socket?.send(sentFrames.health());
    this.isReady = true;
    this.send(this.unheard);
    this.unheard = this.unheard.filter(({ timesSaid }) => timesSaid < SAID_AT_MOST);
  }

  private send(lines: typeof this.unheard): void {
    for (const line of lines) {
      this.socket?.send(line.frame);
      line.timesSaid += 1;
    }
  }
}
