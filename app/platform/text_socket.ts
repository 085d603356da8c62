// A socket that carries texts.

export interface TextSocket {
  /** Texts sent during the handshake go out after it; into a closed socket they vanish. */
  send(text: string): void;
  close(): void;
}

export function openTextSocket(
  address: string,
  protocol: string,
  onText: (text: string) => void,
  onClosed = () => {},
): TextSocket {
  const socket = new WebSocket(address, protocol);
  const waiting: string[] = [];
  let isClosed = false;
  socket.addEventListener('open', () => {
    for (const text of waiting.splice(0)) socket.send(text);
  });
  socket.addEventListener('message', ({ data }) => {
    if (!isClosed && typeof data === 'string') onText(data);
  });
  socket.addEventListener('close', onClosed);
  return {
    send(text) {
      if (socket.readyState === WebSocket.CONNECTING) waiting.push(text);
      else if (socket.readyState === WebSocket.OPEN) socket.send(text);
    },
    close() {
      isClosed = true;
      socket.close();
    },
  };
}
