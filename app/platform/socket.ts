// Text sockets to other servers.
import { reach } from './relay';
import type { Order } from './socket_worker';
import { type TextSocket, openTextSocket } from './text_socket';

export type OpenSocket = (address: string, protocol: string, onText: (text: string) => void) => TextSocket;

export const openSocket: OpenSocket = (address, protocol, onText) => {
  if (typeof Worker === 'undefined') return openTextSocket(reach(address), protocol, onText);
  const worker = new Worker(new URL('./socket_worker.ts', import.meta.url), { type: 'module' });
  const tell = (order: Order) => worker.postMessage(order);
  worker.onmessage = ({ data }: MessageEvent<string[]>) => {
    for (const text of data) onText(text);
  };
  tell({ open: reach(address), protocol });
  return {
    send: (text) => tell({ send: text }),
    close() {
      // The worker ends by itself once the last words are out.
      worker.onmessage = null;
      tell({ close: true });
    },
  };
};
