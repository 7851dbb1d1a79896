/*
 * Shows debt payments in two forms, a paged table for a period and a short item list for one sale.
 * Both offer the same action, which opens the correction dialog for that payment. Both also mark a
 * payment whose correction still waits, while the amount shown stays the booked one.
 */
import type { DebtPayment } from '#contract/pos/pos-records.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { amountColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { methodLabel } from '../sales/sale-labels.ts';
import { editDebtPayment } from './correct-payment.tsx';

/**
 * Shared by the table and the item list, so a change here reaches both.
 */
const paymentActions = (payment: DebtPayment) => [
  { label: lang('Correct', 'Rekebisha'), run: () => editDebtPayment(payment) },
];

/**
 * Gives the proposed amount, not the booked one: a payment of 5,000 with a waiting correction to
 * 4,000 keeps 5,000 as its amount and gets 4,000 in the note. Without a waiting correction it
 * returns undefined, which callers rely on.
 */
function pendingNote({ pendingAmendment }: DebtPayment): string | undefined {
  return (
    pendingAmendment &&
    `${formatMoney(pendingAmendment.proposedAmount)} ${lang('awaiting approval', 'yanasubiri idhini')}`
  );
}

export function DebtPayments({ payments }: { payments: DebtPayment[] }) {
  return (
    <RecordList<DebtPayment>
      source={payments}
      rowKey={(payment) => payment.collectionId}
      pageSize={10}
      empty={lang('No debt payments in this period.', 'Hakuna malipo ya madeni katika kipindi hiki.')}
      rowActions={paymentActions}
      columns={[
        textColumn(WORDS.customer(), (payment) => payment.customerName, { strong: true }),
        textColumn(WORDS.receipt(), (payment) => payment.invoiceNumber),
        dateColumn(lang('Time', 'Muda'), (payment) => payment.paidAt, { withTime: true }),
        textColumn(lang('Payment', 'Malipo'), (payment) => methodLabel(payment.paymentMethod)),
        amountColumn(WORDS.amount(), (payment) => payment.amount, { total: true, detail: pendingNote }),
      ]}
    />
  );
}

/** One sale's payments, for its drawer. */
export function DebtPaymentItems({ payments }: { payments: DebtPayment[] }) {
  // The note takes the place of the payment time while a correction waits. The time returns once
  // pendingNote gives undefined.
  return (
    <ItemList>
      {payments.map((payment) => (
        <Item
          key={payment.collectionId}
          title={`${formatMoney(payment.amount)} · ${methodLabel(payment.paymentMethod)}`}
          detail={pendingNote(payment) ?? formatDateTime(payment.paidAt)}
          trailing={<ActionButtons actions={paymentActions(payment)} />}
        />
      ))}
    </ItemList>
  );
}
