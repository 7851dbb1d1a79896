/*
 * Lists the buyers with instalments due up to a chosen day and lets the user take a payment from
 * the row. `duesUntil` yields one `Due` per agreement with the amount, the number of instalments
 * and the oldest due day; `dueText` and the row colour both use `isLate` on that oldest day, so
 * words and colour agree.
 */
import { Banknote } from 'lucide-preact';
import { addDays, today } from '#contract/calendar-day.ts';
import { pos } from '#contract/fleet/sales/sales-rules.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { amountColumn, textColumn } from '#ui/table/columns.tsx';
import { DerivedList } from '../../register/derived-list.tsx';
import { openForm, openRecord } from '../../register/openers.ts';
import { mayKeep, rowsOf } from '../../register/records.ts';
import { TRADE } from '../../register/trade-words.ts';
import { type Due, duesUntil } from '../sales-figures.ts';

/**
 * Calendar days are text in year, month, day order, so `<` compares them by time. An instalment
 * due today is not late yet.
 */
const isLate = ({ oldest }: Due) => oldest < today();

/**
 * Shows the due date while nothing is late, and the number of days once the oldest instalment has
 * passed: "1 instalment · 1 day late".
 */
function dueText(due: Due): string {
  const { lines, oldest } = due;
  const days = pos(due.agreement).daysPastDue ?? 0;
  const count =
    lines === 1 ? lang('1 instalment', 'Rejesho 1') : lang(counted(lines, 'instalment'), `Marejesho ${lines}`);
  if (!isLate(due)) return `${count} · ${lang('due', 'tarehe')} ${formatCalendarDate(oldest)}`;
  return `${count} · ${lang(`${days} ${days === 1 ? 'day' : 'days'} late`, `imechelewa siku ${days}`)}`;
}

/**
 * `daysAhead` moves just the end of the range, so a larger value adds later dues and keeps those
 * of today and before.
 */
export function Worklist({ heading, daysAhead = 0, empty }: { heading: string; daysAhead?: number; empty?: string }) {
  return (
    <DerivedList<Due>
      heading={heading}
      from={['sales_agreement']}
      rows={() => duesUntil(rowsOf('sales_agreement'), addDays(today(), daysAhead))}
      rowKey={({ agreement }) => agreement.agreementId}
      pageSize={10}
      searchText={({ agreement }) => [agreement.agreementNumber, agreement.vehicleLabel, agreement.customerPhone]}
      empty={empty ?? lang('Nobody owes anything today.', 'Hakuna anayedaiwa leo.')}
      onRowClick={({ agreement }) => openRecord('sales_agreement', agreement.agreementId)}
      rowActions={({ agreement: { agreementId }, amount }) => [
        mayKeep('sales_payment') && {
          label: lang('Receive', 'Pokea'),
          icon: Banknote,
          // The form opens with this contract and the amount due, rounded to a whole number:
          // 1500.4 is offered as 1500. Without the right to keep payments, the entry is `false`
          // and no action is offered.
          run: () => openForm('salesPayment', { agreementId, amount: Math.round(amount) }),
        },
      ]}
      columns={[
        textColumn(TRADE.buyer(), ({ agreement }) => agreement.customerName, {
          strong: true,
          detail: ({ agreement }) =>
            dotted(agreement.agreementNumber, agreement.vehicleLabel, formatPhone(agreement.customerPhone)),
        }),
        textColumn(lang('Due', 'Anachodaiwa'), dueText, { tone: (due) => isLate(due) && 'danger', phone: 'double' }),
        amountColumn(WORDS.amount(), (due) => due.amount, { strong: true }),
      ]}
    />
  );
}
