import { decodeCharacterReferences, TAG } from './plain-text.ts';

const HIDDEN_ELEMENT = /<(script|style|template|noscript)\b[^>]*>[\s\S]*?<\/\1>/gi;
const BLOCK_TAG =
  /<\/?(?:address|article|blockquote|br|div|h[1-6]|li|ol|p|section|table|tbody|td|tfoot|th|thead|tr|ul)\b[^<>]*>/gi;
/** What the billing connector writes into the descriptions of the items it imports. */
const DIAGNOSTIC_LINE = /^(?:[•*-]\s*)?WHMCS\s+(?:source|item\s*ID|group|status)\s*:/i;

/** Plain lines from a description that may hold the billing system's HTML. */
export function normalizeLineDescription(description: string | null | undefined): string {
  return decodeCharacterReferences((description ?? '').replaceAll(/<!--[\s\S]*?-->/g, ''))
    .replaceAll(/<\/\s*([a-z][a-z\d]*)\s*>/gi, '</$1>')
    .replaceAll(HIDDEN_ELEMENT, '')
    .replaceAll(/<li\b[^<>]*>/gi, '\n• ')
    .replaceAll(BLOCK_TAG, '\n')
    .replaceAll(TAG, ' ')
    .replaceAll('\r', '')
    .split('\n')
    .map((line) =>
      line
        .replaceAll(/[ \t\f\v]+/g, ' ')
        .trim()
        .replace(/^(?:•\s*){2,}/, '• '),
    )
    .filter((line) => line && !DIAGNOSTIC_LINE.test(line))
    .join('\n');
}

/** Editors keep an item's name and its detail in one field, the name on the first line. */
export function splitLineDescription(description: string | null | undefined): { title: string; body: string[] } {
  const [title = '', ...body] = normalizeLineDescription(description).split('\n');
  return { title, body };
}
