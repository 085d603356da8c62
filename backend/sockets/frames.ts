// How the chat services read what a client's socket says: what one frame throws ends that frame.
import type { IncomingHttpHeaders } from 'node:http';
import type { WebSocket } from 'ws';
import { Fields, Refusal } from '../api';

/** The room or the token that clients name in place of a protocol. */
export const whatFor = ({ headers }: { headers: IncomingHttpHeaders }) =>
  String(headers['sec-websocket-protocol'] ?? headers[NO_WORD] ?? '');

const NO_WORD = 'x-websocket-protocol';

/** The package refuses protocols that are no word, as some tokens are. */
export function acceptAnyProtocol({ headers }: { headers: IncomingHttpHeaders }) {
  const { 'sec-websocket-protocol': protocol } = headers;
  if (!protocol || /^[\w.-]+$/.test(protocol)) return;
  headers[NO_WORD] = protocol;
  delete headers['sec-websocket-protocol'];
}

export function onFrames(socket: WebSocket, take: (frame: Fields) => void) {
  socket.on('error', () => socket.terminate());
  socket.on('message', (data) => {
    try {
      take(new Fields(JSON.parse(data.toString())));
    } catch (fault) {
      // A frame that makes no sense is as good as none.
      if (!(fault instanceof Refusal || fault instanceof SyntaxError)) console.error(fault);
    }
  });
}
