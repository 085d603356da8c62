// One TV of the network, driven by UPnP: XML messages over http.
import { setTimeout as pause } from 'node:timers/promises';
import { XMLParser } from 'fast-xml-parser';
import { escaped } from '../escaped';
import type { Finding } from './find_receivers';

const ANSWER_TIMEOUT = 5_000;
const LONGEST_ANSWER = 256 * 1024;
/** Some TVs open a player first. */
const START_TIMEOUT = 30_000;
const LOOK_EVERY = 250;

const TRANSPORT = 'urn:schemas-upnp-org:service:AVTransport';
const LIVE = 'DLNA.ORG_OP=00;DLNA.ORG_CI=0;DLNA.ORG_FLAGS=01700000000000000000000000000000';

interface Service {
  serviceType?: string;
  controlURL?: string;
}
interface Device {
  friendlyName?: string;
  serviceList?: { service?: Service[] };
  deviceList?: { device?: Device[] };
}

interface Programme {
  address: string;
  /** Such as video/mpeg. */
  kind: string;
  title: string;
}

const xml = new XMLParser({
  removeNSPrefix: true,
  parseTagValue: false,
  htmlEntities: true,
  isArray: (name) => name === 'service' || name === 'device',
});

export class Receiver {
  readonly ip: string;

  private constructor(
    readonly name: string,
    readonly hostIp: string,
    private readonly location: URL,
    private readonly services: readonly Service[],
  ) {
    this.ip = location.hostname;
  }

  /** Throws when what answers there is no TV that can be driven. */
  static async at({ location, hostIp }: Finding): Promise<Receiver> {
    const { root }: { root: { device: Device[] } } = xml.parse(await read(location));
    const [device] = root.device;
    const receiver = new Receiver(String(device.friendlyName), hostIp, location, servicesOf(device));
    receiver.find(TRANSPORT);
    return receiver;
  }

  /** Resolves once the picture moves. */
  async play({ address, kind, title }: Programme): Promise<void> {
    // Many refuse a new address while they play.
    await this.stop().catch(() => {});
    await this.call(TRANSPORT, 'SetAVTransportURI', {
      InstanceID: '0',
      CurrentURI: address,
      CurrentURIMetaData:
        '<DIDL-Lite xmlns="urn:schemas-upnp-org:metadata-1-0/DIDL-Lite/" xmlns:dc="http://purl.org/dc/elements/1.1/"' +
        ' xmlns:upnp="urn:schemas-upnp-org:metadata-1-0/upnp/"><item id="0" parentID="-1" restricted="1">' +
        `<dc:title>${escaped(title)}</dc:title><upnp:class>object.item.videoItem</upnp:class>` +
        `<res protocolInfo="http-get:*:${kind}:${LIVE}">${escaped(address)}</res></item></DIDL-Lite>`,
    });
    const end = performance.now() + START_TIMEOUT;
    await this.call(TRANSPORT, 'Play', { InstanceID: '0', Speed: '1' }).catch((fault) => {
      // Some answer nothing until they play.
      if (fault.name !== 'TimeoutError') throw fault;
    });
    while (!(await this.isPlaying().catch(() => false))) {
      if (performance.now() > end) {
        // It may begin yet, and no phone would know. By now it may have been given something else.
        if ((await this.address()) === address) await this.stop();
        throw new Error(`${this.name} doesn't begin`);
      }
      await pause(LOOK_EVERY);
    }
  }

  async stop(): Promise<void> {
    await this.call(TRANSPORT, 'Stop', { InstanceID: '0' });
  }

  /** `orLoads`: or waits for the stream, as it may at any time on a slow network. */
  async isPlaying(orLoads = false): Promise<boolean> {
    const { CurrentTransportState } = await this.call(TRANSPORT, 'GetTransportInfo', { InstanceID: '0' });
    return CurrentTransportState === 'PLAYING' || (orLoads && CurrentTransportState === 'TRANSITIONING');
  }

  /** What it was told last, by whomever. */
  async address(): Promise<string | undefined> {
    return (await this.call(TRANSPORT, 'GetMediaInfo', { InstanceID: '0' })).CurrentURI;
  }

  private find(type: string) {
    const service = this.services.find(({ serviceType }) => String(serviceType).startsWith(`${type}:`));
    const control = new URL(String(service?.controlURL), this.location);
    if (!service || control.hostname !== this.ip) throw new Error(`${this.name} has no ${type}`);
    return { type: String(service.serviceType), control };
  }

  private async call(service: string, action: string, values: Record<string, string>) {
    const { type, control } = this.find(service);
    const fields = Object.entries(values).map(([name, value]) => `<${name}>${escaped(value)}</${name}>`);
    const answer = await read(control, {
      method: 'POST',
      headers: { 'content-type': 'text/xml; charset="utf-8"', soapaction: `"${type}#${action}"` },
      body:
        '<?xml version="1.0" encoding="utf-8"?><s:Envelope xmlns:s="http://schemas.xmlsoap.org/soap/envelope/"' +
        ' s:encodingStyle="http://schemas.xmlsoap.org/soap/encoding/"><s:Body>' +
        `<u:${action} xmlns:u="${escaped(type)}">${fields.join('')}</u:${action}></s:Body></s:Envelope>`,
    });
    const { Envelope }: { Envelope: { Body: Record<string, Record<string, string>> } } = xml.parse(answer);
    return Envelope.Body[`${action}Response`] || {};
  }
}

function servicesOf(device: Device): Service[] {
  const inner = device.deviceList?.device ?? [];
  return [...(device.serviceList?.service ?? []), ...inner.flatMap(servicesOf)];
}

async function read(address: URL, request?: RequestInit): Promise<string> {
  const signal = AbortSignal.timeout(ANSWER_TIMEOUT);
  const answer = await fetch(address, { ...request, redirect: 'error', signal });
  if (!answer.ok) throw new Error(`${address.host} answered ${answer.status}`);
  const decoder = new TextDecoder();
  let text = '';
  for await (const piece of answer.body ?? []) {
    text += decoder.decode(piece, { stream: true });
    if (text.length > LONGEST_ANSWER) throw new Error(`${address.host} doesn't come to an end`);
  }
  return text;
}
