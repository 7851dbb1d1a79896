type TypedNumber = string | number | null | undefined;

const TANZANIAN_MOBILE = /^255[67]\d{8}$/;

/**
 * The stored form of a phone number: digits only, a Tanzanian mobile as 255 and nine digits.
 * A foreign country code is kept and none is ever invented.
 */
export function normalizePhone(value: TypedNumber): string {
  const text = String(value ?? '').trim();
  const typedDigits = text.replace(/\D/g, '');
  const hasCountryCode = text.startsWith('+') || typedDigits.startsWith('00');
  const digits = typedDigits.replace(/^00/, '').replace(/^2550(?=\d{9}$)/, '255');

  // 255 glued to a foreign number: 255254712345678 is Kenyan.
  if (/^255\d{10,15}$/.test(digits)) return digits.slice(3);
  if (!hasCountryCode && /^0?[67]\d{8}$/.test(digits)) return `255${digits.slice(-9)}`;
  return digits;
}

export function isValidTzPhone(value: TypedNumber): boolean {
  return TANZANIAN_MOBILE.test(normalizePhone(value));
}

/** 255 and nine digits, or empty. Looser than `isValidTzPhone`: it does not ask that the number be a mobile's. */
export function noticePhone(value: TypedNumber): string {
  const digits = String(value ?? '').replace(/\D/g, '');
  const national = /^(?:0|2550?)(\d{9})$/.exec(digits) ?? /^0*(?:255(?=\d{9}$)|(?=[1-9]))(\d{9})$/.exec(digits);
  return national ? `255${national[1]}` : '';
}

/** A typed phone number, or the beginning of one, as records hold it: 0713 222 finds 255713222002. Other text stays. */
export function searchedPhone(typed: string): string {
  const text = typed.trim();
  const compact = text.replace(/[\s()-]/g, '');
  const [, mobile] = /^(?:(?:\+|00)?2550?|0)([67]\d*)$/.exec(compact) ?? [];
  if (mobile) return `255${mobile}`;
  return /^\+\d+$/.test(compact) ? compact.slice(1) : text;
}

/** Whether an SMS must take the international route. A local number still being typed does not. */
export function isInternationalPhone(value: TypedNumber): boolean {
  const digits = normalizePhone(value);
  if (digits.startsWith('255') || digits.startsWith('0')) return false;
  const hasCountryCode = /^\s*(\+|00)/.test(String(value));
  return digits.length >= (hasCountryCode ? 3 : 10);
}

/** Whether a message can go to it, here or abroad. */
export function isReachablePhone(value: TypedNumber): boolean {
  return isValidTzPhone(value) || isInternationalPhone(value);
}

/** "+255 712 345 678" for display; empty when there is no number. Two numbers in one field stay as they were typed. */
export function formatPhone(value: TypedNumber): string {
  const digits = normalizePhone(value);
  if (digits.length > 15) return String(value).trim();
  if (/^25\d{10}$/.test(digits)) return `+${digits.replace(/(\d{3})(?=\d)/g, '$1 ')}`;
  return isInternationalPhone(digits) ? `+${digits}` : digits;
}

/** "0712345678", as people here write and type it, for a form. Foreign numbers keep their country code. */
export function typedPhone(value: TypedNumber): string {
  const digits = normalizePhone(value);
  if (TANZANIAN_MOBILE.test(digits)) return `0${digits.slice(3)}`;
  return isInternationalPhone(digits) ? `+${digits}` : String(value ?? '');
}

export interface ChannelSplit {
  tz: number;
  intl: number;
  total: number;
}

/** How many distinct recipients go by the Tanzanian gateway and by the international route. */
export function countSmsChannels(numbers: readonly TypedNumber[]): ChannelSplit {
  const seen = new Set<string>();
  let intl = 0;
  for (const number of numbers) {
    const key = normalizePhone(number);
    if (!key || seen.has(key)) continue;
    seen.add(key);
    if (isInternationalPhone(number)) intl += 1;
  }
  return { tz: seen.size - intl, intl, total: seen.size };
}
