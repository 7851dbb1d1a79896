/*
 * Closes one day for a lender: it reconsiders written-off loans, brings arrears and penalties up
 * to date, opens collection cases, sends reminders and credits savings interest, then stores the
 * totals as one run. Each record's work goes through a `Step`, so a refusal lands in the shared
 * `errors` list instead of stopping the run. The order matters, because later stages read the
 * loans again after the earlier ones have changed them.
 */
import { calendarDay, today } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { priorityFor } from '#contract/microfinance/loans/collection.ts';
import { isLive, type Loan } from '#contract/microfinance/loans/loan.ts';
import type { EodRun } from '#contract/microfinance/office/office-records.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { attempt } from '#server/platform/scheduler.ts';
import { readSettings } from '#server/tenants/settings.ts';
import { createRecord } from '../change-log.ts';
import { automaticChannel } from '../client-messages.ts';
import { cases, openCase } from '../collections/cases.ts';
import { sendDueReminders } from '../collections/reminders.ts';
import { judgeWriteOff, updateArrears } from '../loans/arrears.ts';
import { presentLoans } from '../loans/loan-position.ts';
import { loans, type StoredLoan } from '../loans/loan-records.ts';
import { savingsAccounts } from '../savings/savings-book.ts';
import { creditInterest } from '../savings/savings-interest.ts';
import { eodRuns } from './eod-runs.ts';

/** Until then a late loan is left to its reminders. */
const DAYS_BEFORE_A_CASE = 7;

/** Does one record's work and answers its figure. A refusal counts 0 and is noted, and the run goes on. */
type Step = (label: string, work: () => number) => number;

/**
 * `figure` is set only when `work` returns, so a refused record adds 0 to the sum it belongs to.
 */
function stepsOf(context: TenantContext, errors: string[]): Step {
  return (label, work) => {
    let figure = 0;
    const refusal = attempt(context, () => (figure = work()));
    if (refusal) errors.push(`${label}: ${refusal.message}`);
    return figure;
  };
}

function penaltyCount(among: readonly StoredLoan[]): number {
  return sumBy(among, ({ events }) => events.filter(({ kind }) => kind === 'penalty').length);
}

function pursue(context: TenantContext, { loanId, daysInArrears, loanOfficerUserId }: Loan): number {
  // Seven days late gives no case, eight does. An unresolved case blocks a second one, which also
  // keeps a repeated run from opening duplicates; a resolved case does not.
  if (daysInArrears <= DAYS_BEFORE_A_CASE || cases.count(context, { loanId, status: { not: 'resolved' } }) > 0)
    return 0;
  const assignedOfficerUserId = loanOfficerUserId ?? context.userId ?? 'system';
  // The loan passed in is a presented position, so the stored record is fetched for the case.
  openCase(context, loans.get(context, loanId), { assignedOfficerUserId, priority: priorityFor(daysInArrears) });
  return 1;
}

/** Only the kinds of reminder that the company has switched on. */
function remind(context: TenantContext, loan: Loan): number {
  const channel = automaticChannel(readSettings(context), loan.daysInArrears > 0 ? 'overdue_reminder' : 'due_reminder');
  return channel ? sendDueReminders(context, [loan], channel) : 0;
}

/** Every step remembers what it has done, so a date that is run again charges and credits nothing twice. */
export function runEndOfDay(context: TenantContext, runDate: string): EodRun {
  // Calendar days are year-first text of fixed width, so comparing the strings compares the dates.
  // Today itself is allowed.
  if (runDate > today())
    refuse(400, 'future_date', [
      'End of day cannot be run for a date in the future.',
      'Mwisho wa siku hauwezi kufungwa kwa tarehe ya baadaye.',
    ]);
  const run = eodRuns.findBy(context, { runDate });
  if (run)
    refuse(
      409,
      'eod_already_completed',
      [`End of day is already completed for ${runDate}.`, `Mwisho wa siku wa ${runDate} umeshafungwa.`],
      { run },
    );

  const startedAt = now().toISOString();
  const errors: string[] = [];
  const step = stepsOf(context, errors);
  // Comes before the live loans are listed, so that a loan taken back from write-off today is also
  // counted and charged in this run.
  for (const loan of loans.list(context, { status: 'written_off' }))
    step(loan.loanNumber, () => judgeWriteOff(context, loan, runDate));
  // Read before any penalty is charged, as the penalty count is the difference between this list
  // and `after`. Loans paid out later than `runDate` are left out.
  const before = loans.list(context).filter((loan) => isLive(loan) && calendarDay(loan.disbursedAt) <= runDate);
  const penaltyAmount = sumBy(before, (loan) =>
    step(loan.loanNumber, () => updateArrears(context, loan, runDate).penaltyCharged),
  );
  // Fetched by id and not listed again, so a loan that stopped being live during the arrears step
  // still has its new penalties counted.
  const after = before.map(({ loanId }) => loans.get(context, loanId));
  const positions = presentLoans(context, after, runDate);
  const late = positions.filter(({ daysInArrears }) => daysInArrears > 0);
  // A reminder tells what is due today, so a run for an earlier day sends none.
  const remindable = runDate === today() ? positions : [];
  const savers = savingsAccounts.list(context, { status: { not: 'closed' } });

  // The fields are worked out from top to bottom, so cases, reminders and interest are done here,
  // before `completedAt` is taken and the run is stored. `errors` is the list the steps fill, and
  // a run with entries in it is still completed. `arrearsUpdated` counts the loans that are late,
  // whether or not they changed.
  return createRecord(context, eodRuns, {
    runDate,
    status: 'completed',
    loansProcessed: before.length,
    arrearsUpdated: late.length,
    penaltiesAccrued: penaltyCount(after) - penaltyCount(before),
    penaltyAmount,
    collectionCasesCreated: sumBy(late.filter(isLive), (loan) => step(loan.loanNumber, () => pursue(context, loan))),
    remindersTriggered: sumBy(remindable, (loan) => step(loan.loanNumber, () => remind(context, loan))),
    savingsInterestAccrued: roundMoney(
      sumBy(savers, (account) => step(account.accountNumber, () => creditInterest(context, account, runDate))),
    ),
    errors,
    startedAt,
    completedAt: now().toISOString(),
  });
}
