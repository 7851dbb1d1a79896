import type { Loan, LoanEvent, LoanProgress, Repayment, ScheduleRow } from '#contract/accounting/loan.ts';
import { inBoth } from '#contract/both-languages.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { loanSchedule, openingDebt } from './loan-schedule.ts';

/** An instalment is paid once less than this is left of it: nobody pays the cents of a shilling. */
const tolerance = ({ currencyCode }: Loan) => (currencyCode === 'TZS' ? 0.5 : 0);

export interface AppliedRepayment extends Repayment {
  principal: number;
  interest: number;
  charges: number;
}

interface OpenInstalment extends ScheduleRow {
  left: number;
}

/** Each repayment goes to the instalment that it names, then to the oldest unpaid: charges, interest, principal. */
export function applyRepayments(loan: Loan): { applied: AppliedRepayment[]; open: OpenInstalment[] } {
  const { rows } = loanSchedule(loan);
  const applied = loan.repayments.map((repayment) => {
    const split = { charges: 0, interest: 0, principal: 0 };
    const named = rows.filter((row) => row.periodNumber === repayment.periodNumber);
    let rest = repayment.amount;
    for (const row of [...named, ...rows]) {
      for (const part of ['charges', 'interest', 'principal'] as const) {
        const taken = Math.min(rest, row[part]);
        row[part] = roundMoney(row[part] - taken);
        split[part] = roundMoney(split[part] + taken);
        rest = roundMoney(rest - taken);
      }
    }
    return { ...repayment, ...split, principal: roundMoney(split.principal + rest) };
  });
  const remaining = rows.map((row) => ({ ...row, left: roundMoney(row.charges + row.interest + row.principal) }));
  return { applied, open: remaining.filter((row) => row.left > tolerance(loan)) };
}

const overdueAmong = (open: OpenInstalment[], loan: Loan, today: string) =>
  loan.status === 'active' ? open.filter((row) => row.dueDate < today) : [];

export function loanProgress(loan: Loan, today: string): LoanProgress {
  const { applied, open } = applyRepayments(loan);
  const overdue = overdueAmong(open, loan, today);
  const totalPaid = roundMoney(sumBy(applied, (repayment) => repayment.amount));
  const principalLeft = Math.max(roundMoney(openingDebt(loan) - sumBy(applied, (repayment) => repayment.principal)), 0);
  const remainingToPay = loan.termPeriods > 0 ? roundMoney(sumBy(open, (row) => row.left)) : principalLeft;
  return {
    periodsPaid: open[0] ? open[0].periodNumber - 1 : loan.termPeriods,
    balanceOutstanding: Math.min(principalLeft, remainingToPay),
    overduePeriods: overdue.length,
    overdueAmount: roundMoney(sumBy(overdue, (row) => row.left)),
    percentComplete: roundMoney((totalPaid / (totalPaid + remainingToPay || 1)) * 100),
    totalPaid,
    remainingToPay,
  };
}

const figure = (amount: number) => amount.toLocaleString('en-US');

function repaymentEvent({ periodNumber, paidOn, amount, principal, interest, reference }: AppliedRepayment): LoanEvent {
  return {
    kind: 'repayment',
    title: periodNumber
      ? inBoth([`Instalment ${periodNumber} paid`, `Rejesho la ${periodNumber} limelipwa`])
      : inBoth(['Lump sum paid', 'Malipo ya mkupuo yamelipwa']),
    at: paidOn,
    amount,
    detail: [`${figure(principal)} principal`, `${figure(interest)} interest`, reference].filter(Boolean).join(' · '),
  };
}

/** Oldest first. */
export function loanActivity(loan: Loan, today: string): LoanEvent[] {
  const { applied, open } = applyRepayments(loan);
  const events = applied.map(repaymentEvent);
  if (loan.status === 'active' || loan.status === 'settled') {
    const amount = loanSchedule(loan).netDisbursed;
    events.unshift({
      kind: 'drawdown',
      title: inBoth(['Money received', 'Fedha zimepokelewa']),
      at: loan.startDate,
      amount,
      detail: loan.purpose,
    });
  }
  for (const { periodNumber, dueDate, left } of overdueAmong(open, loan, today)) {
    events.push({
      kind: 'overdue',
      title: inBoth([`Instalment ${periodNumber} overdue`, `Rejesho la ${periodNumber} limechelewa`]),
      at: dueDate,
      amount: left,
      detail: '',
    });
  }
  events.sort((first, second) => first.at.localeCompare(second.at));
  if (loan.status === 'settled')
    events.push({
      kind: 'settled',
      title: inBoth(['Loan settled', 'Mkopo umemalizika']),
      at: events.at(-1)?.at ?? today,
      detail: '',
    });
  return events;
}
