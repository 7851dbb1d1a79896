/*
 * Gathers the clients, loans, payments and applications of one branch, or of all branches, into a
 * single book. The four lists are requested together, then narrowed here by branch, with payments
 * following their loans. It answers with either the whole book or one failure, never with a partly
 * filled book.
 */
import type { LoanApplication } from '#contract/microfinance/applications/application.ts';
import { type Client, withUsualKeys } from '#contract/microfinance/clients/client.ts';
import type { Loan, Payment } from '#contract/microfinance/loans/loan.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { tenantId } from '#core/session/session-store.ts';
import { EVERY_BRANCH } from '#features/branch-select.tsx';

export interface BranchBook {
  clients: Client[];
  loans: Loan[];
  payments: Payment[];
  applications: LoanApplication[];
}

/** Read as that branch, or as none to have them all, whichever one the top bar shows. */
export async function readBranchBook(branchId: string): Promise<Result<BranchBook>> {
  const { rows } = createModuleData({
    supplies: () => ({ tenantId: tenantId() }),
    // The branch header comes after the spread, so it wins over an entry of the same name in
    // EVERY_BRANCH.
    headers: () => ({ ...EVERY_BRANCH, 'X-Active-Branch': branchId }),
  });
  const [clients, loans, payments, applications] = await Promise.all([
    rows('GET /mf/clients', 'clients?'),
    rows('GET /mf/loans', 'loans?'),
    rows('GET /mf/payments', 'payments?'),
    rows('GET /mf/applications', 'applications?'),
  ]);
  // The order of these checks decides which failure is reported when several reads fail: clients,
  // loans, applications, and last payments, through mapResult below.
  if (!clients.ok) return clients;
  if (!loans.ok) return loans;
  if (!applications.ok) return applications;
  // An empty branchId lets every record through. Otherwise a record with no branchId of its own is
  // left out.
  const isOfBranch = (record: { branchId?: string }) => !branchId || record.branchId === branchId;
  const branchLoans = loans.data.filter(isOfBranch);
  // Payments are matched by loan and not by branch. With loans L1 and L2 kept, a payment on L3 is
  // dropped, and this holds for an empty branchId too.
  const loanIds = new Set(branchLoans.map(({ loanId }) => loanId));
  return mapResult(payments, (received) => ({
    clients: clients.data.filter(isOfBranch).map(withUsualKeys),
    loans: branchLoans,
    payments: received.filter(({ loanId }) => loanIds.has(loanId)),
    applications: applications.data.filter(isOfBranch),
  }));
}
