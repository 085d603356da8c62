// The agent through whom the app was installed: the address that opened it names one.
const KEY = 'agentId';

export async function agentId(): Promise<string | null> {
  return new URLSearchParams(location.search).get(KEY);
}
