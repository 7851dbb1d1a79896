/*
 * Lists documents and payments one by one for the sales or the purchases side, and holds the rules
 * by which a party is named and told apart. Payments reach their report either from the documents
 * that carry them or from the server's own list; both are brought to one shape first. The reports
 * do not select by side: the caller passes documents or payments of one side, and `side` only
 * chooses the heading of the party column.
 */
import { shownStatus } from '#contract/accounting/document-status.ts';
import type { AccountingDocument, DocumentPayment } from '#contract/accounting/document.ts';
import type { ListedPayment } from '#contract/accounting/payment-requests.ts';
import { inOrder } from '#contract/in-order.ts';
import { inPeriodOrUndated, type Period } from '#contract/ledger/report-period.ts';
import { BASE_CURRENCY, sumBy } from '#contract/money.ts';
import { nameKey } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { moneyCell, type Report } from '#documents/reports/report.ts';
import { restate } from '#features/financial-data/restate.ts';
import { WORDS } from '#ui/common-words.ts';
import { paymentMethodLabel } from '../../cash-accounts/cash-accounts.ts';
import { statusBadge } from '../../documents/document-labels.ts';
import { totalOf, type AmountField } from './document-sums.ts';

export type Side = 'sales' | 'purchases';

export const partyHeader = (side: Side) => (side === 'sales' ? WORDS.customer() : WORDS.supplier());
/**
 * Falls through on an empty name as well as a missing one, first to the supplier and then to a
 * dash. Takes a partial document, so that payments from the server's list can be named too.
 */
export const partyName = (document: Partial<Pick<AccountingDocument, 'customerName' | 'vendorName'>>) =>
  document.customerName || document.vendorName || '—';
/** A name alone never tells who somebody is. A supplier who is not in the book has his name as his id. */
export const partyKey = (document: AccountingDocument) => nameKey(document.customerId || partyName(document));

/**
 * Headers, row amounts and totals are all drawn from this one list in the same order, so a column
 * added here appears in all three.
 */
const settlement = (): [header: string, field: AmountField][] => [
  [WORDS.amount(), 'totalAmount'],
  [lang('Paid', 'Imelipwa'), 'paidAmount'],
  [lang('Credited', 'Imepunguzwa'), 'creditedAmount'],
  [lang('Outstanding', 'Deni'), 'outstandingAmount'],
];

export function detailsReport(all: AccountingDocument[], side: Side, period: Period): Report {
  const documents = all.filter((document) => inPeriodOrUndated(document.issueDate, period));
  // Serves a single row and the totals alike. Credits count as negative through `totalOf`: an
  // invoice of 100,000 and a credit note of 30,000 total 70,000.
  const amounts = (some: AccountingDocument[]) => settlement().map(([, field]) => moneyCell(totalOf(some, field)));
  return {
    headers: [
      lang('Number', 'Namba'),
      WORDS.date(),
      partyHeader(side),
      WORDS.status(),
      ...settlement().map(([header]) => header),
    ],
    rows: documents.map((document) => {
      // The badge shows the status that `shownStatus` derives, which need not be the one stored on
      // the document.
      const { label, tone } = statusBadge(shownStatus(document));
      return [
        document.referenceNumber,
        formatCalendarDate(document.issueDate),
        partyName(document),
        { text: label, tone, badge: true },
        ...amounts([document]),
      ];
    }),
    totals: [WORDS.total(), '', '', '', ...amounts(documents)],
  };
}

/** A payment, or the sum of several, with what its report says of the document. */
export interface Paid extends Partial<DocumentPayment> {
  /**
   * In the currency of the document, and turned into shillings only when the report is built.
   */
  amount: number;
  document: Partial<Pick<AccountingDocument, 'referenceNumber' | 'customerName' | 'vendorName'>> &
    Pick<AccountingDocument, 'currencyCode' | 'exchangeRate'>;
}

/** Latest first, each with its document. */
export function paymentsIn(documents: AccountingDocument[], period: Period) {
  // A payment is chosen by its own date and not the document's, so an invoice from December that
  // is paid in January is found in January. Each payment takes its document along, as the number,
  // the party and the currency are read from there.
  return documents
    .flatMap((document) => document.payments.map((payment) => ({ ...payment, document })))
    .filter((payment) => inPeriodOrUndated(payment.paymentDate, period))
    .toSorted((first, second) => inOrder(second.paymentDate, first.paymentDate));
}

/** As the server lists payments. */
export const paidFrom = ({
  customerName,
  referenceNumber,
  currencyCode = BASE_CURRENCY,
  ...payment
}: ListedPayment): Paid => ({
  ...payment,
  document: { customerName, referenceNumber, currencyCode, exchangeRate: payment.documentRate ?? 0 },
});

/**
 * The currency is the document's but the rate is the payment's: 100 dollars paid at 2,600 count as
 * 260,000, even if the invoice was booked at 2,500.
 */
const inShillings = ({ document: { currencyCode }, exchangeRate, amount }: Paid) =>
  restate({ currencyCode, exchangeRate }, amount);

/**
 * Rows keep the order given, so sorting is up to the caller. Amounts are restated one by one
 * before they are added, since payments may differ in currency and rate.
 */
export function paymentsReport(payments: Paid[], side: Side): Report {
  return {
    headers: [
      WORDS.date(),
      lang('Number', 'Namba'),
      partyHeader(side),
      WORDS.account(),
      WORDS.reference(),
      WORDS.amount(),
    ],
    rows: payments.map((payment) => [
      formatCalendarDate(payment.paymentDate),
      payment.document.referenceNumber,
      partyName(payment.document),
      paymentMethodLabel(payment.paymentMethod ?? ''),
      payment.paymentReference,
      moneyCell(inShillings(payment)),
    ]),
    totals: [WORDS.total(), '', '', '', '', moneyCell(sumBy(payments, inShillings))],
  };
}
