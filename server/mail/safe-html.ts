/*
 * Strips mail markup down to the allowed tags, attributes and style declarations. Letter bodies
 * and signatures share one routine and differ in the callback that places a remote image: a
 * signature keeps its address as src, while a body moves it to the held attribute and counts it.
 */
import sanitizeHtml from 'sanitize-html';
import { INLINE_PICTURE, LETTER_ATTRIBUTES, LETTER_TAGS, safeDeclarations } from '#contract/mail/letter-styles.ts';
import { HELD_SOURCE, type MailMessage } from '#contract/mail/letter.ts';

const REMOTE = /^\s*(https?:)?\/\//i;

function sanitise(
  html: string,
  placeRemoteImage: (source: string) => sanitizeHtml.Attributes,
  allowedTags = LETTER_TAGS,
): string {
  // Anything that is neither remote nor an inline picture gives false, which spreads to nothing,
  // so an img with src `/api/mail/me` is left without a source.
  const sourceOf = (src: string) => (REMOTE.test(src) ? placeRemoteImage(src) : INLINE_PICTURE.test(src) && { src });
  return sanitizeHtml(html, {
    allowedTags,
    allowedAttributes: { '*': LETTER_ATTRIBUTES, img: [HELD_SOURCE] },
    allowedSchemesByTag: { img: ['data', 'http', 'https'] },
    nonTextTags: ['script', 'style', 'textarea', 'option', 'title'],
    parseStyleAttributes: false,
    transformTags: {
      '*'(tagName, { style = '', src = '', [HELD_SOURCE]: _forged, ...attributes }) {
        // The held attribute is taken out of every tag first, so a letter cannot bring its own;
        // only the callback puts one back.
        const kept = safeDeclarations(style).join(';');
        return {
          tagName,
          attribs: { ...attributes, ...(kept && { style: kept }), ...(tagName === 'img' && sourceOf(src)) },
        };
      },
    },
  });
}

export const safeSignatureHtml = (html: string) => sanitise(html, (src) => ({ src }));

/** A letter's markup as it is served: nothing in it runs, its remote images are held back and counted, and a reply can tell its buttons from its text. */
export function safeBody(html: string | undefined): Pick<MailMessage, 'bodyHtml' | 'blockedRemoteImages'> {
  if (!html) return {};
  let blockedRemoteImages = 0;
  const holdBack = (source: string) => {
    blockedRemoteImages += 1;
    return { [HELD_SOURCE]: source };
  };
  const bodyHtml = sanitise(html, holdBack, [...LETTER_TAGS, 'button']);
  return { bodyHtml, blockedRemoteImages };
}
