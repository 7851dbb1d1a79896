import { documentTotals } from '#contract/accounting/document-totals.ts';
import type { AccountingDocument, DocumentInput, LineInput } from '#contract/accounting/document.ts';
import { today } from '#contract/calendar-day.ts';
import { currencyValues, type CurrencyValues, savedCurrency } from '#features/currency/document-currency-fields.tsx';
import { linesFromRows, ownRowsFromLines } from '#features/line-sheet/sheet-lines.ts';
import type { SheetRow } from '#features/line-sheet/sheet-row.ts';
import type { FormState } from '#ui/form/use-form.ts';
import { type ScheduleValues, scheduleValues } from '../recurring/schedule-values.ts';

/** What any document's editor may show. Each kind draws the fields that it has; the others pass through unchanged. */
export interface DocumentValues extends CurrencyValues {
  /** Null until one is typed: the document is then numbered for the user. */
  referenceNumber: string | null;
  /** On a purchase document, the supplier. */
  customerId: string;
  customerName: string;
  issueDate: string;
  dueDate: string;
  paymentTerms: string;
  subject: string;
  orderNumber: string;
  convertedFromQuoteId: string;
  linkedDocumentId: string;
  /** Absent, and so not sent, until the document has had a project. */
  projectId: string | undefined;
  notes: string;
  termsAndConditions: string;
  paymentDetails: string;
  hasSalesPerson: boolean;
  salesPersonName: string;
  rows: SheetRow[];
  /** On a credit note: what is left of its invoice, and whether the goods come back. Null follows the prices. */
  creditedLines: readonly LineInput[];
  restocks: boolean | null;
  /** Saved apart from the document, by the editors of recurring ones. */
  schedule: ScheduleValues;
  /** Where a sales receipt's payment goes, which is recorded apart from the document. */
  depositTo: string;
}

export type DocumentForm = FormState<DocumentValues, AccountingDocument>;

/** An editor's first values: of a stored document, of one to start from, or blank. */
export function documentValues(from: Partial<AccountingDocument> = {}): DocumentValues {
  return {
    ...currencyValues(from),
    referenceNumber: from.referenceNumber ?? null,
    customerId: from.customerId ?? '',
    customerName: from.customerName || (from.customerId ?? ''),
    issueDate: from.issueDate?.slice(0, 10) ?? today(),
    dueDate: from.dueDate?.slice(0, 10) ?? '',
    paymentTerms: from.paymentTerms ?? '',
    subject: from.subject ?? '',
    orderNumber: from.orderNumber ?? '',
    convertedFromQuoteId: from.convertedFromQuoteId ?? '',
    linkedDocumentId: from.linkedDocumentId ?? '',
    projectId: from.projectId,
    notes: from.notes ?? '',
    termsAndConditions: from.termsAndConditions ?? '',
    paymentDetails: from.paymentDetails ?? '',
    hasSalesPerson: Boolean(from.salesPersonName),
    salesPersonName: from.salesPersonName ?? '',
    rows: ownRowsFromLines(from.lines),
    creditedLines: [],
    restocks: from.lines?.some(({ productId, sku }) => productId || sku)
      ? from.lines.some(({ productId }) => productId)
      : null,
    schedule: scheduleValues(),
    depositTo: '',
  };
}

export function documentInputOf(values: DocumentValues): DocumentInput {
  const {
    rows,
    creditedLines: _credited,
    restocks: _restocks,
    schedule: _schedule,
    depositTo: _depositTo,
    hasOwnRate: _ownRate,
    ...shown
  } = values;
  const { hasSalesPerson, referenceNumber, ...fields } = shown;
  const lines = linesFromRows(rows);
  return {
    ...fields,
    ...savedCurrency(values),
    ...documentTotals(lines),
    referenceNumber: referenceNumber?.trim() || undefined,
    salesPersonName: hasSalesPerson ? values.salesPersonName.trim() : '',
    lines,
  };
}

const PARTY_DETAILS = [
  'customerCompanyName',
  'customerEmail',
  'customerPhone',
  'customerTin',
  'customerAddress',
  'deliveryAddress',
] as const;

/** What a stored document says of its party itself is what is printed and written to, so another party clears it. */
export function withoutFormerParty(
  stored: AccountingDocument | undefined,
  { customerId, customerName }: Pick<DocumentValues, 'customerId' | 'customerName'>,
) {
  const isSame = customerId ? customerId === stored?.customerId : customerName === stored?.customerName;
  const said = isSame ? [] : PARTY_DETAILS.filter((name) => stored?.[name]);
  return Object.fromEntries(said.map((name) => [name, '']));
}
