// Pages of the web: what can be known of them, and how they can be shown.
import { record, text, truth } from '../model/codec';
import { askHost } from './host';
import { reach } from './relay';

export interface WebPage {
  address: string;
  title: string;
  /** Null where the page can't be shown inside the app. */
  frame: { address: string; sandbox: string } | null;
}

const FoundPage = record('FoundPage', { address: text, title: text, canFrame: truth });

const RIGHTS = 'allow-scripts allow-forms allow-popups allow-popups-to-escape-sandbox';

export const webPages = {
  async find(address: string): Promise<WebPage> {
    const url = `/web-page?${new URLSearchParams({ address })}`;
    const found = await askHost(url, FoundPage);
    if (!found.ok) return { address, title: '', frame: null };
    const { title, canFrame } = found.value;
    const target = found.value.address ?? address;
    const framed = reach(target);
    // A page of the app's own origin must not have that origin's rights.
    const isForeign = new URL(framed, location.href).origin !== location.origin;
    return {
      address: target,
      title: readTitle(title ?? ''),
      frame: canFrame
        ? { address: framed, sandbox: isForeign ? `${RIGHTS} allow-same-origin` : RIGHTS }
        : null,
    };
  },

  openOutside(address: string): void {
    if (/^https?:\/\//i.test(address)) window.open(address, '_blank', 'noopener');
  },
};

/** As the browser reads it: escapes and line breaks resolved. */
function readTitle(written: string): string {
  return new DOMParser().parseFromString(`<title>${written}</title>`, 'text/html').title;
}
