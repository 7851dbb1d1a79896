import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument, DocumentType } from '#contract/accounting/document.ts';
import { taxSideOf, withheldOn } from '#contract/accounting/held-money.ts';
import { isRefund } from '#contract/accounting/holding-accounts.ts';
import { otherTaxOf } from '#contract/accounting/other-tax.ts';
import { inOrder } from '#contract/in-order.ts';
import { isPayOrTaxDebt } from '#contract/ledger/account-bands.ts';
import type { JournalEntry } from '#contract/ledger/journal-entry.ts';
import { inPeriodOrUndated, type Period } from '#contract/ledger/report-period.ts';
import { type PostedVat, postedVat } from '#contract/ledger/vat-account.ts';
import { roundMoney, sumBy, toAmount } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate, formatMonth } from '#core/time/dates.ts';
import { type Report, type ReportKpi, type ReportSection } from '#documents/reports/report.ts';
import { restate } from '#features/financial-data/restate.ts';
import { WORDS } from '#ui/common-words.ts';
import { amountOf, inForce, PURCHASES, SALES, signOf, tradeIn, withoutDocument } from './document-sums.ts';
import { type Paid, partyHeader, partyName, paymentsIn, type Side } from './party-reports.ts';
import { latestFirst, sumCell, summaryTable, type Measure } from './summary-table.ts';

export interface VatBooks {
  /** Some may stand for several, with their sums. */
  documents: AccountingDocument[];
  /** Those of the period. A server that adds up tells in their place what they `posted` to the VAT accounts. */
  entries?: JournalEntry[];
  posted?: PostedVat;
  /** The rates of the company's own taxes, which are no VAT, for documents that don't tell theirs. */
  otherRates?: readonly number[];
}

interface TaxedPart {
  month: string;
  /** Before tax. Unknown where there is no document. */
  sales?: number;
  purchases?: number;
  output: number;
  input: number;
  /** On sales, less what was on credit notes: the company's own taxes, which are no VAT. */
  other?: number;
}

function otherOn(document: AccountingDocument, rates: readonly number[]): number {
  const { summedCount, otherTaxAmount, otherTaxRates = rates } = document;
  return signOf(document) * restate(document, summedCount ? otherTaxAmount : otherTaxOf(document, otherTaxRates));
}

function partOf(document: AccountingDocument, rates: readonly number[]): TaxedPart {
  const isSale = SALES.includes(document.documentType);
  const other = otherOn(document, rates);
  const [net, tax] = [amountOf(document, 'subtotalAmount'), amountOf(document, 'taxAmount') - other];
  return {
    month: document.issueDate.slice(0, 7),
    ...(isSale ? { sales: net, purchases: 0 } : { sales: 0, purchases: net }),
    output: isSale ? tax : 0,
    input: isSale ? 0 : tax,
    other: isSale ? other : 0,
  };
}

/** Of the taxes that are no VAT, what a server has put on the VAT accounts all the same. */
function bookedAsVat(documents: AccountingDocument[], rates: readonly number[], entries?: JournalEntry[]) {
  const entryOf = Map.groupBy(entries ?? [], ({ referenceId }) => referenceId ?? '');
  const [sales, purchases] = [SALES, PURCHASES].map((types) =>
    sumBy(documents, (document) => {
      const isApart = !entries && Boolean(document.summedCount || document.otherTaxRates);
      const other = types.includes(document.documentType) && !isApart ? otherOn(document, rates) : 0;
      const own = other === 0 ? undefined : entryOf.get(document.invoiceId);
      if (!own) return other;
      const { output, input } = postedVat(own);
      const vatAlone = amountOf(document, 'taxAmount') - other;
      return Math.abs((types === SALES ? output : input) - vatAlone) < 1 ? 0 : other;
    }),
  );
  return { output: sales ?? 0, input: purchases ?? 0 };
}

/** Pay is booked as an expense, and a bill may settle pensions or a tax that is owed already. */
const buysNothing = ({ sourceModule, lines }: AccountingDocument) =>
  sourceModule === 'hr' || (lines.length > 0 && lines.every(({ accountCode = '' }) => isPayOrTaxDebt({ accountCode })));

/** The documents' VAT, and what the VAT accounts hold beyond it: the tills' sales, and journals. */
function taxedParts(
  { documents: all, entries, otherRates: rates = [], ...books }: VatBooks,
  period?: Period,
): TaxedPart[] {
  const documents = tradeIn(all, [...SALES, ...PURCHASES], period).filter((document) => !buysNothing(document));
  const parts = documents.map((document) => partOf(document, rates));
  const notVat = bookedAsVat(documents, rates, entries);
  const posted = books.posted ?? postedVat(entries ?? []);
  const [output, input] = (['output', 'input'] as const).map(
    (side) => posted[side] - notVat[side] - sumBy(parts, (part) => part[side]),
  );
  // Less than a shilling is the rounding of foreign amounts.
  const rest = { month: '', output: output ?? 0, input: input ?? 0 };
  return Math.abs(rest.output) < 1 && Math.abs(rest.input) < 1 ? parts : [...parts, rest];
}

const vatMeasures = (): Measure<TaxedPart>[] => [
  [lang('Output VAT', 'VAT ya Mauzo'), sumCell((part) => part.output)],
  [lang('Input VAT', 'VAT ya Manunuzi'), sumCell((part) => part.input)],
  [lang('Net VAT', 'VAT Halisi'), sumCell((part) => part.output - part.input)],
];

const figuresOf = (parts: TaxedPart[]) =>
  vatMeasures().map(([label, cell]): ReportKpi => ({ label, value: cell(parts) }));

export function vatFigures(books: VatBooks, period?: Period): ReportKpi[] {
  return figuresOf(taxedParts(books, period));
}

/** Adds up to what the period put on the VAT accounts. */
export function vatReport(books: VatBooks, period: Period): Report {
  const parts = taxedParts(books, period);
  const net = (side: 'sales' | 'purchases') => (own: TaxedPart[]) =>
    own.some((part) => part[side] !== undefined) ? sumCell((part: TaxedPart) => part[side] ?? 0)(own) : '—';
  return {
    kpis: figuresOf(parts),
    ...summaryTable(
      WORDS.month(),
      latestFirst(parts, (part) => part.month).map(([month, own]) => [
        month ? formatMonth(month) : withoutDocument(),
        own,
      ]),
      [
        [lang('Sales', 'Mauzo'), net('sales')],
        [lang('Purchases', 'Manunuzi'), net('purchases')],
        ...vatMeasures(),
        ...(parts.some((part) => part.other)
          ? [
              [
                lang('Other taxes on sales', 'Kodi nyingine za mauzo'),
                sumCell((part) => part.other ?? 0),
              ] as Measure<TaxedPart>,
            ]
          : []),
      ],
    ),
  };
}

const isWithheld = (payment: Paid) =>
  Boolean(toAmount(payment.withholdingTaxAmount) > 0 || toAmount(payment.vatWithheldAmount) > 0);

const withheldIn = (documents: AccountingDocument[], period: Period) =>
  paymentsIn(documents, period).filter(isWithheld);

/** What customers held back, or what was held back from suppliers. */
export function withheldSection(payments: Paid[], side: Side): ReportSection {
  const amounts = (some: Paid[]) =>
    (['withholdingTaxAmount', 'vatWithheldAmount'] as const).map((field) =>
      sumCell((payment: Paid) => restate(payment.document, payment[field]))(some),
    );
  return {
    title:
      side === 'sales'
        ? lang('Withheld by customers', 'Iliyozuiwa na wateja')
        : lang('Withheld from suppliers', 'Iliyozuiwa kwa wasambazaji'),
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

/**
 * Tax that went back with a credited sale or purchase, as payments below zero. Which tax it was is told by the credited
 * document, where `documents` has it.
 */
export function taxGivenBack(documents: AccountingDocument[], side: Side, period: Period): Paid[] {
  const byId = new Map(documents.map((document) => [document.invoiceId, document]));
  const linkedTo = (document?: AccountingDocument) => byId.get(document?.linkedDocumentId ?? '');
  const refunds = documents.filter(
    (document) =>
      isRefund(document) &&
      isInForce(document) &&
      taxSideOf(document) === side &&
      inPeriodOrUndated(document.issueDate, period),
  );
  return refunds.map((document) => {
    const { payments = [] } = linkedTo(linkedTo(document)) ?? {};
    const vatShare = sumBy(payments, ({ vatWithheldAmount }) => toAmount(vatWithheldAmount)) / withheldOn({ payments });
    const vat = roundMoney(document.totalAmount * (vatShare || 0));
    return {
      document,
      amount: 0,
      paymentDate: document.issueDate,
      withholdingTaxAmount: roundMoney(vat - document.totalAmount),
      vatWithheldAmount: -vat,
    };
  });
}

export function withholdingReport(documents: AccountingDocument[], period: Period): Report {
  const section = (side: Side, types: DocumentType[]) => {
    const payments = [...withheldIn(inForce(documents, types), period), ...taxGivenBack(documents, side, period)];
    const latest = payments.toSorted((first, second) => inOrder(second.paymentDate, first.paymentDate));
    return withheldSection(latest, side);
  };
  return { sections: [section('sales', SALES), section('purchases', PURCHASES)] };
}
