import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { Period } from '#contract/ledger/report-period.ts';
import { formatCalendarDate, formatMonth } from '#core/dates.ts';
import { lang } from '#core/language.ts';
import { moneyCell, type Report, type ReportKpi, type ReportSection } from '#documents/reports/report.ts';
import { restate } from '#features/financial-data/restate.ts';
import { WORDS } from '#ui/common-words.ts';
import { inForce, PURCHASES, SALES, totalOf } from './document-sums.ts';
import { partyHeader, partyName, paymentsIn, type Side } from './party-reports.ts';
import { latestFirst, sumCell, summaryTable, type Measure } from './summary-table.ts';

const outputVat = (documents: AccountingDocument[]) => totalOf(inForce(documents, SALES), 'taxAmount');
const inputVat = (documents: AccountingDocument[]) => totalOf(inForce(documents, PURCHASES), 'taxAmount');

const vatMeasures = (): Measure<AccountingDocument>[] => [
  [lang('Output VAT', 'VAT ya Mauzo'), (own) => moneyCell(outputVat(own))],
  [lang('Input VAT', 'VAT ya Manunuzi'), (own) => moneyCell(inputVat(own))],
  [lang('Net VAT', 'VAT Halisi'), (own) => moneyCell(outputVat(own) - inputVat(own))],
];

export function vatFigures(documents: AccountingDocument[]): ReportKpi[] {
  return vatMeasures().map(([label, cell]) => ({ label, value: cell(documents) }));
}

export function vatReport(all: AccountingDocument[], period: Period): Report {
  // Pay is booked as an expense, but it is no purchase.
  const documents = inForce(all, [...SALES, ...PURCHASES], period).filter(({ sourceModule }) => sourceModule !== 'hr');
  const months = latestFirst(documents, (document) => document.issueDate.slice(0, 7));
  return {
    kpis: vatFigures(documents),
    ...summaryTable(
      WORDS.month(),
      months.map(([month, own]): [string, AccountingDocument[]] => [formatMonth(month), own]),
      [
        [lang('Sales', 'Mauzo'), (own) => moneyCell(totalOf(inForce(own, SALES), 'subtotalAmount'))],
        [lang('Purchases', 'Manunuzi'), (own) => moneyCell(totalOf(inForce(own, PURCHASES), 'subtotalAmount'))],
        ...vatMeasures(),
      ],
    ),
  };
}

function withheldSection(title: string, documents: AccountingDocument[], side: Side, period: Period): ReportSection {
  const payments = paymentsIn(documents, period).filter(
    (payment) => payment.withholdingTaxAmount > 0 || payment.vatWithheldAmount > 0,
  );
  const amounts = (some: typeof payments) =>
    (['withholdingTaxAmount', 'vatWithheldAmount'] as const).map((field) =>
      sumCell((payment: (typeof payments)[number]) => restate(payment.document, payment[field]))(some),
    );
  return {
    title,
    headers: [
      WORDS.date(),
      lang('Number', 'Namba'),
      partyHeader(side),
      lang('Withholding Tax', 'Kodi ya Zuio'),
      lang('VAT Withheld', 'VAT Iliyozuiwa'),
    ],
    rows: payments.map((payment) => [
      formatCalendarDate(payment.paymentDate),
      payment.document.referenceNumber,
      partyName(payment.document),
      ...amounts([payment]),
    ]),
    totals: [WORDS.total(), '', '', ...amounts(payments)],
  };
}

export function withholdingReport(documents: AccountingDocument[], period: Period): Report {
  return {
    sections: [
      withheldSection(
        lang('Withheld by customers', 'Iliyozuiwa na wateja'),
        inForce(documents, SALES),
        'sales',
        period,
      ),
      withheldSection(
        lang('Withheld from suppliers', 'Iliyozuiwa kwa wasambazaji'),
        inForce(documents, PURCHASES),
        'purchases',
        period,
      ),
    ],
  };
}
