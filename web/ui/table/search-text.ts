// What a screen shows is written otherwise than what a record stores: 1,500.00 for 1500, and +255 655 333 444 for
// 0655333444. Both sides of a search are brought into one form, so that text copied from the screen is found.

/** Commas between thousands and zeros at the end of decimals say nothing. */
function plainFigures(text: string): string {
  return text
    .toLowerCase()
    .replaceAll(/(?<=\d),(?=\d{3}(?!\d))/g, '')
    .replaceAll(/(?<=\d)\.(\d*?)0*(?![\d.])/g, (_zeros, decimals: string) => (decimals ? `.${decimals}` : ''));
}

const PHONE = /\+?\d[\d -]{7,14}\d/g;

/** A number that may be a phone's is found as it is dialled at home and abroad, in one piece. */
function diallings(text: string): string[] {
  return (text.match(PHONE) ?? []).flatMap((written) => {
    const digits = written.replaceAll(/\D/g, '');
    if (/^255\d{9}$/.test(digits)) return [digits, `0${digits.slice(3)}`];
    return /^0\d{9}$/.test(digits) ? [digits, `255${digits.slice(1)}`] : [];
  });
}

export function searchableText(text: string): string {
  const plain = plainFigures(text);
  return [plain, ...diallings(plain)].join(' ');
}

/** A screen shows an amount with its currency, where the record may hold the figure alone. */
const CURRENCY = /^\s*(TSh(?=\s*-?[\d,.]+\s*$)|[A-Z]{3}(?=\s*-?[\d,]+\.\d\d\s*$))/i;

/** A number written in groups is one number: +255 655 333 444, or 1 500 000. */
export function searchableQuery(query: string): string {
  const digits = query.replaceAll(/[\s-]/g, '');
  const isOneNumber = /^\+?\d{7,}$/.test(digits) && !/^\d{4}-\d\d-\d\d$/.test(query.trim());
  return (isOneNumber ? digits : plainFigures(query.replace(CURRENCY, '').trimStart())).replaceAll('+', '');
}
