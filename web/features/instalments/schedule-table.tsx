/*
 * Shows an instalment schedule as a table of number, due date and amount, in the currency of the
 * terms passed in. Columns given in `more` read the same lines and stand after these three, in the
 * order of the list.
 */
import type { Quote, ScheduleLine } from '#contract/accounting/instalment-sale.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { amountColumn, type Column, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';

export function ScheduleTable({
  of: terms,
  more = [],
}: {
  of: Pick<Quote, 'schedule' | 'currency'>;
  more?: Column<ScheduleLine>[];
}) {
  return (
    <Table<ScheduleLine>
      label={lang('Schedule', 'Ratiba')}
      rows={terms.schedule}
      columns={[
        textColumn('#', (line) => line.installmentNo),
        dateColumn(lang('Due', 'Tarehe'), (line) => line.dueDate),
        amountColumn(WORDS.amount(), (line) => line.amount, { currency: () => terms.currency }),
        ...more,
      ]}
    />
  );
}
