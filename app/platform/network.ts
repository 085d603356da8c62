// Which network the phone is on.
export type NetworkKind = 'mobile' | 'wifi' | 'none';

interface Connection extends EventTarget {
  readonly type?: string;
}

function connection(): Connection | undefined {
  return 'connection' in navigator && navigator.connection instanceof EventTarget
    ? navigator.connection
    : undefined;
}

export const network = {
  /** Many browsers only say that they are online; that counts as Wi-Fi. */
  current(): NetworkKind {
    if (!navigator.onLine) return 'none';
    return connection()?.type === 'cellular' ? 'mobile' : 'wifi';
  },

  /** Null while it isn't sure that there is one; its real name no browser tells. */
  wifiName(): string | null {
    return connection()?.type === 'wifi' ? '<unknown ssid>' : null;
  },

  onChange(handler: (kind: NetworkKind) => void): () => void {
    const tell = () => handler(network.current());
    const sources: [EventTarget | undefined, string][] = [
      [window, 'online'],
      [window, 'offline'],
      [connection(), 'change'],
    ];
    for (const [source, type] of sources) source?.addEventListener(type, tell);
    return () => {
      for (const [source, type] of sources) source?.removeEventListener(type, tell);
    };
  },

  /** The phone has a network again. */
  onReturn(handler: () => void): () => void {
    window.addEventListener('online', handler);
    return () => window.removeEventListener('online', handler);
  },
};
