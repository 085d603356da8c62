// The part of the media server's interface that is used here; it brings no types of its own.
declare module 'node-media-server' {
  export interface Session {
    streamName: string;
    broadcast: { publishGraceMs: number; publisher: Session | null };
  }
  export default class NodeMediaServer {
    constructor(config: object);
    on(
      event: 'postPlay' | 'donePlay' | 'postPublish' | 'donePublish',
      listener: (session: Session) => void,
    ): void;
    run(): Promise<void>;
  }
}
