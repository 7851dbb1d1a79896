/*
 * Defines the table columns for receipts and judges whether a receipt agrees with the accounting
 * books. One function turns the receipt and sync states into a badge, and both the column and the
 * out-of-books test rely on it, so they cannot disagree.
 */
import type { ServedReceipt } from '#contract/accounting/instalment-requests.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { methodName } from '#features/instalments/schedule-terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge, type BadgeLook } from '#ui/display/badge.tsx';
import { amountColumn, type Column, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { paymentTypes } from './instalment-terms.ts';

/**
 * A reversed receipt warns only while its reversal is still required in the books.
 */
function booksLook({ status, accountingSync }: ServedReceipt, namesInvoice: boolean): BadgeLook {
  if (status === 'reversed') {
    return accountingSync?.status === 'reversal_required'
      ? { label: lang('Reverse in books', 'Futa kwenye hesabu'), tone: 'warning' }
      : { label: lang('Reversed', 'Imefutwa') };
  }
  // A receipt with no sync record counts as not posted, too.
  if (accountingSync?.status !== 'posted') return { label: lang('Not posted', 'Haijaingia'), tone: 'warning' };
  return { label: (namesInvoice && accountingSync.invoiceNumber) || lang('Posted', 'Imeingia'), tone: 'success' };
}

/**
 * Reads the badge's tone, so giving 'warning' to another state would also count that state as out
 * of the books.
 */
export function isOutOfBooks(receipt: ServedReceipt): boolean {
  return booksLook(receipt, false).tone === 'warning';
}

/** A list of several contracts gives a `buyer` column; a contract's own list names the invoice that was paid. */
export function receiptColumns(buyer?: Column<ServedReceipt>): Column<ServedReceipt>[] {
  return [
    textColumn(WORDS.receipt(), (row) => row.receiptNumber, {
      strong: true,
      detail: (row) => row.reversalReason,
    }),
    dateColumn(WORDS.date(), (row) => row.paidAt),
    ...(buyer ? [buyer] : []),
    textColumn(lang('For', 'Kwa'), (row) => paymentTypes.label(row.paymentType), {
      detail: (row) => row.penaltyAmount && lang('late fee ', 'ada ') + formatMoney(row.penaltyAmount, row.currency),
    }),
    textColumn(WORDS.method(), (row) => methodName(row.method), { detail: (row) => row.reference }),
    amountColumn(WORDS.amount(), (row) => row.amount, { currency: (row) => row.currency }),
    {
      header: lang('Books', 'Hesabu'),
      // Without a buyer column the badge names the invoice, or says "Posted" if there is no
      // number. A sync error appears as the badge's title.
      cell(row) {
        const { label, tone } = booksLook(row, !buyer);
        return (
          <Badge tone={tone} title={row.accountingSync?.error}>
            {label}
          </Badge>
        );
      },
    },
  ];
}
