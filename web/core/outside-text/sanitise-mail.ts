import DOMPurify from 'dompurify';
import {
  FOLLOWABLE_LINK,
  INLINE_PICTURE,
  LETTER_ATTRIBUTES,
  LETTER_TAGS,
  safeDeclarations,
} from '#contract/mail/letter-styles.ts';
import { HELD_SOURCE } from '#contract/mail/letter.ts';

/** Any other class would borrow the page's own styles. */
const OWN_CLASS = /^(vx-(sig|cite)(-\w+)?|plain-line)$/;

// oxlint-disable-next-line no-restricted-properties -- read only
export const markupOf = (element: Element) => element.innerHTML;

export function setOrRemove(element: Element, attribute: string, value: string): void {
  if (value) element.setAttribute(attribute, value);
  else element.removeAttribute(attribute);
}

/** The result lies in a document of its own, where nothing runs or loads. */
function purify(html: string, moreTags: string[] = []): HTMLElement {
  const ALLOWED_TAGS = [...LETTER_TAGS, ...moreTags];
  const ALLOWED_ATTR = [...LETTER_ATTRIBUTES, HELD_SOURCE];
  const body = DOMPurify.sanitize(html, {
    ALLOWED_TAGS,
    ALLOWED_ATTR,
    ALLOW_DATA_ATTR: false,
    FORCE_BODY: true,
    RETURN_DOM: true,
  });
  if (!(body instanceof HTMLElement)) return document.createElement('div');
  for (const styled of body.querySelectorAll('[style]')) {
    setOrRemove(styled, 'style', safeDeclarations(styled.getAttribute('style') ?? '').join(';'));
  }
  return body;
}

function settleImages(body: HTMLElement, withRemote: boolean): void {
  for (const image of body.querySelectorAll('img')) {
    const source = (image.getAttribute('src') ?? image.getAttribute(HELD_SOURCE) ?? '').trim();
    const remote = withRemote && /^(https?:)?\/\//i.test(source) ? source.replace(/^(https?:)?/i, 'https:') : '';
    setOrRemove(image, 'src', INLINE_PICTURE.test(source) ? source : remote);
    image.removeAttribute(HELD_SOURCE);
  }
}

const OPENS_APART = { target: '_blank', rel: 'noopener noreferrer nofollow' };

/** For what a person writes: a draft, a signature or a paste. Keeps inline styles, and the signature and quote markup. */
export function sanitizeDraftHtml(html: string): string {
  const body = purify(html);
  settleImages(body, true);
  for (const element of body.querySelectorAll('[class]')) {
    setOrRemove(element, 'class', [...element.classList].filter((name) => OWN_CLASS.test(name)).join(' '));
  }
  for (const link of body.querySelectorAll('.vx-cite a[href]')) Object.assign(link, OPENS_APART);
  return markupOf(body);
}

/** For a received letter, which may keep its style sheets as it is shown in a frame of its own, and its buttons for the caller to settle. */
export function sanitizeReceivedLetter(html: string, withRemoteImages: boolean): HTMLElement {
  const body = purify(html, ['style', 'button']);
  settleImages(body, withRemoteImages);
  for (const link of body.querySelectorAll('a')) {
    if (!FOLLOWABLE_LINK.test(link.getAttribute('href') ?? '')) link.removeAttribute('href');
    Object.assign(link, OPENS_APART);
  }
  return body;
}
