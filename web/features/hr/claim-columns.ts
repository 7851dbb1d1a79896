/*
 * Builds the columns of an expense-claim table, looking up labels at each call rather than at
 * import.
 */
import type { ExpenseClaim } from '#contract/hr-payroll/expense-claim.ts';
import { WORDS } from '#ui/common-words.ts';
import { amountColumn, badgeColumn, dateColumn, textColumn, type Column } from '#ui/table/columns.tsx';
import { claimCategories, claimStatuses } from './terms.ts';

export function claimColumns(): Column<ExpenseClaim>[] {
  return [
    textColumn(WORDS.description(), (claim) => claim.description, {
      detail: (claim) => claimCategories.label(claim.category),
    }),
    amountColumn(WORDS.amount(), (claim) => claim.amount),
    dateColumn(WORDS.date(), (claim) => claim.expenseDate),
    badgeColumn(WORDS.status(), (claim) => claimStatuses.look(claim.status), {
      // A rejected claim shows why it was rejected; any other status shows the reimbursement
      // reference, whatever it holds by then.
      detail: (claim) => (claim.status === 'rejected' ? claim.rejectionReason : claim.reimbursementRef),
    }),
  ];
}
