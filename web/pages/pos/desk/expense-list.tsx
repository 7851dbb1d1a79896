/*
 * Lays out a period's POS expenses as a table, ten rows to a page, with the status as a coloured
 * badge and with the member and the payment method put into words. Expenses of every status are
 * listed, but the total under the amounts takes in approved ones alone. It keeps no state: the
 * rows come from the caller.
 */
import type { PosExpense } from '#contract/pos/pos-records.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { memberName } from '../report/pos-data.ts';
import { methodLabel } from '../sales/sale-labels.ts';

function statusLook({ status }: PosExpense): BadgeLook {
  if (status === 'approved') return { label: lang('Approved', 'Imeidhinishwa'), tone: 'success' };
  // Whatever is neither approved nor pending ends up here as rejected, so a further status would
  // need its own case.
  return status === 'pending'
    ? { label: lang('Pending', 'Inasubiri'), tone: 'warning' }
    : { label: lang('Rejected', 'Imekataliwa'), tone: 'danger' };
}

export function ExpenseList({ expenses }: { expenses: PosExpense[] }) {
  return (
    <RecordList<PosExpense>
      source={expenses}
      rowKey={(expense) => expense.expenseId}
      pageSize={10}
      empty={lang('No expenses in this period.', 'Hakuna matumizi katika kipindi hiki.')}
      totalLabel={lang('Total approved', 'Jumla iliyoidhinishwa')}
      columns={[
        textColumn(lang('Expense', 'Matumizi'), (expense) => expense.description, { strong: true }),
        dateColumn(lang('Time', 'Muda'), (expense) => expense.spentAt, { withTime: true }),
        textColumn(lang('Recorded by', 'Aliyerekodi'), (expense) => memberName(expense.recordedByUserId)),
        textColumn(lang('Payment', 'Malipo'), (expense) => methodLabel(expense.paymentMethod)),
        badgeColumn(WORDS.status(), statusLook),
        amountColumn(WORDS.amount(), (expense) => expense.amount, {
          // A pending expense of 9 beside an approved one of 12,000 has its own row but adds 0, so
          // the total stays at 12,000.
          total: ({ status, amount }) => (status === 'approved' ? amount : 0),
        }),
      ]}
    />
  );
}
