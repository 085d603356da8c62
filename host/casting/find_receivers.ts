// Asks the host's networks for TVs that play what they are told (UPnP media renderers).
// Written by hand, since the packages for it end the process on packets that miss a header.
import { createSocket, type RemoteInfo, type Socket } from 'node:dgram';
import { networkInterfaces } from 'node:os';

const GROUP = '239.255.255.250';
const PORT = 1900;
const QUESTION = [
  'M-SEARCH * HTTP/1.1',
  `HOST: ${GROUP}:${PORT}`,
  'MAN: "ssdp:discover"',
  'MX: 1',
  'ST: urn:schemas-upnp-org:device:MediaRenderer:1',
  '',
  '',
].join('\r\n');
// Packets get lost.
const ASKED_AT = [0, 400, 1_000];

export interface Finding {
  /** Where the TV describes itself. */
  location: URL;
  /** The host's own address in the TV's network. */
  hostIp: string;
}

/** Goes on until `signal` ends it; names a TV once for each of its answers. */
export function findReceivers(onFound: (finding: Finding) => void, signal: AbortSignal) {
  const addresses = Object.values(networkInterfaces())
    .flatMap((each) => each ?? [])
    .filter(({ family }) => family === 'IPv4');
  for (const { address: hostIp } of addresses) {
    const socket = createSocket({ type: 'udp4', signal });
    // A network that can't be asked has no TVs.
    socket.on('error', () => {});
    socket.on('message', (answer, from) => {
      const location = locationIn(answer, from);
      if (location) onFound({ location, hostIp });
    });
    socket.bind(0, hostIp, () => ask(socket, hostIp, signal));
  }
}

function ask(socket: Socket, hostIp: string, signal: AbortSignal) {
  try {
    socket.setMulticastInterface(hostIp);
  } catch {
    return;
  }
  const timers = ASKED_AT.map((time) => setTimeout(() => socket.send(QUESTION, PORT, GROUP, () => {}), time));
  signal.addEventListener('abort', () => timers.forEach(clearTimeout));
}

/** A TV speaks for itself only, so that no answer leads the host elsewhere. */
function locationIn(answer: Buffer, from: RemoteInfo): URL | undefined {
  const [, address = ''] = /^location:[ \t]*(\S+)/im.exec(answer.toString('latin1')) ?? [];
  const location = URL.canParse(address) ? new URL(address) : undefined;
  return location?.protocol === 'http:' && location.hostname === from.address ? location : undefined;
}
