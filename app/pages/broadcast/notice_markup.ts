// A room's notice is stored as HTML, a paragraph around what its anchor wrote. Whole tags in that, such as links, are
// markup; any other "<" was meant as it stands.
import { HTML_TAGS } from '../../utils/html_tags';

const NO_TAG = new RegExp(`<(?!/?(?:${HTML_TAGS.join('|')})(?: +[\\w-]+="[^"<>]*")* */?>)`, 'gi');

export function toNotice(text: string): string {
  return `<p>${text.replace(/<\/?p>/g, '').replace(NO_TAG, '&lt;')}</p>`;
}

/** What the anchor wrote. */
export function fromNotice(notice: string): string {
  return notice
    .replace(/<\/p>\s*<p>/g, '\n')
    .replace(/<\/?p>/g, '')
    .replaceAll('&lt;', '<');
}
