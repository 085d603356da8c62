// The servers that the host may reach: those in the settings and those that the backend's configuration names.
import { ANY_PLATFORM } from './caller';
import { Refused } from './refused';

const FRESH = 30_000;
/** After a failure: the backend may only just be starting. */
const RETRY = 3_000;
/** As long as the app itself waits for its configuration. */
const PATIENCE = 60_000;

export class KnownHosts {
  private readonly fixed: ReadonlySet<string>;
  private configured: ReadonlySet<string> = new Set();
  /** Where the files of chats are sent: the only thing that other servers are given. */
  private upload: string | undefined;
  private isConfigured = false;
  private loadAgainAt = -Infinity;
  private loading: Promise<void> | undefined;

  constructor(
    hosts: readonly string[],
    private readonly apiUrl: string,
    private readonly now = () => performance.now(),
  ) {
    this.fixed = hostsIn(hosts);
  }

  /** `host` as in an address: the port only when it isn't the scheme's own. */
  async has(host: string) {
    if (this.fixed.has(host)) return true;
    return this.tell(() => this.configured.has(host));
  }

  /** In any form: as an address, with another port, or alone. Rejects for all others until the backend names its own. */
  async hasName(name: string) {
    const isNamed = (hosts: ReadonlySet<string>) =>
      [...hosts].some((host) => nameIn(host) === name.toLowerCase());
    if (isNamed(this.fixed) || (await this.tell(() => isNamed(this.configured)))) return true;
    if (!this.isConfigured) throw new Refused(502);
    return false;
  }

  takesFiles(address: URL) {
    return this.tell(() => address.href === this.upload);
  }

  private async tell(isKnown: () => boolean) {
    if (this.now() >= this.loadAgainAt) this.loading ??= this.load();
    // Known ones don't wait, and unknown ones don't hasten the next reading.
    if (!isKnown()) await this.loading;
    return isKnown();
  }

  private async load() {
    let pause = FRESH;
    try {
      const answer = await fetch(`${this.apiUrl}config`, {
        headers: { 'user-agent': ANY_PLATFORM },
        signal: AbortSignal.timeout(PATIENCE),
      });
      if (answer.status !== 200) throw new Error(`The backend answered ${answer.status}`);
      const config: { url?: Record<string, unknown> } = await answer.json();
      this.configured = hostsIn(Object.values(config.url ?? {}));
      this.isConfigured = true;
      const upload = `${config.url?.chatUploadUrl}upload`;
      this.upload = URL.canParse(upload) ? new URL(upload).href : undefined;
    } catch {
      // The hosts known so far stay good while the backend is away.
      pause = RETRY;
    }
    this.loadAgainAt = this.now() + pause;
    this.loading = undefined;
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
