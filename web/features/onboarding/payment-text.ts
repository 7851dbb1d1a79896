/*
 * Converts payment instructions between the plain text a user types and the HTML that is stored,
 * one div per line.
 */
import { escapeHtml } from '#core/outside-text/escape-html.ts';
import { decodeCharacterReferences, TAG } from '#documents/text/plain-text.ts';

const trimBlankLines = (text: string) => text.replaceAll(/\r\n?/g, '\n').replaceAll(/^\n+|\n+$/g, '');

export function paymentHtmlFromPlain(text: string): string {
  if (!text.trim()) return '';
  return trimBlankLines(text)
    .split('\n')
    .map((line) => `<div>${line ? escapeHtml(line) : '<br>'}</div>`)
    .join('');
}

export function paymentPlainFromHtml(html: string): string {
  // A <br> just before a closing tag is removed first, or an empty line's div would count as two
  // line breaks.
  const text = html
    .replaceAll(/<br\s*\/?>\s*(?=<\/(?:div|p|h[1-6]|li)>)/gi, '')
    .replaceAll(/<br\s*\/?>|<\/(?:p|div|h[1-6]|li|tr)>/gi, '\n')
    .replaceAll(TAG, '');
  // Decodes only after the tags are gone, so a typed "<Shop>" is not stripped as markup.
  return trimBlankLines(decodeCharacterReferences(text)).replaceAll(/\n{3,}/g, '\n\n');
}
