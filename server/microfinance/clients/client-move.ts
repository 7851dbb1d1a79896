/*
 * Carries a client's open business over to another branch or loan officer after the client record
 * itself has changed. It compares the client before and after: a new officer is passed on first,
 * and a new branch then moves applications, loans, savings and chaired groups. Loans, payments and
 * savings accounts keep the branch where they were first booked beside the one they are at now.
 */
import type { Client } from '#contract/microfinance/clients/client.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { changeRecord } from '../change-log.ts';
import { cases } from '../collections/cases.ts';
import { loanDocuments } from '../loan-documents/loan-documents-area.ts';
import { takeOverLoan } from '../loans/loan-history.ts';
import { loans, payments, type StoredLoan } from '../loans/loan-records.ts';
import { applications, groups } from '../records.ts';
import { savingsAccounts, savingsTransactions, takeOverSavings } from '../savings/savings-book.ts';

interface Why {
  reason?: string | undefined;
}

function moveLoan(context: TenantContext, { loanId, ...loan }: StoredLoan, branchId: string, why: Why): void {
  // The booked branch is set on the first move and kept afterwards: a loan that goes from A to B
  // and then to C still has A as its booked branch.
  const { bookedBranchId = loan.branchId } = loan;
  const moved = changeRecord(context, loans, loanId, { branchId, bookedBranchId }, why);
  for (const one of cases.list(context, { loanId })) cases.update(context, one.caseId, { ...one, branchId });
  for (const one of loanDocuments.list(context, { loanId }))
    loanDocuments.update(context, one.generatedDocId, { ...one, branchId });
  // A payment keeps a booked branch of its own, since one taken after an earlier move was booked
  // elsewhere than the loan.
  for (const { paymentId, ...payment } of payments.list(context, { loanId }))
    payments.update(context, paymentId, { branchId, bookedBranchId: payment.bookedBranchId ?? payment.branchId });
  takeOverLoan(context, moved);
}

function moveSavings(context: TenantContext, clientId: string, branchId: string, why: Why): void {
  const open = savingsAccounts.list(context, { clientId, status: { not: 'closed' } });
  for (const { savingsAccountId, ...account } of open) {
    const { bookedBranchId = account.branchId } = account;
    for (const { transactionId } of savingsTransactions.list(context, { savingsAccountId }))
      savingsTransactions.update(context, transactionId, { branchId });
    takeOverSavings(
      context,
      changeRecord(context, savingsAccounts, savingsAccountId, { branchId, bookedBranchId }, why),
    );
  }
}

/**
 * What a client still has open goes along to another branch or officer: loans that are not repaid, with all that belongs
 * to them, undecided applications, savings, and the group that they chair. What is over stays where it was.
 */
export function takeAlong(context: TenantContext, before: Client, after: Client, why: Why): void {
  const { clientId, branchId, loanOfficerUserId } = after;
  const open = loans.list(context, { clientId, status: { not: 'completed' } });
  // Clearing the officer passes nothing on; the open loans then keep the one they had.
  if (loanOfficerUserId && loanOfficerUserId !== before.loanOfficerUserId) {
    const former = before.loanOfficerUserId;
    for (const { loanId } of open) {
      changeRecord(context, loans, loanId, { loanOfficerUserId }, why);
      // Only cases that the former officer handled change hands. Without a former officer there
      // are none.
      const handled = former ? cases.list(context, { loanId, assignedOfficerUserId: former }) : [];
      for (const { caseId } of handled) cases.update(context, caseId, { assignedOfficerUserId: loanOfficerUserId });
    }
  }
  if (branchId === before.branchId) return;

  // A disbursed application is over only once its loan is completed, so the open loans tell which
  // ones still move.
  const lent = new Set(open.map(({ applicationId }) => applicationId));
  for (const { applicationId, status } of applications.list(context, { clientId })) {
    const isOver = status === 'rejected' || (status === 'disbursed' && !lent.has(applicationId));
    if (!isOver) applications.update(context, applicationId, { branchId });
  }
  for (const { loanId } of open) moveLoan(context, loans.get(context, loanId), branchId, why);
  moveSavings(context, clientId, branchId, why);
  for (const { groupId } of groups.list(context, { chairpersonClientId: clientId }))
    changeRecord(context, groups, groupId, { branchId }, why);
}
