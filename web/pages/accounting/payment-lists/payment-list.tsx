/*
 * Shows payments in one direction, received or made, as a searchable list with a detail dialog and
 * a delete action. `usePayments` keeps a growing list over the accounting request and invalidates
 * it when `booksVersion` moves. A row click and the view action both lead to `viewPaymentDetail`,
 * which can go on to the document that the payment settles. The caller supplies the headers, the
 * texts and the way to open that document.
 */
import { useEffect, useMemo, useRef } from 'preact/hooks';
import { isMoneyMoved } from '#contract/accounting/held-money.ts';
import { type ListedPayment, PAYMENT_ORDERS } from '#contract/accounting/payment-requests.ts';
import { toAmount } from '#contract/money.ts';
import type { QueryOf } from '#contract/requests.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { mapResult } from '#core/requests/request.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { shownAccountName } from '#features/financial-data/account-name.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { createGrowingList, MOST_IN_HAND } from '#ui/table/growing-list.ts';
import { pageQuery } from '#ui/table/page-query.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { accountingData, booksVersion } from '../accounting-api.ts';
import type { Direction } from '../cash-accounts/cash-accounts.ts';
import { isCashierHere } from '../frame/cashier-view.ts';
import { showRecord } from '../frame/record-dialog.tsx';
import { deletePaymentOf } from '../payments/delete-payments.ts';
import { listPeriod } from '../timeframe/list-period.tsx';
import { activeRange } from '../timeframe/timeframe.ts';

const paymentPeriod = listPeriod<ListedPayment>(({ paymentDate }) => paymentDate);

interface PaymentListProps {
  direction: Direction;
  label: string;
  partyHeader: string;
  documentHeader: string;
  searchId: string;
  empty: string;
  /** Opens the invoice, bill or expense that a payment settles. */
  viewDocument: (invoiceId: string) => unknown;
}

/**
 * The three reads differ in how much they ask for: `newest` is capped at `MOST_IN_HAND`, `page`
 * turns the list's request into a query with the permitted orders, and `all` sends no limit. Each
 * sends the direction.
 */
function paymentsOf(direction: Direction) {
  async function read(query: Partial<QueryOf<'GET /accounting/payments'>> = {}) {
    const result = await accountingData.call('GET /accounting/payments', { query: { direction, ...query } });
    // An answer without `payments` becomes an empty list. The other fields pass through beside
    // `rows`, where the growing list can use them.
    return mapResult(result, ({ payments = [], ...facts }) => ({ rows: payments, ...facts }));
  }
  return createGrowingList<ListedPayment>({
    newest: () => read({ limit: MOST_IN_HAND }),
    page: (request) => read(pageQuery(request, PAYMENT_ORDERS)),
    all: async () => mapResult(await read(), ({ rows }) => rows),
  });
}

/** Read at every opening, since payments are recorded on other pages too, and after every write on this one. */
function usePayments(direction: Direction) {
  // The memo keeps one growing list across renders, so the rows already read are not thrown away;
  // a new direction makes a new list.
  const payments = useMemo(() => paymentsOf(direction), [direction]);
  const version = booksVersion.value;
  const openedAt = useRef(version);
  // The effect also runs on opening, when both versions are equal, say 4 and 4, and nothing is
  // invalidated. A write that moves the version to 5 makes them differ and discards what was read.
  useEffect(() => {
    if (version !== openedAt.current) payments.invalidate();
  }, [version]);
  return payments;
}

/**
 * With a code and a name this gives `1010 — Cash`; without a code, the name alone. Without a name
 * it stays empty, even if there is a code.
 */
function accountText({ accountCode, accountName }: ListedPayment): string {
  return accountName ? [accountCode, shownAccountName(accountName)].filter(Boolean).join(' — ') : '';
}

/**
 * The badge speaks of the document, not of this one payment: any status but `paid`, or none, reads
 * as partial.
 */
function settlementBadge({ documentStatus }: ListedPayment): BadgeLook {
  return documentStatus === 'paid'
    ? { label: lang('Complete', 'Kamili'), tone: 'success' }
    : { label: lang('Partial', 'Sehemu'), tone: 'warning' };
}

/**
 * A cashier gets `false` in place of the action. `leave` runs only after a deletion that reports
 * success; the dialog passes its `close`, while the row passes nothing. The deletion goes by the
 * invoice's id.
 */
function deletePayment({ invoiceId }: ListedPayment, leave?: () => void): Action | false {
  return (
    !isCashierHere() && {
      label: WORDS.delete(),
      danger: true,
      run: async () => (await deletePaymentOf(invoiceId)) && leave?.(),
    }
  );
}

function viewPaymentDetail(payment: ListedPayment, { partyHeader, documentHeader, viewDocument }: PaymentListProps) {
  const money = (amount: number) => formatMoney(amount, payment.currencyCode);
  // Income tax and VAT withheld are shown as one sum: 30 and 20 give 50. At zero the fact becomes
  // `false` and its row is left out.
  const withheld = toAmount(payment.withholdingTaxAmount) + toAmount(payment.vatWithheldAmount);
  showRecord((close) => ({
    id: 'paymentDetailModal',
    title: `${lang('Payment', 'Malipo')} ${payment.paymentReference || ''}`.trim(),
    badge: settlementBadge(payment),
    facts: [
      { label: partyHeader, value: payment.customerName },
      { label: documentHeader, value: payment.referenceNumber },
      { label: WORDS.date(), value: formatCalendarDate(payment.paymentDate) },
      { label: WORDS.amount(), value: money(payment.amount), strong: true },
      withheld > 0 && { label: lang('Tax withheld', 'Kodi iliyozuiwa'), value: money(withheld) },
      { label: WORDS.account(), value: accountText(payment) },
    ],
    actions: [
      {
        label: `${WORDS.open()} ${payment.referenceNumber ?? ''}`,
        // The payment's dialog is closed before the document is opened, so the one replaces the
        // other.
        run() {
          close();
          viewDocument(payment.invoiceId);
        },
      },
      deletePayment(payment, close),
    ],
  }));
}

/** The payments received, or those made. */
export function PaymentList(props: PaymentListProps) {
  const payments = usePayments(props.direction);
  const view = (payment: ListedPayment) => viewPaymentDetail(payment, props);
  // The row key falls back from the journal entry to the payment, then to invoice and date
  // together; `??` moves on only for null or undefined. `filterKey` joins both ends of the
  // timeframe, so it changes when either does, and with no timeframe it is a lone comma.
  return (
    <RecordList<ListedPayment>
      label={props.label}
      source={payments}
      rowKey={({ journalEntryId, paymentId, invoiceId, paymentDate }) =>
        journalEntryId ?? paymentId ?? `${invoiceId} ${paymentDate}`
      }
      search={lang('Search payments…', 'Tafuta malipo…')}
      searchId={props.searchId}
      filter={isMoneyMoved}
      period={paymentPeriod}
      filterKey={[activeRange.value?.start, activeRange.value?.end].join()}
      columns={[
        textColumn(WORDS.reference(), (payment) => payment.paymentReference, { nowrap: true }),
        textColumn(props.partyHeader, (payment) => payment.customerName, { phone: 'title' }),
        textColumn(props.documentHeader, (payment) => payment.referenceNumber, {
          nowrap: true,
          phone: 'subtitle',
          sortKey: 'referenceNumber',
        }),
        dateColumn(WORDS.date(), (payment) => payment.paymentDate, { sortKey: 'paymentDate' }),
        amountColumn(WORDS.amount(), (payment) => payment.amount, {
          // The currency is taken row by row, since payments in one list may differ in it.
          currency: (payment) => payment.currencyCode,
          strong: true,
          sortKey: 'amount',
        }),
        textColumn(WORDS.method(), accountText),
        badgeColumn(WORDS.status(), settlementBadge),
      ]}
      onRowClick={view}
      rowActions={(payment) => [{ label: WORDS.view(), run: () => view(payment) }, deletePayment(payment)]}
      empty={props.empty}
      retryLabel={lang('Try again', 'Jaribu tena')}
      failed={lang('Could not load payments.', 'Imeshindwa kupakia malipo.')}
    />
  );
}
