/*
 * Stores collection cases and their actions, and governs when a case may open and when it closes
 * by itself. Any status but resolved counts as running, and both the check before opening and the
 * automatic closing use that same query. Opening also puts the officer on the loan, while closing
 * leaves the loan as it is.
 */
import { inBoth } from '#contract/both-languages.ts';
import { today } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import type { CollectionAction, CollectionCase } from '#contract/microfinance/loans/collection.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { changeRecord, createRecord } from '../change-log.ts';
import { overdueLines } from '../loans/book-lines.ts';
import { loans, type StoredLoan } from '../loans/loan-records.ts';

export const cases = defineCollection<CollectionCase, 'caseId'>({
  name: 'mf-collection-cases',
  module: 'microfinance',
  noun: 'collection case',
  idField: 'caseId',
  idPrefix: 'case',
  byBranch: true,
  indexes: ['loanId'],
});

/**
 * Unlike cases, actions carry no branch setting. The index on caseId serves the reading of one
 * case's history.
 */
export const caseActions = defineCollection<CollectionAction, 'actionId'>({
  name: 'mf-collection-actions',
  module: 'microfinance',
  noun: 'collection action',
  idField: 'actionId',
  idPrefix: 'action',
  indexes: ['caseId'],
});

const unresolvedCases = (context: TenantContext, loanId: string) =>
  cases.list(context, { loanId, status: { not: 'resolved' } });

type Handling = Pick<CollectionCase, 'assignedOfficerUserId' | 'priority'>;

/** A loan has one open case at a time. */
export function requireNoOpenCase(context: TenantContext, loanId: string): void {
  const [running] = unresolvedCases(context, loanId);
  if (running)
    refuse(409, 'case_exists', [
      `Case ${running.caseNumber} is already open for ${running.loanNumber}.`,
      `Kesi ${running.caseNumber} tayari iko wazi kwa ${running.loanNumber}.`,
    ]);
}

export function openCase(context: TenantContext, loan: StoredLoan, handling: Handling): CollectionCase {
  const { loanId, loanNumber, clientId, branchId } = loan;
  // Both refusals come before the writes, so a refused opening neither changes the loan's officer
  // nor uses up a case number.
  requireNoOpenCase(context, loanId);
  if (loan.status === 'completed')
    refuse(409, 'loan_completed', [
      `Loan ${loanNumber} is already repaid in full.`,
      `Mkopo ${loanNumber} umeshalipwa wote.`,
    ]);
  loans.update(context, loanId, { recoveryOfficerId: handling.assignedOfficerUserId });
  return createRecord(context, cases, {
    ...handling,
    caseNumber: nextNumber(context, 'CC-'),
    loanId,
    loanNumber,
    clientId,
    branchId,
    status: 'open',
    openedAt: now().toISOString(),
  });
}

export function resolveCasesOnceCurrent(
  context: TenantContext,
  { loanId, lines }: StoredLoan,
  reason = inBoth(['The arrears were paid', 'Deni lililochelewa limelipwa']),
): void {
  // A single overdue line leaves the cases running. Instalments that fall due later do not count,
  // so a loan can still owe money and have its case resolved here.
  if (overdueLines(lines, today()).length > 0) return;
  const why = { action: 'resolved', reason };
  // With no running case the loop does nothing, so a caller need not find out first whether there
  // is one.
  for (const { caseId } of unresolvedCases(context, loanId)) {
    changeRecord(context, cases, caseId, { status: 'resolved' }, why);
  }
}
