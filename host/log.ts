// What the host tells its operator: a line of JSON for each fault, and none for what goes well. Headers, bodies and what
// follows the "?" of an address stay out: they hold tokens.

/** In milliseconds. A backend that is away would else be told with every request. */
const ONCE_IN = 10_000;

export const log = {
  level: 'warn',
  base: undefined,
  timestamp: () => `,"time":"${new Date().toISOString()}"`,
  formatters: { level: (level: string) => ({ level }) },
  serializers: {
    req: ({ method, url }: { method: string; url: string }) => ({ method, path: url.split('?')[0] }),
    err: tellFault,
  },
  hooks: { logMethod: onceInAWhile() },
};

// Errors can carry whole requests with them.
function tellFault({ name, message, stack = '', cause }: Error): {
  type: string;
  message: string;
  stack: string;
} {
  const inner = cause instanceof Error ? { cause: tellFault(cause) } : {};
  return { type: name, message, stack, ...inner };
}

function onceInAWhile() {
  const told = new Set<string>();
  return function (this: unknown, line: [unknown, ...unknown[]], write: (...line: unknown[]) => void) {
    const [about, text = about] = line;
    const fault = [about, Object(about).err].find((part) => part instanceof Error);
    const kind = `${text} ${fault?.message}`;
    // Phones leave all the time.
    if (fault?.name === 'AbortError' || told.has(kind)) return;
    if (told.size === 0) setTimeout(() => told.clear(), ONCE_IN).unref();
    told.add(kind);
    write.apply(this, line);
  };
}
