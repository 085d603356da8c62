// A room's notice is stored as HTML, a paragraph around what its anchor wrote. Whole tags in that, such as links, are
// markup; any other "<" was meant as it stands.

/** A tag, if HTML has one of that name. Else a lone "<". */
const TAGS = /<(?:\/?([a-z][a-z\d]*)(?:\s+[\w-]+=(?:"[^"<>]*"|'[^'<>]*'|[^\s"'<>]+))*\s*\/?>)?/gi;

export function toNotice(text: string): string {
  const escaped = text
    .replace(/<\/?p>/g, '')
    .replace(TAGS, (found, name) => (name && isElement(name) ? found : found.replace('<', '&lt;')));
  return `<p>${escaped}</p>`;
}

/** Other editors write more kinds than the app shows. */
function isElement(name: string): boolean {
  return !(document.createElement(name) instanceof HTMLUnknownElement);
}

/** What the anchor wrote. */
export function fromNotice(notice: string): string {
  return notice
    .replace(/<\/p>\s*<p>/g, '\n')
    .replace(/<\/?p>/g, '')
    .replaceAll('&lt;', '<');
}
