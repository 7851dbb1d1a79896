import type { ExpenseClaim } from '#contract/hr-payroll/expense-claim.ts';
import { lang } from '#core/language.ts';
import { amountColumn, badgeColumn, dateColumn, textColumn, type Column } from '#ui/table/columns.tsx';
import { claimCategories, claimStatuses } from './terms.ts';

export function claimColumns(): Column<ExpenseClaim>[] {
  return [
    textColumn(lang('Description', 'Maelezo'), (claim) => claim.description, {
      detail: (claim) => claimCategories.label(claim.category),
    }),
    amountColumn(lang('Amount', 'Kiasi'), (claim) => claim.amount),
    dateColumn(lang('Date', 'Tarehe'), (claim) => claim.expenseDate),
    badgeColumn(lang('Status', 'Hali'), (claim) => claimStatuses.look(claim.status), {
      detail: (claim) => claim.rejectionReason || claim.reimbursementRef,
    }),
  ];
}
