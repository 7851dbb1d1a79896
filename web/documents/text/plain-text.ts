/** `<` opens a tag only before a letter or `/`, so `Bolts <10mm, nuts >5mm` is plain text. */
export const TAG = /<[a-z/][^<>]*>/gi;

const NAMED_REFERENCES = new Map(
  Object.entries({
    amp: '&',
    apos: "'",
    bull: '•',
    copy: '©',
    deg: '°',
    euro: '€',
    frac12: '½',
    frac14: '¼',
    frac34: '¾',
    gt: '>',
    hellip: '…',
    ldquo: '“',
    lsquo: '‘',
    lt: '<',
    mdash: '—',
    middot: '·',
    nbsp: ' ',
    ndash: '–',
    pound: '£',
    quot: '"',
    rdquo: '”',
    reg: '®',
    rsquo: '’',
    sup2: '²',
    sup3: '³',
    times: '×',
    trade: '™',
  }),
);

/** Any other name, such as `&eacute;`, is known to the web view. */
function decodeByParser(reference: string): string {
  if (typeof DOMParser === 'undefined') return reference;
  return new DOMParser().parseFromString(reference, 'text/html').body.textContent;
}

function decodeReference(reference: string, name: string): string {
  if (!name.startsWith('#')) return NAMED_REFERENCES.get(name.toLowerCase()) ?? decodeByParser(reference);
  const codePoint = Number(`0${name.slice(1)}`);
  const isSurrogate = codePoint >= 0xd8_00 && codePoint <= 0xdf_ff;
  return codePoint > 0 && codePoint <= 0x10_ff_ff && !isSurrogate ? String.fromCodePoint(codePoint) : reference;
}

export function decodeCharacterReferences(text: string): string {
  return text.replaceAll(/&(#x[\da-f]+|#\d+|[a-z][a-z\d]*);/gi, decodeReference);
}

/** The words of a text that may hold markup; line breaks and paragraphs stay lines. */
export function plainPrintText(text: string | null | undefined): string {
  const withoutTags = (text ?? '').replaceAll(/<br\s*\/?>|<\/(?:div|p|li)>/gi, '\n').replaceAll(TAG, ' ');
  return decodeCharacterReferences(withoutTags)
    .replaceAll(/[ \t]+/g, ' ')
    .replaceAll(/ ?\n ?/g, '\n')
    .trim();
}
