/** What a reader or the usher's typing gave. */
export interface CardRead {
  /** Empty while only the easy number is known. */
  cardNumber: string;
  signature?: string | undefined;
  source: 'qr' | 'number' | 'manual';
  shortNo?: number | null | undefined;
  /** What to verify, when that is neither the link nor the number. */
  code?: string;
}

export const CARD_LINK_PATH = /\/kadi\/(\d{11})-([0-9A-Z]{8})\b/;
const RUN = /[\dOoIlLSsBZ|][\dOoIlLSsBZ|\s\-–.]{9,22}[\dOoIlLSsBZ|]/g;
const GROUPS = /(?:^|\D)(\d{4})[\s\-–.]{1,2}(\d{4})[\s\-–.]{1,2}(\d{3})(?!\d)/;
const LOOK_ALIKES = 'OoIlLSsBZ|';
const MEANT_DIGITS = '0011155821';

export const digitsOf = (text = '') => text.replace(/\D/g, '');

/** Nine digits and two check digits, which make the whole leave 1 when divided by 97. */
export function withCheckDigits(nineDigits: string): string {
  return nineDigits + String(98 - ((Number(nineDigits) * 100) % 97)).padStart(2, '0');
}

/** No card begins as a phone number does. */
export function isValidCardNumber(text: string): boolean {
  return /^(?!0|255)\d{11}$/.test(text) && Number(text) % 97 === 1;
}

export const formatCardNumber = (number: string) => number.replace(/^(\d{4})(\d{4})(\d{3})$/, '$1-$2-$3');

export const cardLinkPath = (cardNumber: string, signature: string) => `/kadi/${cardNumber}-${signature}`;

const fold = (run: string) => run.replace(/\D/g, (mark) => MEANT_DIGITS[LOOK_ALIKES.indexOf(mark)] ?? mark);

function windowsOf(run: string): string[] {
  const digits = digitsOf(run);
  return Array.from({ length: Math.max(0, digits.length - 10) }, (_, start) => digits.slice(start, start + 11));
}

/** The first valid card in a text: a link, else a number in its printed groups, else any eleven digits in a row. */
export function parseCard(value: string | number | null | undefined): CardRead | null {
  const text = String(value ?? '');
  const [, linked = '', signature] = CARD_LINK_PATH.exec(text) ?? [];
  if (isValidCardNumber(linked)) return { cardNumber: linked, signature, source: 'qr' };
  const runs = (text.match(RUN) ?? []).map(fold);
  const grouped = runs.map((run) => GROUPS.exec(run)?.slice(1).join('') ?? '');
  const cardNumber = [...grouped, ...runs.flatMap(windowsOf)].find(isValidCardNumber);
  return cardNumber ? { cardNumber, source: 'number' } : null;
}
