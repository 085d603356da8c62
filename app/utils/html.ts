// The one way for the backend's HTML into a page: what isn't on the lists is left out.
import createDOMPurify from 'dompurify';
import { HTML_TAGS } from './html_tags';
import { isFromPictureHost, picture } from './pictures';

/** Attributes that aren't addresses. */
const NUMBERS = ['width', 'height', 'colspan', 'rowspan'];

const purify = createDOMPurify(window);

purify.addHook('beforeSanitizeAttributes', (element) => {
  // Articles copied from elsewhere have their pictures there, for a script to load: `src` is a stand-in, if anything.
  const awaited = element.nodeName === 'IMG' ? element.getAttribute('data-src') : null;
  if (!awaited || !/^\s*(https?:)?\/\//i.test(awaited)) return;
  const shown = element.getAttribute('src') ?? '';
  // Unless the operator has copied them: a mere path leads there, too.
  const isStandIn = /^\s*(data:|(https?:)?\/\/|$)/i.test(shown) && !isFromPictureHost(shown);
  if (isStandIn) element.setAttribute('src', awaited);
});
purify.addHook('uponSanitizeAttribute', (element, attribute) => {
  // Web pages often leave the scheme to the browser.
  if (attribute.attrName === 'href' || attribute.attrName === 'src') {
    attribute.attrValue = attribute.attrValue.replace(/^\s*\/\//, 'https://');
  }
  if (element.nodeName === 'IMG' && attribute.attrName === 'src') {
    attribute.attrValue = picture(attribute.attrValue);
  }
  // People write addresses as they say them.
  if (attribute.attrName === 'href' && /^[\w-]+(\.[\w-]+)+([/?#]|$)/.test(attribute.attrValue)) {
    attribute.attrValue = `https://${attribute.attrValue}`;
  }
});
purify.addHook('afterSanitizeAttributes', (element) => {
  // Sizes keep a picture's place until it is there; anything else takes what room there is.
  if (element.nodeName !== 'IMG' || !hasPlausibleSize(element)) {
    element.removeAttribute('width');
    element.removeAttribute('height');
  }
  if (element.nodeName !== 'A') return;
  element.setAttribute('target', '_blank');
  element.setAttribute('rel', 'noopener noreferrer');
});

function hasPlausibleSize(picture: Element): boolean {
  const shape = Number(picture.getAttribute('width')) / Number(picture.getAttribute('height'));
  return shape > 0.2 && shape < 20;
}

export function cleanHtml(html: string): string {
  return purify.sanitize(html, {
    ALLOWED_TAGS: HTML_TAGS,
    ALLOWED_ATTR: ['href', 'src', 'alt', ...NUMBERS],
    ADD_URI_SAFE_ATTR: NUMBERS,
    ALLOWED_URI_REGEXP: /^https?:\/\//i,
    ALLOW_DATA_ATTR: false,
    ALLOW_ARIA_ATTR: false,
  });
}
