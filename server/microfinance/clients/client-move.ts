import type { Client } from '#contract/microfinance/clients/client.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { changeRecord } from '../change-log.ts';
import { cases } from '../collections/cases.ts';
import { loanDocuments } from '../loan-documents/loan-documents-area.ts';
import { takeOverLoan } from '../loans/loan-history.ts';
import { loans, payments, type StoredLoan } from '../loans/loan-records.ts';
import { applications } from '../records.ts';
import { savingsAccounts, savingsTransactions, takeOverSavings } from '../savings/savings-book.ts';

const action = 'moved';

function moveLoan(context: TenantContext, { loanId, applicationId, ...loan }: StoredLoan, branchId: string): void {
  const { bookedBranchId = loan.branchId } = loan;
  const moved = changeRecord(context, loans, loanId, { branchId, bookedBranchId }, { action });
  applications.update(context, applicationId, { branchId });
  for (const one of cases.list(context, { loanId })) cases.update(context, one.caseId, { ...one, branchId });
  for (const one of loanDocuments.list(context, { loanId }))
    loanDocuments.update(context, one.generatedDocId, { ...one, branchId });
  for (const payment of payments.list(context, { loanId })) {
    payments.update(context, payment.paymentId, {
      branchId,
      bookedBranchId: payment.bookedBranchId ?? payment.branchId,
    });
  }
  takeOverLoan(context, moved);
}

/**
 * What a client still has open goes along to another branch or officer: loans that are not repaid, with all that belongs
 * to them, undecided applications and savings. What is over stays where it was.
 */
export function takeAlong(context: TenantContext, before: Client, { clientId, branchId, loanOfficerUserId }: Client) {
  const open = loans.list(context, { clientId, status: { not: 'completed' } });
  if (loanOfficerUserId && loanOfficerUserId !== before.loanOfficerUserId) {
    for (const { loanId } of open) changeRecord(context, loans, loanId, { loanOfficerUserId }, { action });
  }
  if (branchId === before.branchId) return;

  for (const { loanId } of open) moveLoan(context, loans.get(context, loanId), branchId);
  for (const { applicationId, status } of applications.list(context, { clientId })) {
    if (status !== 'disbursed' && status !== 'rejected') applications.update(context, applicationId, { branchId });
  }
  for (const { savingsAccountId, ...account } of savingsAccounts.list(context, {
    clientId,
    status: { not: 'closed' },
  })) {
    const { bookedBranchId = account.branchId } = account;
    for (const { transactionId } of savingsTransactions.list(context, { savingsAccountId }))
      savingsTransactions.update(context, transactionId, { branchId });
    takeOverSavings(
      context,
      changeRecord(context, savingsAccounts, savingsAccountId, { branchId, bookedBranchId }, { action }),
    );
  }
}
