import type { TenantSettings } from '#contract/tenants/settings.ts';
import { sanitizeRichTextHtml } from '#core/outside-text/sanitise.ts';
import { settingText } from '#core/tenant-settings.ts';
import { customerFacingNotes } from '#documents/text/closing-texts.ts';
import { plainPrintText } from '#documents/text/plain-text.ts';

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

export const companyPaymentDetails = (settings: TenantSettings | undefined) =>
  settingText(settings, 'paymentDetails', 'invoicePaymentDetails');

const wordsOf = (html: string) => plainPrintText(html).replaceAll(/\s+/g, ' ');

function isFormer(html: string, { formerPaymentDetails = [] }: TenantSettings): boolean {
  const words = wordsOf(html);
  return formerPaymentDetails.some((former) => wordsOf(former) === words);
}

/** The company's new instructions, and the former ones, by which the documents that hold a copy are known. */
export function changedPaymentDetails(settings: TenantSettings, html: string): TenantSettings {
  const before = companyPaymentDetails(settings);
  const isReplaced = wordsOf(before) !== '' && before !== html && !isFormer(before, settings);
  return {
    paymentDetails: html,
    invoicePaymentDetails: html,
    ...(isReplaced && { formerPaymentDetails: [...(settings.formerPaymentDetails ?? []), before] }),
  };
}

/** A document's own instructions. Where it has none, or a copy of the company's former ones, the present ones count. */
export function presentPaymentDetails(own: string | undefined, settings: TenantSettings | undefined): string {
  return own?.trim() && !isFormer(own, settings ?? {}) ? own : companyPaymentDetails(settings);
}

Object.assign(globalThis, { VexlaPaymentDetails: { normalizeHtml, stripWhmcsMirrorNotes: customerFacingNotes } });
