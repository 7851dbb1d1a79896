/*
 * Works out the dashboard's figures and short texts from guests, collected sums and the event
 * date, without drawing anything. The functions are independent of each other and keep no state,
 * though several depend on the current language, and the countdown also on today's date.
 */
import { daysBetween, today } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';
import { type CardCuts, contributionCardType } from '#contract/solvane/card-rule.ts';
import type { CollectedBreakdown, FamilyEvent } from '#contract/solvane/event.ts';
import { type Guest, paidOf } from '#contract/solvane/guest.ts';
import { counted, haveBeen } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { formatMonth } from '#core/time/dates.ts';

const MOST_HOLDER_ROWS = 7;
const URGENT_DAYS = 30;

/** 4.3M, 11K or 9,999: for a figure that shares a phone's line. */
export function fmtShort(amount: number): string {
  // Rounding comes before the size checks, so 9,999.6 is treated as 10,000 and shown as 10K. The
  // sign is kept apart so that negative amounts use the same limits.
  const size = Math.round(Math.abs(amount));
  const sign = amount < 0 ? '-' : '';
  if (size >= 10_000_000) return `${sign}${Math.round(size / 1_000_000)}M`;
  // Dividing by 100,000 before rounding keeps one decimal: 4,340,000 gives 43, then 4.3M. From ten
  // million up the decimal is dropped, so 12,400,000 becomes 12M.
  if (size >= 1_000_000) return `${sign}${Math.round(size / 100_000) / 10}M`;
  return sign + (size >= 10_000 ? `${Math.round(size / 1000)}K` : formatNumber(size));
}

/** The first and the last name, with shouting mended. */
function shortPersonName(name = ''): string {
  const words = name.trim().split(/\s+/);
  // JUMA ALI HASSAN becomes Juma Hassan, while a word with any small letter is left as it is. A
  // single name is both first and last but is kept once.
  return words
    .filter((_, place) => place === 0 || place === words.length - 1)
    .map((word) => (/^[A-Z'’-]+$/.test(word) ? word.slice(0, 1) + word.slice(1).toLowerCase() : word))
    .join(' ');
}

export function holderLines(
  byHolder: CollectedBreakdown['byHolder'],
): { label: string; title?: string; amount: number }[] {
  if (!byHolder?.holders.length) return [];
  const { holders, unattributedTzs } = byHolder;
  // Seven holders are all shown. With eight, six are shown and the last row reads Others 2, so
  // holders never take more than seven rows; an adjustment adds one more. The order is kept as
  // received.
  const shown = holders.length > MOST_HOLDER_ROWS ? holders.slice(0, MOST_HOLDER_ROWS - 1) : holders;
  const rest = holders.slice(shown.length);
  return [
    ...shown.map(({ name, amountTzs }) => ({
      label: shortPersonName(name) || lang('Unknown', 'Hajulikani'),
      title: name,
      amount: amountTzs,
    })),
    ...(rest.length > 0
      ? [{ label: `${lang('Others', 'Wengine')} ${rest.length}`, amount: sumBy(rest, (holder) => holder.amountTzs) }]
      : []),
    ...(unattributedTzs ? [{ label: lang('Adjustment', 'Marekebisho'), amount: unattributedTzs }] : []),
  ];
}

export function cardTiers(guests: readonly Guest[], cuts: CardCuts) {
  const holding = (type: string) => guests.filter((guest) => contributionCardType(guest, cuts) === type);
  const [double, single] = [holding('double'), holding('single')];
  const contributed = guests.filter((guest) => paidOf(guest) > 0).length;
  // A double card admits two, so 3 double and 4 single give an attendance of 10. The short figure
  // counts double holders who have paid less than the amount a double card starts from.
  return {
    double: double.length,
    single: single.length,
    attendance: single.length + 2 * double.length,
    contributed,
    tooLow: contributed - double.length - single.length,
    none: guests.length - contributed,
    short: double.filter((guest) => paidOf(guest) < cuts.doubleFromTzs).length,
  };
}

export function longDate({ eventDate }: FamilyEvent): string {
  // The day is cut from the date text and passed through Number, which turns '07' into 7.
  return eventDate ? `${Number(eventDate.slice(8, 10))} ${formatMonth(eventDate)}` : '';
}

export function countdownOf({ eventDate }: FamilyEvent) {
  if (!eventDate) return undefined;
  // Only the day part is compared, so a time in eventDate has no effect. The result is negative
  // once the day has passed.
  const days = daysBetween(today(), eventDate.slice(0, 10));
  if (days < 0)
    return { text: lang(`${counted(-days, 'day')} ago`, `Siku ${-days} zilizopita`), tone: 'info' } as const;
  const text =
    days === 0
      ? lang('Today!', 'Ni leo!')
      : lang(`${counted(days, 'day')} to go`, `Siku ${days} ${haveBeen(days, 'baki')}`);
  // The limit is inclusive: 30 days to go, and the day itself, give 'warn', while 31 days give
  // 'pos'.
  return { text, tone: days <= URGENT_DAYS ? 'warn' : 'pos' } as const;
}
