/*
 * Turns a loan and its repayments into what was paid, what is still owed and a dated history. Both
 * loanProgress and loanActivity start from applyRepayments, which lays the repayments over the
 * schedule and yields the applied repayments and the rows still open. Once a settled loan's
 * repayments cover the debt, it also shifts amounts between interest, charges and principal until
 * the principal parts add up to the opening debt. The figures are worked out anew on each call and
 * depend on the day passed in.
 */
import { inPaidOrder, spreadRepayments } from '#contract/accounting/loan-repayments.ts';
import type { Loan, LoanEvent, LoanProgress, Repayment, ScheduleRow } from '#contract/accounting/loan.ts';
import { inBoth } from '#contract/both-languages.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { loanSchedule, openingDebt } from './loan-schedule.ts';

/**
 * A settled loan owes nothing, and what the lender got beyond the principal was interest, also where the lender reckons
 * otherwise than the schedule or the loan was paid off early. The last repayment takes the difference, and earlier ones
 * what they had paid ahead.
 */
export function applyRepayments(loan: Loan): ReturnType<typeof spreadRepayments<Repayment>> {
  const { rows } = loanSchedule(loan);
  const spread = spreadRepayments(rows, inPaidOrder(loan.repayments), loan.currencyCode);
  const last = spread.applied.at(-1);
  const debt = openingDebt(loan);
  // Until the repayments add up to the debt, a loan marked as settled keeps the split of the
  // schedule. With 106,000 paid on 1,200,000, the other repayments may still have to be entered.
  if (loan.status !== 'settled' || !last || sumBy(spread.applied, ({ amount }) => amount) < debt) return spread;
  const toCome = (some: ScheduleRow[]) =>
    sumBy(some, ({ dueDate, interest, charges }) => (dueDate > last.paidOn ? interest + charges : 0));
  // Interest and charges that fall due after the last repayment, less those still open, are what
  // was paid before its time.
  let paidAhead = toCome(rows) - toCome(spread.open);
  // Positive while some principal is uncovered, negative where the repayments took more principal
  // than was owed. The moves below bring it to zero.
  let left = roundMoney(debt - sumBy(spread.applied, ({ principal }) => principal));
  const move = (repayment: typeof last, part: 'interest' | 'charges', amount: number) => {
    repayment[part] = roundMoney(repayment[part] - amount);
    repayment.principal = roundMoney(repayment.principal + amount);
    left = roundMoney(left - amount);
  };
  for (const repayment of spread.applied.toReversed()) {
    for (const part of ['interest', 'charges'] as const) {
      // The last repayment may give up all its interest and charges, an earlier one no more than
      // was paid ahead.
      const most = repayment === last ? left : Math.min(left, paidAhead);
      const moved = roundMoney(Math.max(Math.min(most, repayment[part]), 0));
      move(repayment, part, moved);
      paidAhead -= moved;
    }
    // A negative move turns principal into interest. With left at -5,000 and a principal of 3,000,
    // that principal falls to 0 and -2,000 passes to the repayment before it.
    if (left < 0) move(repayment, 'interest', Math.max(left, -repayment.principal));
  }
  move(last, 'interest', left);
  return { ...spread, open: [] };
}

type Applied = ReturnType<typeof applyRepayments>;

/**
 * A row due today is not overdue yet. The dates compare as text, which needs the year-month-day
 * form.
 */
const overdueAmong = (open: Applied['open'], loan: Loan, today: string) =>
  loan.status === 'active' ? open.filter((row) => row.dueDate < today) : [];

/**
 * Periods count as paid up to the first open row, so paying the second instalment before the first
 * leaves periodsPaid at 0. Without a term there are no rows to add up, and the principal left is
 * what remains to pay. The `|| 1` keeps the percentage at 0 where nothing was paid and nothing is
 * owed.
 */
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

function repaymentEvent({
  periodNumber,
  paidOn,
  amount,
  principal,
  interest,
  reference,
}: Applied['applied'][number]): LoanEvent {
  return {
    kind: 'repayment',
    title: periodNumber
      ? inBoth([`Instalment ${periodNumber} paid`, `Rejesho la ${periodNumber} limelipwa`])
      : inBoth(['Lump sum paid', 'Malipo ya mkupuo yamelipwa']),
    at: paidOn,
    amount,
    detail: [
      inBoth([`${figure(principal)} principal`, `${figure(principal)} mtaji`]),
      inBoth([`${figure(interest)} interest`, `${figure(interest)} riba`]),
      reference,
    ]
      .filter(Boolean)
      .join(' · '),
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
  // The sort is stable, so the drawdown, put in front above, stays ahead of a repayment made on
  // the same day.
  events.sort((first, second) => first.at.localeCompare(second.at));
  // Added after the sort to stay last, with the date of the latest event before it.
  if (loan.status === 'settled')
    events.push({
      kind: 'settled',
      title: inBoth(['Loan settled', 'Mkopo umemalizika']),
      at: events.at(-1)?.at ?? today,
      detail: '',
    });
  return events;
}
