import { inBoth } from '#contract/both-languages.ts';
import { daysBetween, today } from '#contract/calendar-day.ts';
import type { PenaltyTerms } from '#contract/microfinance/applications/product.ts';
import { policyNumber } from '#contract/microfinance/lending-policy.ts';
import { chargeOn } from '#contract/microfinance/loans/loan-schedule.ts';
import { isLive } from '#contract/microfinance/loans/loan.ts';
import { sumBy } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { readSettings } from '#server/tenants/settings.ts';
import { type BookLine, isOpen, type LoanEvent, unpaid } from './loan-book.ts';
import { addEvent, rebuildLoan } from './loan-history.ts';
import { positionOf } from './loan-position.ts';
import type { StoredLoan } from './loan-records.ts';

type Penalty = Extract<LoanEvent, { kind: 'penalty' }>;

const DAYS_A_MONTH = 30;

function penaltyOn(line: BookLine, daysLate: number, { penaltyType, penaltyValue }: PenaltyTerms): Penalty {
  const isFixed = penaltyType === 'flat' || penaltyType === 'flat_per_installment';
  const times = isFixed ? 1 : Math.ceil(daysLate / DAYS_A_MONTH);
  // No penalty is charged on a penalty.
  const base =
    penaltyType === 'percentage_principal' ? unpaid([line], 'principal') : unpaid([line]) - unpaid([line], 'penalty');
  const each = chargeOn(base, isFixed ? 'flat' : 'percentage', penaltyValue);
  return { kind: 'penalty', dueDate: line.dueDate, times, amount: each * (times - (line.timesPenalised ?? 0)) };
}

/** The penalties that have become due by this day and have not been charged. */
function penaltiesDue(lines: readonly BookLine[], terms: PenaltyTerms, day: string): Penalty[] {
  if (!terms.penaltyType) return [];
  const daysLate = (line: BookLine) => daysBetween(line.dueDate, day) - (terms.penaltyGraceDays ?? 0);
  const late = lines.filter((line) => isOpen(line) && daysLate(line) > 0);
  const liable = terms.penaltyType === 'flat' ? late.slice(0, 1) : late;
  return liable.map((line) => penaltyOn(line, daysLate(line), terms)).filter(({ amount }) => amount > 0);
}

/** Charges the penalties that are due, and writes the loan off once the policy says so. A repeat charges nothing. */
export function updateArrears(context: TenantContext, stored: StoredLoan, day = today()) {
  if (!isLive(stored)) return { penaltyCharged: 0, writtenOff: false };
  const penalties = penaltiesDue(stored.lines, stored.terms, day);
  const loan =
    penalties.length > 0
      ? rebuildLoan(context, stored, [...stored.events, ...penalties], { action: 'penalty_charged' })
      : stored;

  const settings = readSettings(context);
  const limit = policyNumber(settings, 'mfAutoWriteoffDays');
  const writtenOff = limit > 0 && positionOf(loan.lines, settings, day).daysInArrears > limit;
  if (writtenOff)
    writeOff(context, loan, day, inBoth([`More than ${limit} days in arrears`, `Umechelewa zaidi ya siku ${limit}`]));
  return { penaltyCharged: sumBy(penalties, ({ amount }) => amount), writtenOff };
}

/** The principal leaves the books. The client still owes it, with the policy's recovery fee. */
export function writeOff(context: TenantContext, loan: StoredLoan, day: string, reason: string): void {
  const feePercent = policyNumber(readSettings(context), 'mfPolicyRecoveryFee');
  addEvent(context, loan, { kind: 'write_off', day, feePercent }, { action: 'written_off', reason });
}
