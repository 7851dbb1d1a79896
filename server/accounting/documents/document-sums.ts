import type { DocumentQuery, DocumentSums } from '#contract/accounting/document-requests.ts';
import { type AccountingDocument, DOCUMENT_TYPES, type DocumentType } from '#contract/accounting/document.ts';
import { today } from '#contract/calendar-day.ts';
import { ALL_TIME } from '#contract/ledger/report-period.ts';
import { roundMoney } from '#contract/money.ts';
import { reportScope } from '#server/ledger/report-scope.ts';
import { closedRecords } from '#server/ledger/walls.ts';
import { inView, listInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import type { RequestParts } from '#server/platform/route.ts';
import type { Condition, Page } from '#server/platform/store/query.ts';
import './document-figures.ts';
import { documents } from './document-store.ts';
import { REFUND } from './find-documents.ts';
import { IS_OPEN, whollyCredited } from './open-documents.ts';

/** Where the kept figures have what the documents of a sum share. */
const COLUMNS = {
  branchId: 'figures.branch_id',
  documentType: 'figures.type',
  status: 'figures.status',
  currencyCode: 'figures.currency',
  exchangeRate: 'figures.rate',
  customerId: 'figures.customer_id',
  customerName: 'figures.customer_name',
  issueDate: 'figures.day',
  salesPersonName: `data ->> '$.salesPersonName'`,
  fiscalizationStatus: 'figures.fiscal',
  dueDate: 'figures.due_day',
};

type Field = keyof typeof COLUMNS;

const ALWAYS: Field[] = ['branchId', 'documentType', 'status', 'currencyCode', 'exchangeRate'];
const FURTHER: Record<DocumentSums, Field[]> = {
  settled: ['customerId', 'customerName'],
  status: [],
  customer: ['customerId', 'customerName'],
  salesperson: ['salesPersonName'],
  day: ['issueDate'],
  fiscal: ['fiscalizationStatus', 'issueDate', 'dueDate'],
};

const monthOf = (day: string) => `substr(${day}, 1, 7) || '-01'`;

/** These tell months apart, and of what is late the month since when. Takes the day. */
const BY_MONTH: Partial<typeof COLUMNS> = {
  // What was taken back whole counts with the voided.
  status: `CASE WHEN figures.outstanding > 0 OR figures.status IN ('draft', 'voided') THEN figures.status
    WHEN ${whollyCredited('figures')} THEN 'voided' ELSE 'paid' END`,
  issueDate: monthOf('figures.day'),
  dueDate: `iif(figures.outstanding > 0 AND figures.due_day > '' AND figures.due_day < ?, ${monthOf('figures.due_day')}, '')`,
};

type Common = Pick<AccountingDocument, 'documentType' | 'status' | 'currencyCode' | 'exchangeRate'>;
type Sums = Common & Record<'count' | 'total' | 'tax' | 'paid' | 'outstanding', number>;

/** Sums that look like documents. */
function sumsOf({ db }: MemberContext, summed: DocumentSums, conditions: Condition[]): AccountingDocument[] {
  const fields = [...ALWAYS, ...FURTHER[summed]];
  const isByMonth = summed === 'fiscal';
  const columns = { ...COLUMNS, ...(isByMonth && BY_MONTH) };
  const found = db.all<Sums>(
    `SELECT ${fields.map((field) => `${columns[field]} AS ${field}`).join(', ')}, count(*) AS count, total(total) AS total,
       total(tax) AS tax, total(paid) AS paid, total(outstanding) AS outstanding
     FROM document_figures AS figures ${summed === 'salesperson' ? 'JOIN records ON position = document' : ''}
     WHERE ${conditions.map(([sql]) => sql).join(' AND ')} GROUP BY ${fields.map((_field, place) => place + 1).join(', ')}`,
    ...(isByMonth ? [today()] : []),
    ...conditions.flatMap(([, ...values]) => values),
  );
  return found.map(({ count, total, tax, paid, outstanding, ...common }, place) => ({
    customerId: '',
    customerName: '',
    issueDate: '',
    createdAt: '',
    ...common,
    invoiceId: `sum-${place}`,
    referenceNumber: '',
    summedCount: count,
    subtotalAmount: roundMoney(total - tax),
    taxAmount: roundMoney(tax),
    totalAmount: roundMoney(total),
    paidAmount: roundMoney(paid),
    creditedAmount: 0,
    outstandingAmount: roundMoney(outstanding),
    lines: [],
    payments: [],
  }));
}

const isSums = (text = ''): text is DocumentSums => Object.hasOwn(FURTHER, text);

type Query = RequestParts<string>['query'] & Partial<Record<keyof DocumentQuery, string>>;

/**
 * Documents as sums, when the request asks for these. Those that the member may not know by name come as they are, and
 * so do the open ones among `settled`.
 */
export function findSums(context: MemberContext, query: Query): Page<AccountingDocument> | undefined {
  const { summed, documentType, branchId } = query;
  if (!isSums(summed)) return undefined;
  const { from = '', to = ALL_TIME.end } = reportScope(context, query);
  const types = documentType ? [documentType as DocumentType] : DOCUMENT_TYPES;
  const closed = [...closedRecords(context)];
  const apart = JSON.stringify(closed);
  const { tenantId } = context;
  const isApart = 'id IN (SELECT value FROM json_each(?))';
  const isSettled = summed === 'settled';
  // A refund is among the open documents too.
  const left: Condition = isSettled
    ? ['document NOT IN (SELECT document FROM open_documents WHERE tenant_id = ?)', tenantId]
    : [
        `document NOT IN (SELECT document FROM open_documents AS open JOIN records ON position = document
          WHERE open.tenant_id = ? AND json_extract(data, '$.documentType') = 'expense' AND ${REFUND})`,
        tenantId,
      ];
  const sums = sumsOf(context, summed, [
    ['figures.tenant_id = ?', tenantId],
    ['figures.type IN (SELECT value FROM json_each(?))', JSON.stringify(types)],
    ['figures.day BETWEEN ? AND ?', from, to],
    [`NOT figures.${isApart}`, apart],
    left,
  ]);
  const listed: Condition = isSettled ? [`(${IS_OPEN} OR ${isApart})`, tenantId, apart] : [isApart, apart];
  const where = { documentType: { in: types }, issueDate: { from, to } };
  const isListed = isSettled || closed.length > 0;
  const rows = [
    ...(isListed ? listInView(context, documents, where, { branchId, conditions: [listed] }) : []),
    ...inView(context, sums, branchId),
  ];
  return { rows, total: rows.length };
}
