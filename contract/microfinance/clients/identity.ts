import { dayFromParts, today } from '#contract/calendar-day.ts';

export const NIDA_DIGITS = 20;
const EARLIEST_BIRTH_YEAR = 1900;

/** 255 and whatever digits follow. Nothing is cut off: a number that is too long would become somebody else's. */
export function tanzanianPhone(typed: string): string {
  const digits = typed
    .replaceAll(/\D/g, '')
    .replace(/^00255/, '255')
    .replace(/^2550|^0/, '255');
  return !digits || digits.startsWith('255') ? digits : `255${digits}`;
}

export function isTanzanianPhone(typed: string): boolean {
  return /^255\d{9}$/.test(tanzanianPhone(typed));
}

/** The first eight digits of a NIDA number are its holder's date of birth. Empty when they are no such date. */
export function birthDateOfNida(number: string): string {
  if (!/^\d{20}$/.test(number)) return '';
  const year = Number(number.slice(0, 4));
  if (year < EARLIEST_BIRTH_YEAR || year > Number(today().slice(0, 4))) return '';
  return dayFromParts(year, Number(number.slice(4, 6)), Number(number.slice(6, 8))) ?? '';
}

/** An empty or unknown kind counts as NIDA. */
export function isNida(kind: string | null | undefined): boolean {
  return kind !== 'passport' && kind !== 'voter' && kind !== 'drivers_license';
}
