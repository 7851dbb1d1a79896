import { sanitizeRichTextHtml } from '#core/outside-text/sanitise.ts';
import { customerFacingNotes } from '#documents/text/closing-texts.ts';

const BLANK_LINE = '<br>';

/**
 * Brings sanitised payment instructions into one form, whatever editor or paste they came from:
 * plain single spaces, no empty markup, and one blank line at most between two payment methods.
 */
export function normalizeHtml(html: string): string {
  const tidied = html
    .replaceAll(/(?:&nbsp;|\s)+/g, ' ')
    .replaceAll(/ ?(<br>|<\/?div>) ?/g, '$1')
    .replaceAll(/<(strong|em|span)\b[^>]*>( ?)<\/\1>/g, '$2')
    .replaceAll('<div></div>', BLANK_LINE)
    .replaceAll('<br></div>', '</div>')
    .replaceAll(/<\/div>(?:<br>){2,}/g, `</div>${BLANK_LINE}`)
    .replaceAll(/(?:<br>){3,}/g, '<br><br>')
    .replaceAll(/^(?: |<br>)+|(?: |<br>)+$/g, '');
  // One removal can uncover another, and callers rely on a second pass changing nothing.
  return tidied === html ? html : normalizeHtml(tidied);
}

/** For an editor of payment instructions, and for whatever fills one. */
export function cleanPaymentDetails(html: string): string {
  return normalizeHtml(sanitizeRichTextHtml(html));
}

Object.assign(globalThis, { VexlaPaymentDetails: { normalizeHtml, stripWhmcsMirrorNotes: customerFacingNotes } });
