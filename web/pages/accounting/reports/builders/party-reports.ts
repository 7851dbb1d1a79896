import { shownStatus } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { isMoneyMoved } from '#contract/accounting/held-money.ts';
import { inOrder } from '#contract/in-order.ts';
import { inPeriodOrUndated, type Period } from '#contract/ledger/report-period.ts';
import { sumBy } from '#contract/money.ts';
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
export const partyName = (document: AccountingDocument) => document.customerName || document.vendorName || '—';
/** A name alone never tells who somebody is. */
export const partyKey = (document: AccountingDocument) => document.customerId || partyName(document).toLowerCase();

const settlement = (): [header: string, field: AmountField][] => [
  [WORDS.amount(), 'totalAmount'],
  [lang('Paid', 'Imelipwa'), 'paidAmount'],
  [lang('Credited', 'Imepunguzwa'), 'creditedAmount'],
  [lang('Outstanding', 'Deni'), 'outstandingAmount'],
];

export function detailsReport(all: AccountingDocument[], side: Side, period: Period): Report {
  const documents = all.filter((document) => inPeriodOrUndated(document.issueDate, period));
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

/** Latest first, each with its document. */
export function paymentsIn(documents: AccountingDocument[], period: Period) {
  return documents
    .flatMap((document) => document.payments.map((payment) => ({ ...payment, document })))
    .filter((payment) => inPeriodOrUndated(payment.paymentDate, period))
    .toSorted((first, second) => inOrder(second.paymentDate, first.paymentDate));
}

export function paymentsReport(documents: AccountingDocument[], side: Side, period: Period): Report {
  const payments = paymentsIn(documents, period)
    .filter(isMoneyMoved)
    .map((payment) => ({
      ...payment,
      shillings: restate(
        { currencyCode: payment.document.currencyCode, exchangeRate: payment.exchangeRate },
        payment.amount,
      ),
    }));
  return {
    headers: [
      WORDS.date(),
      lang('Number', 'Namba'),
      partyHeader(side),
      WORDS.account(),
      WORDS.reference(),
      WORDS.amount(),
    ],
    rows: payments.map(({ document, paymentDate, paymentMethod, paymentReference, shillings }) => [
      formatCalendarDate(paymentDate),
      document.referenceNumber,
      partyName(document),
      paymentMethodLabel(paymentMethod),
      paymentReference,
      moneyCell(shillings),
    ]),
    totals: [WORDS.total(), '', '', '', '', moneyCell(sumBy(payments, (payment) => payment.shillings))],
  };
}
