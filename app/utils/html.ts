// The one way for the backend's HTML into a page: what isn't on the lists is left out.
import createDOMPurify from 'dompurify';
import { picture } from './pictures';

const TAGS =
  'a b blockquote br caption code dd del div dl dt em figcaption figure h1 h2 h3 h4 h5 h6 hr i img ins li ol ' +
  'p pre s small span strong sub sup table tbody td tfoot th thead tr u ul';

const purify = createDOMPurify(window);

purify.addHook('uponSanitizeAttribute', (element, attribute) => {
  if (element.nodeName === 'IMG' && attribute.attrName === 'src') {
    attribute.attrValue = picture(attribute.attrValue);
  }
});
purify.addHook('afterSanitizeAttributes', (element) => {
  if (element.nodeName !== 'A') return;
  element.setAttribute('target', '_blank');
  element.setAttribute('rel', 'noopener noreferrer');
});

export function cleanHtml(html: string): string {
  return purify.sanitize(html, {
    ALLOWED_TAGS: TAGS.split(' '),
    ALLOWED_ATTR: ['href', 'src', 'alt', 'colspan', 'rowspan'],
    ALLOWED_URI_REGEXP: /^https?:\/\//i,
    ALLOW_DATA_ATTR: false,
    ALLOW_ARIA_ATTR: false,
  });
}
