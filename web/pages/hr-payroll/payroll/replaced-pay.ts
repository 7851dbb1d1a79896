/*
 * Compares a payroll run with the cancelled one that it replaces: which cancelled run has already
 * paid the month, and whose net pay or branch differs between the two. Payslips are matched by
 * employee id, each pair becomes a short text, and pairs without a difference drop out.
 */
import type { ServedPayslip, ServedRun } from '#contract/hr-payroll/payroll-run.ts';
import { toAmount } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { distinctName } from '#features/hr/people.ts';

const MOST_NAMED = 8;

function changeOf(before: ServedPayslip | undefined, after: ServedPayslip | undefined): string {
  // A person without a payslip on one side counts as paid 0 there, so joining or dropping out
  // shows as a change.
  const [was, is] = [toAmount(before?.netPay), toAmount(after?.netPay)];
  // Both branches must be known; a branch on one side only is no move.
  const isMoved = before?.branchId && after?.branchId && before.branchId !== after.branchId;
  return [
    was !== is &&
      lang(`${formatMoney(is)}, was ${formatMoney(was)}`, `${formatMoney(is)}, ilikuwa ${formatMoney(was)}`),
    isMoved && lang('another branch', 'tawi jingine'),
  ]
    .filter(Boolean)
    .join(', ');
}

/** The cancelled run by which a month's wages have left the bank already: one that paid them all before one that began to. */
export function paidBefore({ periodStart }: ServedRun, runs: readonly ServedRun[]): ServedRun | undefined {
  const cancelled = runs.filter((run) => run.status === 'cancelled' && run.periodStart === periodStart);
  // A pay date is looked for among all of them first, and only then a part payment.
  return cancelled.find(({ payDate }) => payDate) ?? cancelled.find(({ paidAmount }) => toAmount(paidAmount) > 0);
}

/** Names whom a run pays otherwise than the paid run that it replaces. Empty where it pays everybody alike. */
export function changesSince(former: ServedRun, run: ServedRun): string {
  if (!former.payslips || !run.payslips) return '';
  const [before, after] = [former, run].map(
    ({ payslips = [] }) => new Map(payslips.map((payslip) => [payslip.employeeId, payslip])),
  );
  // Merging the maps lists each id once. Where both runs have it, the later run's payslip gives
  // the name.
  const changes = [...new Map([...before!, ...after!])].flatMap(([id, payslip]) => {
    const change = changeOf(before!.get(id), after!.get(id));
    return change ? [`${distinctName(payslip)} (${change})`] : [];
  });
  if (changes.length === 0) return '';
  // With 11 changes, 8 are named and " and 3 more" follows.
  const more = changes.length - MOST_NAMED;
  const named =
    changes.slice(0, MOST_NAMED).join('; ') + (more > 0 ? lang(` and ${more} more`, ` na ${more} zaidi`) : '');
  const number = former.payrollRunNumber ?? '';
  return lang(
    `It replaces ${number}, and pays these people otherwise: ${named}. If a later raise or transfer is the reason, put the former salary or branch back in HR until this run is paid.`,
    `Unachukua nafasi ya ${number}, na unawalipa hawa tofauti: ${named}. Kama sababu ni nyongeza ya mshahara au uhamisho wa baadaye, rejesha kwanza mshahara au tawi la awali kwenye HR hadi mishahara hii ilipwe.`,
  );
}
