/*
 * Puts into words where a loan's repayments stand, with a tone to match. An amount already due
 * takes precedence over the next date, and a loan that isn't live gets no position at all.
 */
import { calendarDay, daysBetween, today } from '#contract/calendar-day.ts';
import { isLive, type LoanPosition } from '#contract/microfinance/loans/loan.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import type { Tone } from '#ui/theme/tone.ts';

/**
 * The short text suits a narrow column; line is the full sentence with the amount.
 */
interface RepaymentPosition {
  tone: Tone;
  short: string;
  line: string;
}

type Standing = Partial<LoanPosition> & { status: string };

/** The sentence may wrap, but never between "TSh" and its figure. */
const unbrokenMoney = (amount: number | undefined) => formatMoney(amount).replace(' ', '\u00A0');

function dueNow({ dueNowCount = 0, dueNowAmount, dueNowSince }: Standing, day: string): RepaymentPosition {
  // Without a date the day itself is used, giving 0, and a date still ahead is held at 0 too. From
  // 28 February to 10 March 2026 is 10 days late.
  const late = Math.max(0, daysBetween(calendarDay(dueNowSince) || day, day));
  const amount = unbrokenMoney(dueNowAmount);
  if (late === 0) {
    return {
      tone: 'warning',
      short: lang('Due today', 'Leo'),
      line: lang(`Repayment due today ${amount} — not recorded yet`, `Rejesho la leo ${amount} — bado halijarekodiwa`),
    };
  }
  const days = late === 1 ? '1 day' : `${late} days`;
  // The count is mentioned only from two instalments up.
  const count = dueNowCount > 1 ? lang(` · ${counted(dueNowCount, 'instalment')}`, ` · awamu ${dueNowCount}`) : '';
  return {
    tone: 'danger',
    short: lang(`${days} late`, `Siku ${late}`),
    line:
      lang(`Overdue ${days} · ${amount} not recorded`, `Imechelewa siku ${late} · ${amount} bado halijarekodiwa`) +
      count,
  };
}

/** Where a live loan stands, in words. */
export function repaymentPosition(loan: Standing, day = today()): RepaymentPosition | undefined {
  if (!isLive(loan)) return undefined;
  // A count of zero or none falls through to the next due date.
  if (loan.dueNowCount) return dueNow(loan, day);
  if (!loan.nextDueDate) return undefined;

  const daysLeft = daysBetween(day, calendarDay(loan.nextDueDate));
  const short = formatCalendarDate(loan.nextDueDate);
  const when = `${daysLeft === 1 ? lang('tomorrow', 'kesho') : short} · ${unbrokenMoney(loan.nextDueAmount)}`;
  // On 10 March, a date of 13 March is 3 days off and gets info, while 14 March is 4 days off and
  // stays neutral.
  return {
    tone: daysLeft <= 3 ? 'info' : 'neutral',
    short,
    line: lang(`Next repayment ${when}`, `Rejesho lijalo ${when}`),
  };
}
