/*
 * Pure helpers without any interface: random passwords, totals, the comparison of a form with its
 * starting values, and readers for the billing system's loose records. The readers settle
 * differing field names and spellings in one place, so that callers compare lower-case statuses
 * and text ids.
 */
import type { Id } from '#contract/hosting/billing.ts';
import type { HostingDomain, HostingService } from '#contract/hosting/records.ts';
import { currencyCode, sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';

/**
 * Makes one random draw for each character and takes the remainder as an index: with the 7 signs
 * of `generatePassword`, a draw of 9 picks index 2, '#'. `letters` must not be empty.
 */
export function randomText(letters: string, length: number): string {
  return Array.from(crypto.getRandomValues(new Uint32Array(length)), (draw) => letters[draw % letters.length]).join('');
}

export function totalsByCurrency<Entry extends { currencyCode?: string }>(
  rows: Entry[],
  amountOf: (row: Entry) => number | null | undefined,
): string {
  // Amounts in different currencies are never added together. Each group becomes one sum, in the
  // order its currency first appears, and no rows give an empty text.
  const groups = Map.groupBy(rows, (row) => currencyCode(row.currencyCode));
  return Array.from(groups, ([currency, held]) => formatMoney(sumBy(held, amountOf), currency)).join(' + ');
}

/**
 * Blank entries vanish: 'a, ,b' split at ',' gives ['a', 'b'].
 */
export const splitList = (text: string, separator: string) =>
  text
    .split(separator)
    .map((entry) => entry.trim())
    .filter(Boolean);

const SPOKEN_LETTERS = 'ABCDEFGHJKLMNPQRSTUVWXYZabcdefghjkmnpqrstuvwxyz23456789';

/** Without look-alike letters, since it is read out over the phone. */
export const generatePassword = () => randomText(SPOKEN_LETTERS, 13) + randomText('!@#$%&*', 1);

export const MIN_PASSWORD_LENGTH = 6;

/**
 * Every key is optional and none holds null, matching the check in `changedFields`.
 */
type Changes<Values> = { [Key in keyof Values]?: NonNullable<Values[Key]> };

/** An emptied number is left out: the billing system cannot clear one. */
export function changedFields<Values extends object>(initial: Values, values: Values): Changes<Values> {
  const changes: Changes<Values> = {};
  for (const key in values) {
    const value = values[key];
    // An emptied text still counts as a change: from { name: 'A', price: 5 } to { name: '', price:
    // null } only { name: '' } is left. The comparison is strict, so 5 and '5' differ.
    if (value != null && value !== initial[key]) changes[key] = value;
  }
  return changes;
}

export const isEmpty = (changes: object) => Object.keys(changes).length === 0;

export function trimmed<Key extends string>(texts: Record<Key, string>): Record<Key, string> {
  // Works on a copy, so the caller's object keeps its spaces.
  const copy = { ...texts };
  for (const key in copy) copy[key] = copy[key].trim();
  return copy;
}

/** The billing system writes "no date" as zeros. */
export const realDay = (day = '') => (day === '0000-00-00' ? '' : day);

/** The billing system also writes a switch as 0 or 1, and its numbers as text. */
export const isOn = (flag?: boolean | Id) => Boolean(flag) && flag !== '0';
/**
 * Empty text is caught first because Number('') is 0, which would turn a missing amount into a
 * real zero.
 */
export const numberOrNull = (amount?: string | number) => (amount == null || amount === '' ? null : Number(amount));
/**
 * Ids may come as numbers under either name; they leave as text, so that they can be compared and
 * used as option values.
 */
export const serviceIdOf = (service: HostingService) => String(service.id ?? service.serviceid ?? '');
export const serviceStatusOf = (service: HostingService) =>
  (service.status ?? service.domainstatus ?? '').toLowerCase();
/**
 * Suspended services count as live too; any other status, or none, does not.
 */
export const isLive = (service: HostingService) => ['active', 'suspended'].includes(serviceStatusOf(service));
/**
 * Uses || and not ??, so an empty name also falls through to the next one.
 */
export const serviceName = (service: HostingService) =>
  service.name || service.productname || `${lang('Service', 'Huduma')} #${serviceIdOf(service)}`;
export const domainName = ({ domainname, id }: HostingDomain) => domainname || `${lang('Domain', 'Kikoa')} #${id}`;
