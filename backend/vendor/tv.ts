// A TV in the network of this machine: it answers who looks for one, plays what it is told with ffmpeg, and shows its
// screen at /vendor/tv. Like most, it takes MPEG-TS and no FLV.
import { spawn, type ChildProcess } from 'node:child_process';
import { createSocket, type Socket } from 'node:dgram';
import { XMLParser } from 'fast-xml-parser';
import type { FastifyInstance } from 'fastify';
import { escaped } from '../../host/escaped';
import { Refusal, refuseStrangers } from '../refusal';
import { settings } from '../settings';

const GROUP = '239.255.255.250';
const PORT = 1900;
const KIND = 'urn:schemas-upnp-org:device:MediaRenderer:1';
const HERE = '127.0.0.1';
/**
 * The JPEG end marker. ffmpeg writes its pictures one after another without lengths, so #play cuts
 * the stream at these two bytes.
 */
const END_OF_PICTURE = Buffer.from([0xff, 0xd9]);

/**
 * Split at spaces by #play, so no option here may contain one. The address follows as an argument
 * of its own and must come right after -i. The whitelist keeps ffmpeg from opening local files
 * that a playlist names.
 */
const READING = '-nostdin -loglevel fatal -protocol_whitelist http,https,tcp,tls -analyzeduration 500000 -i';
/**
 * No sound, eight pictures a second, 640 wide; -2 keeps the proportions with an even height, so
 * 1920x1080 becomes 640x360.
 */
const WRITING = '-an -vf fps=8,scale=640:-2 -c:v mjpeg -f image2pipe -';

/**
 * The keys become the last part of the control addresses in the description, the values the
 * namespace of the answers.
 */
const services = {
  AVTransport: 'urn:schemas-upnp-org:service:AVTransport:1',
  ConnectionManager: 'urn:schemas-upnp-org:service:ConnectionManager:1',
};
/**
 * NO_MEDIA_PRESENT lasts until the first address is set and does not come back, since the address
 * is not cleared. Play leads to TRANSITIONING, the first whole picture to PLAYING, a stop or the
 * end of ffmpeg to STOPPED.
 */
type State = 'NO_MEDIA_PRESENT' | 'STOPPED' | 'TRANSITIONING' | 'PLAYING';

/**
 * Senders choose their own prefixes, so these are dropped: s:Envelope is read as Envelope. Values
 * stay strings, so a title of digits keeps its leading zeros.
 */
const xml = new XMLParser({ removeNSPrefix: true, parseTagValue: false, htmlEntities: true });

export class Tv {
  /** Several backends on one machine have TVs of different names. */
  readonly name = settings.httpPort === 8081 ? '客厅电视' : `客厅电视 ${settings.httpPort}`;
  isOn = true;
  state: State = 'NO_MEDIA_PRESENT';
  address = '';
  title = '';
  /** Pictures shown since it was told to play. */
  pictures = 0;
  #picture: Buffer | undefined;
  /**
   * Also tells old from new: the handlers of a process that is no longer this one change nothing.
   */
  #player: ChildProcess | undefined;
  #radio: Socket | undefined;
  readonly #id = `uuid:simulated-tv-${settings.httpPort}`;

  /** Only this machine finds it. */
  listen() {
    const radio = createSocket({ type: 'udp4', reuseAddr: true });
    this.#radio = radio;
    // Without a listener an error event would end the process; this way the backend runs on
    // without a TV.
    radio.on('error', (fault) => console.error('No simulated TV:', fault.message));
    radio.on('message', (question, from) => {
      const text = question.toString('latin1');
      // The match stops before the carriage return. A question without this header leaves the
      // target empty and gets no answer.
      const [, target = ''] = /^st:[ \t]*(\S+)/im.exec(text) ?? [];
      if (!this.isOn || !text.startsWith('M-SEARCH') || ![KIND, 'ssdp:all'].includes(target)) return;
      // The two empty strings at the end make the blank line that closes the headers.
      const answer = [
        'HTTP/1.1 200 OK',
        'CACHE-CONTROL: max-age=1800',
        'EXT:',
        `LOCATION: http://${HERE}:${settings.httpPort}/vendor/tv/description.xml`,
        `ST: ${KIND}`,
        `USN: ${this.#id}::${KIND}`,
        '',
        '',
      ].join('\r\n');
      radio.send(answer, from.port, from.address, () => {});
    });
    radio.bind(PORT, () => {
      // addMembership needs a bound socket and throws at once, so its fault is passed on to the
      // handler above.
      try {
        radio.addMembership(GROUP, HERE);
      } catch (fault) {
        radio.emit('error', fault);
      }
    });
  }

  close() {
    this.#radio?.close();
    this.#stop();
  }

  turn(isOn: boolean) {
    this.isOn = isOn;
    // The address stays, so after turning on again a Play is enough; nothing resumes by itself.
    if (!isOn) this.#stop();
  }

  routes(server: FastifyInstance) {
    // A scope of its own keeps the hooks and the XML parser off the other routes of the server.
    server.register(async (scope) => {
      scope.addHook('onRequest', refuseStrangers);
      scope.addHook('onRequest', async ({ url }) => {
        if (!this.isOn && !url.endsWith('/state')) throw new Refusal('The TV is off', 503);
      });
      scope.addContentTypeParser('text/xml', { parseAs: 'string' }, (_request, body, done) =>
        done(null, xml.parse(body.toString())),
      );
      scope.get('/vendor/tv/description.xml', (_request, reply) =>
        reply.type('text/xml; charset="utf-8"').send(this.#description()),
      );
      scope.post<{ Params: { service: keyof typeof services }; Body: Envelope }>(
        '/vendor/tv/:service',
        ({ params: { service }, body }, reply) => {
          // The first element in the body names the action and its children are the values: Play
          // with an InstanceID of 0 gives 'Play' and { InstanceID: '0' }.
          const [[action, values]] = Object.entries(body.Envelope.Body);
          const answer = Object.entries(this.#obey(action, values));
          const fields = answer.map(([name, value]) => `<${name}>${escaped(value)}</${name}>`).join('');
          return reply
            .type('text/xml; charset="utf-8"')
            .send(
              '<?xml version="1.0"?><s:Envelope xmlns:s="http://schemas.xmlsoap.org/soap/envelope/"><s:Body>' +
                `<u:${action}Response xmlns:u="${services[service]}">${fields}</u:${action}Response>` +
                '</s:Body></s:Envelope>',
            );
        },
      );
      scope.get('/vendor/tv/state', () => {
        const { name, state, address, title, pictures } = this;
        return { name, state, address, title, pictures };
      });
      // The 204 reaches the screen as an empty blob, which its script tells by the size and does
      // not show.
      scope.get('/vendor/tv/picture', (_request, reply) =>
        this.#picture ? reply.type('image/jpeg').send(this.#picture) : reply.code(204).send(),
      );
      scope.get('/vendor/tv', (_request, reply) => reply.type('text/html; charset=utf-8').send(screen));
    });
  }

  #obey(action: string, values: Record<string, string>): Record<string, string> {
    switch (action) {
      case 'GetProtocolInfo':
        return { Source: '', Sink: 'http-get:*:video/mpeg:*,http-get:*:video/mp4:*' };
      case 'SetAVTransportURI': {
        // Checked before anything changes, so a refused address leaves the current one playing. It
        // also means that ffmpeg cannot take the address for an option.
        if (!/^https?:/.test(values.CurrentURI)) throw new Refusal('Resource not found', 500);
        this.#stop();
        this.address = values.CurrentURI;
        const [, title = ''] = /<dc:title>([^<]*)/.exec(values.CurrentURIMetaData) ?? [];
        this.title = title.replace(/&#(\d+);/g, (_sign, code) => String.fromCharCode(Number(code)));
        // #stop sets this only if there was an address before, so the first one needs it here.
        this.state = 'STOPPED';
        return {};
      }
      case 'Play':
        if (!this.address) throw new Refusal('Transition not available', 500);
        this.#play();
        return {};
      case 'Stop':
        this.#stop();
        return {};
      case 'GetTransportInfo':
        return { CurrentTransportState: this.state, CurrentTransportStatus: 'OK', CurrentSpeed: '1' };
      case 'GetMediaInfo':
        return { NrTracks: '1', CurrentURI: this.address };
      default:
        throw new Refusal('Invalid Action', 500);
    }
  }

  #play() {
    // Must come before the new state, which #stop would turn into STOPPED on a second Play.
    this.#stop();
    this.state = 'TRANSITIONING';
    // No shell is involved, so & and ? in the address reach ffmpeg unchanged.
    const player = spawn('ffmpeg', [...READING.split(' '), this.address, ...WRITING.split(' ')], {
      stdio: ['ignore', 'pipe', 'ignore'],
    });
    this.#player = player;
    let rest = Buffer.alloc(0);
    player.stdout.on('data', (piece: Buffer) => {
      rest = Buffer.concat([rest, piece]);
      const end = rest.lastIndexOf(END_OF_PICTURE);
      // Pieces end anywhere, even inside a marker, so bytes without one wait in `rest`. Data of a
      // killed player may still arrive and must not touch its successor's picture.
      if (end < 0 || this.#player !== player) return;
      const pictures = rest.subarray(0, end + 2);
      // Finds where the newest picture begins; -3 skips the marker at the very end. With markers
      // at 2 and 6, `pictures` is bytes 0 to 7, the search starts at 5 and finds 2, and the
      // picture is bytes 4 to 7.
      const start = pictures.lastIndexOf(END_OF_PICTURE, -3);
      this.#picture = pictures.subarray(start < 0 ? 0 : start + 2);
      rest = rest.subarray(end + 2);
      // Counts once per piece: of two pictures that arrive together only the later is shown.
      this.pictures++;
      this.state = 'PLAYING';
    });
    // Reached when the stream ends and when ffmpeg cannot be started. After a kill by #stop the
    // player is already another or none, so nothing happens.
    const end = () => {
      if (this.#player === player) this.#stop();
    };
    player.on('error', end);
    player.on('exit', end);
  }

  #stop() {
    this.#player?.kill('SIGKILL');
    this.#player = undefined;
    this.#picture = undefined;
    this.pictures = 0;
    if (this.address) this.state = 'STOPPED';
  }

  #description() {
    const list = Object.entries(services).map(
      ([name, type]) =>
        `<service><serviceType>${type}</serviceType><serviceId>urn:upnp-org:serviceId:${name}</serviceId>` +
        `<SCPDURL>/vendor/tv/description.xml</SCPDURL><controlURL>/vendor/tv/${name}</controlURL>` +
        `<eventSubURL>/vendor/tv/events</eventSubURL></service>`,
    );
    return (
      '<?xml version="1.0"?><root xmlns="urn:schemas-upnp-org:device-1-0"><specVersion><major>1</major><minor>0</minor></specVersion>' +
      `<device><deviceType>${KIND}</deviceType><friendlyName>${this.name}</friendlyName><manufacturer>-</manufacturer>` +
      `<modelName>-</modelName><UDN>${this.#id}</UDN><serviceList>${list.join('')}</serviceList></device></root>`
    );
  }
}

/**
 * What the parser makes of a request once prefixes are gone: action name, then argument name, then
 * text.
 */
interface Envelope {
  Envelope: { Body: Record<string, Record<string, string>> };
}

/**
 * The script waits 120 ms after a look has finished, so looks do not overlap. Earlier picture
 * addresses are revoked, as their blobs would otherwise pile up in memory.
 */
const screen = `<!doctype html>
<html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>电视（模拟）</title>
<style>
  body { font: 16px/1.5 system-ui, sans-serif; margin: 0; min-height: 100vh; display: grid; place-content: center; background: #d9d4cb; color: #555 }
  figure { margin: 0; width: min(86vw, 860px); text-align: center }
  #tv { position: relative; aspect-ratio: 16 / 9; background: #101216; border: 12px solid #1d1f24; border-radius: 10px; box-shadow: 0 18px 40px #0005; overflow: hidden }
  img { width: 100%; height: 100%; object-fit: contain; display: block } img:not([src]) { display: none }
  p { position: absolute; inset: 0; margin: 0; display: grid; place-content: center; color: #8a9098; font-size: 20px }
  figcaption { margin-top: 22px }
</style>
<figure><div id="tv"><p id="says"></p><img id="picture" alt=""></div><figcaption id="title"></figcaption></figure>
<script type="module">
  const waiting = { NO_MEDIA_PRESENT: '等待投屏', STOPPED: '已停止', TRANSITIONING: '正在加载…', PLAYING: '' };
  async function look() {
    const tv = await (await fetch('/vendor/tv/state')).json();
    says.textContent = waiting[tv.state];
    title.textContent = tv.name + (tv.state === 'PLAYING' ? ' · ' + tv.title : '');
    if (tv.state === 'PLAYING') {
      const frame = await (await fetch('/vendor/tv/picture')).blob();
      const earlier = picture.src;
      if (frame.size) picture.src = URL.createObjectURL(frame);
      URL.revokeObjectURL(earlier);
    } else picture.removeAttribute('src');
  }
  for (;;) {
    await look().catch(() => (says.textContent = '电视已关闭'));
    await new Promise((done) => setTimeout(done, 120));
  }
</script>
</html>`;
