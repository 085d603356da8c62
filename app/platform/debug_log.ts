// Lines for the developer's console. No credential ever stands in one.

const SECRET =
  /^(authorization|token|password|auth|auth_key|code|paysign|access_?token|(wx|mp)?open_?id|cookie)$/i;
const IN_ADDRESS = /([?&](?:auth|auth_key|code|token|password|paySign)=)[^&#\s"]*/gi;

function masked(value: unknown): unknown {
  if (typeof value === 'string') return maskedText(value);
  if (Array.isArray(value)) return value.map(masked);
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(
    Object.entries(value).map(([key, each]) => [key, SECRET.test(key) ? '***' : masked(each)]),
  );
}

/** Answers carry JSON inside of texts, so texts are looked into as well. */
function maskedText(text: string): string {
  if (/^\s*["{[]/.test(text)) {
    try {
      return JSON.stringify(masked(JSON.parse(text)));
    } catch {
      // Not JSON after all.
    }
  }
  return text.replace(IN_ADDRESS, '$1***');
}

export function debugLog(label: string, value?: unknown): void {
  if (!import.meta.env.DEV) return;
  console.debug(maskedText(label), value === undefined ? '' : masked(value));
}
