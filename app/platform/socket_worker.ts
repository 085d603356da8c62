// Holds one socket beside the page: a thousand texts a second reach the page as a few bundles.
import { type TextSocket, openTextSocket } from './text_socket';

export type Order = { open: string; protocol: string } | { send: string } | { close: true };

const BUNDLE_EVERY = 50;

let socket: TextSocket | null = null;
let bundle: string[] = [];
let isResting = false;

function pass(): void {
  isResting = bundle.length > 0;
  if (!isResting) return;
  postMessage(bundle);
  bundle = [];
  setTimeout(pass, BUNDLE_EVERY);
}

function end(): void {
  postMessage(bundle);
  close();
}

addEventListener('message', ({ data: order }: MessageEvent<Order>) => {
  if ('open' in order) {
    const take = (text: string) => {
      bundle.push(text);
      if (!isResting) pass();
    };
    socket = openTextSocket(order.open, order.protocol, take, end);
  } else if ('send' in order) {
    socket?.send(order.send);
  } else if (socket) {
    socket.close();
  } else {
    end();
  }
});
