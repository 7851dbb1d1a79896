import type { DocumentQuery, DocumentSums } from '#contract/accounting/document-requests.ts';
import { type AccountingDocument, DOCUMENT_TYPES, type DocumentType } from '#contract/accounting/document.ts';
import { ALL_TIME } from '#contract/ledger/report-period.ts';
import { roundMoney } from '#contract/money.ts';
import { reportScope } from '#server/ledger/report-scope.ts';
import { closedRecords } from '#server/ledger/walls.ts';
import { inView, listInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import type { RequestParts } from '#server/platform/route.ts';
import type { Condition, Page } from '#server/platform/store/query.ts';
import { documents } from './document-store.ts';
import { REFUND } from './find-documents.ts';
import { IS_OPEN } from './open-documents.ts';

type Field = keyof AccountingDocument;

/** Documents that agree in these are one sum. */
const ALWAYS: Field[] = ['branchId', 'documentType', 'status', 'currencyCode', 'exchangeRate'];
const FURTHER: Record<DocumentSums, Field[]> = {
  settled: ['customerId', 'customerName'],
  customer: ['customerId', 'customerName'],
  salesperson: ['salesPersonName'],
  day: ['issueDate'],
};

const AMOUNTS = [
  'subtotalAmount',
  'taxAmount',
  'totalAmount',
  'paidAmount',
  'creditedAmount',
  'outstandingAmount',
] as const;

type Sums = Record<(typeof AMOUNTS)[number] | 'count', number> & { shared: string };

/** Sums that look like documents. */
function sumsOf({ db, tenantId }: MemberContext, fields: Field[], conditions: Condition[]): AccountingDocument[] {
  const found = db.all<Sums>(
    `SELECT json_object(${fields.map((field) => `'${field}', data ->> '$.${field}'`).join(', ')}) AS shared,
       count(*) AS count, ${AMOUNTS.map((field) => `total(data ->> '$.${field}') AS ${field}`).join(', ')}
     FROM records WHERE collection = '${documents.name}' AND tenant_id = ? AND trashed = 0
       AND ${conditions.map(([sql]) => sql).join(' AND ')} GROUP BY shared`,
    tenantId,
    ...conditions.flatMap(([, ...values]) => values),
  );
  return found.map(({ shared, count, ...amounts }, place) => {
    const common: Pick<AccountingDocument, 'documentType' | 'status' | 'currencyCode' | 'exchangeRate'> =
      JSON.parse(shared);
    const sums = Object.fromEntries(AMOUNTS.map((field) => [field, roundMoney(amounts[field])])) as typeof amounts;
    return {
      customerId: '',
      customerName: '',
      issueDate: '',
      createdAt: '',
      ...common,
      ...sums,
      invoiceId: `sum-${place}`,
      referenceNumber: '',
      summedCount: count,
      lines: [],
      payments: [],
    };
  });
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
  const apart = JSON.stringify([...closedRecords(context)]);
  const isApart = 'id IN (SELECT value FROM json_each(?))';
  const rest: Condition =
    summed === 'settled'
      ? [`NOT ${IS_OPEN} AND NOT ${isApart}`, context.tenantId, apart]
      : [`NOT (${REFUND}) AND NOT ${isApart}`, apart];
  const listed: Condition =
    summed === 'settled' ? [`(${IS_OPEN} OR ${isApart})`, context.tenantId, apart] : [isApart, apart];

  const sums = sumsOf(
    context,
    [...ALWAYS, ...FURTHER[summed]],
    [
      [`json_extract(data, '$.documentType') IN (SELECT value FROM json_each(?))`, JSON.stringify(types)],
      [`json_extract(data, '$.issueDate') BETWEEN ? AND ?`, from, to],
      rest,
    ],
  );
  const where = { documentType: { in: types }, issueDate: { from, to } };
  const rows = [
    ...listInView(context, documents, where, { branchId, conditions: [listed] }),
    ...inView(context, sums, branchId),
  ];
  return { rows, total: rows.length };
}
