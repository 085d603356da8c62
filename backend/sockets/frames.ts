// How the chat services read what a client's socket says: what one frame throws ends that frame.
import type { WebSocket } from 'ws';
import { Fields, Refusal } from '../api';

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
