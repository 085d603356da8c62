// The servers that the host may reach: those in the settings, and those that the backend names, in its configuration or
// as places from which rooms are played.
import type { FastifyBaseLogger } from 'fastify';
import { ANY_PLATFORM } from './caller';
import { Reading } from './reading';
import { Refused } from './refused';

/** As long as the app itself waits for its configuration. */
const PATIENCE = 60_000;
/** So long (ms) after the host's own start, its backend may only just be starting as well. */
export const STARTING = 10_000;

/** So long (ms) apps may hold to what they were told. Some backends name another of their servers in each answer. */
const REMEMBERED = 3_600_000;

/** When (ms) each was named last. */
type Named = ReadonlyMap<string, number>;
const NONE: Named = new Map();

export class KnownHosts {
  private readonly fixed;
  private readonly configuration: Reading<{ hosts: Named; uploads: Named }>;
  /** Where rooms are played from. Asked for only when the configuration doesn't name a host. */
  private readonly rooms: Reading<{ hosts: Named }>;

  constructor(
    hosts: readonly string[],
    private readonly apiUrl: string,
    private readonly log: Pick<FastifyBaseLogger, 'warn'>,
    private readonly now = () => performance.now(),
  ) {
    this.fixed = hostsIn(hosts);
    this.configuration = new Reading(() => this.readConfiguration(), { hosts: NONE, uploads: NONE }, now);
    this.rooms = new Reading(() => this.readRooms(), { hosts: NONE }, now);
  }

  /** `host` as in an address: the port only when it isn't the scheme's own. */
  async has(host: string) {
    if (this.fixed.has(host)) return true;
    const isKnown = () => this.names(host);
    return (await this.configuration.tell(isKnown)) || this.rooms.tell(isKnown);
  }

  /** As far as is known by now. */
  names(host: string) {
    const { configuration, rooms } = this;
    return [this.fixed, configuration.value.hosts, rooms.value.hosts].some((hosts) => hosts.has(host));
  }

  /** In any form: as an address, with another port, or alone. Rejects for all others until the backend names its own. */
  async hasName(name: string) {
    const { configuration } = this;
    const isNamed = (hosts: Iterable<string>) =>
      [...hosts].some((host) => nameIn(host) === name.toLowerCase());
    if (isNamed(this.fixed) || (await configuration.tell(() => isNamed(configuration.value.hosts.keys()))))
      return true;
    if (!configuration.isDone) throw new Refused(502);
    return false;
  }

  takesFiles(address: URL) {
    return this.configuration.tell(() => this.configuration.value.uploads.has(address.href));
  }

  /** Lets the operator hear of a wrong API_URL before the first phone comes. */
  async look() {
    await this.configuration.tell(() => true);
  }

  private async readConfiguration() {
    try {
      const answer = await this.ask('config');
      const { url }: { url?: Record<string, unknown> } = await answer.json();
      if (!url) throw new Error('The backend answered something else');
      if (answer.redirected) {
        const { origin, pathname } = new URL(answer.url);
        this.log.warn(
          `API_URL leads on to ${origin}${pathname}. Name that place itself: what phones send gets lost on the way`,
        );
      }
      const upload = `${url.chatUploadUrl}upload`;
      const { hosts, uploads } = this.configuration.value;
      return {
        hosts: this.remember(hostsIn(Object.values(url)), hosts),
        uploads: this.remember(URL.canParse(upload) ? [new URL(upload).href] : [], uploads),
      };
    } catch (fault) {
      if (this.now() > STARTING) this.log.warn(fault, 'API_URL gives no configuration');
      throw fault;
    }
  }

  private async readRooms() {
    // Those that follow hardly have other hosts.
    const answer = await this.ask('live/list?page=1&num=100');
    const rooms: ({ flv?: unknown } | null)[] = await answer.json();
    return { hosts: this.remember(hostsIn(rooms.map((room) => room?.flv)), this.rooms.value.hosts) };
  }

  private remember(latest: Iterable<string>, earlier: Named): Named {
    const now = this.now();
    const recent = [...earlier].filter(([, time]) => now - time < REMEMBERED);
    return new Map([...recent, ...Array.from(latest, (name) => [name, now] as const)]);
  }

  private async ask(path: string) {
    const answer = await fetch(this.apiUrl + path, {
      headers: { 'user-agent': ANY_PLATFORM },
      signal: AbortSignal.timeout(PATIENCE),
    });
    if (answer.status !== 200) throw new Error(`The backend answered ${answer.status}`);
    return answer;
  }
}

/** Of whole addresses as well as bare host names, as the configuration holds them. */
export function hostsIn(values: readonly unknown[]) {
  const addresses = values
    .filter((value) => typeof value === 'string' && value !== '')
    .map((value) => (String(value).includes('://') ? String(value) : `http://${value}`));
  const hosts = addresses
    .filter((address) => URL.canParse(address))
    .map((address) => new URL(address).host.toLowerCase());
  // In a secure address, that port goes without saying.
  return new Set([...hosts, ...hosts.map((host) => host.replace(/:443$/, ''))]);
}

const nameIn = (host: string) => host.replace(/:\d+$/, '');
