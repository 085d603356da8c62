// The part of the media server's interface that is used here; it brings no types of its own.
declare module 'node-media-server/src/protocol/rtmp.js' {
  /** Reads what one client sends. */
  export default class Rtmp {
    readonly parserPacket: { header: { length: number } };
    /** Returns why the connection is to end, if it is. */
    parserData(bytes: Buffer): string | null;
    /** The folder that the client named. */
    streamApp: string;
    onPublish(message: { streamName: string }): void;
    /** Called as each message begins. */
    packetAlloc(): void;
  }
}

declare module 'node-media-server' {
  import type { Server, ServerResponse } from 'node:http';
  import type { Socket } from 'node:net';

  export interface Session {
    /** Missing where the client named none. */
    streamName?: string;
    /** Over HTTP. */
    res?: ServerResponse;
    socket: Socket;
    broadcast: { publishGraceMs: number; publisher: Session | null };
  }
  export default class NodeMediaServer {
    readonly httpServer: { httpServer: Server };
    constructor(config: object);
    on(
      event: 'postPlay' | 'donePlay' | 'postPublish' | 'donePublish',
      listener: (session: Session) => void,
    ): void;
    run(): Promise<void>;
  }
}
