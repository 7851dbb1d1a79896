import { LISTED_BUT_VOIDED, type DocumentQuery } from '#contract/accounting/document-requests.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { today } from '#contract/calendar-day.ts';
import { closedRecords } from '#server/attorneys/money/books-behind-walls.ts';
import { reportScope } from '#server/ledger/report-scope.ts';
import { pageInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import type { RequestParts } from '#server/platform/route.ts';
import type { Stored } from '#server/platform/store/collection.ts';
import { type Condition, type Page, pagingOf } from '#server/platform/store/query.ts';
import { customers } from '../parties/party-books.ts';
import { documents } from './document-store.ts';

const field = (name: keyof AccountingDocument) => `json_extract(data, '$.${name}')`;

/** What `currentStatus` answers, as the database can work it out. It takes the day once. */
const CURRENT_STATUS = `CASE
  WHEN ${field('documentType')} NOT IN ('invoice', 'bill', 'expense') OR ${field('status')} IN ('draft', 'voided')
    THEN ${field('status')}
  WHEN ${field('outstandingAmount')} <= 0 THEN 'paid'
  WHEN ${field('paidAmount')} > 0
    AND EXISTS (SELECT 1 FROM json_each(data, '$.payments') AS payment WHERE payment.value ->> 'amount' > 0)
    THEN 'partially_paid'
  WHEN ${field('documentType')} <> 'expense' AND ${field('dueDate')} > '' AND ${field('dueDate')} < ? THEN 'overdue'
  ELSE CASE ${field('documentType')} WHEN 'invoice' THEN 'sent' WHEN 'bill' THEN 'received' ELSE 'approved' END
END`;

function withStatus(status: string | undefined): Condition[] {
  if (!status) return [];
  if (status === LISTED_BUT_VOIDED) return [[`${field('status')} <> 'voided'`]];
  return [[`${CURRENT_STATUS} = ?`, today(), status]];
}

const HOLDERS = `('customer_advance', 'credit_note', 'vendor_credit')`;
export const HELD_ACCOUNTS = `('2300', '1200', '2000', 'account:2300', 'account:1200', 'account:2000')`;

/**
 * All that `openItems` needs for what is owed: open documents, advances and credits with the documents that they credit,
 * and whatever drew on them.
 */
const OPEN = `(${field('outstandingAmount')} <> 0 OR ${field('documentType')} IN ${HOLDERS}
  OR ${field('paidAmount')} + ${field('creditedAmount')} > ${field('totalAmount')}
  OR ${field('creditedAmount')} <> 0
  OR (${field('documentType')} = 'expense' AND ${field('linkedDocumentId')} > '')
  OR EXISTS (SELECT 1 FROM json_each(data, '$.payments') AS payment
    WHERE payment.value ->> 'accountCode' IN ${HELD_ACCOUNTS} OR payment.value ->> 'paymentMethod' IN ${HELD_ACCOUNTS}))`;

const SEARCHED: (keyof AccountingDocument)[] = [
  'referenceNumber',
  'customerName',
  'subject',
  'notes',
  'orderNumber',
  'issueDate',
  'customerPhone',
  'customerEmail',
  'salesPersonName',
  'fiscalReceiptNumber',
];

const digitsOf = (text = '') => text.replaceAll(/\D/g, '').replace(/^(255|0)/, '');

/** Finds a sum or a phone number however it is written: "1,180" as 1180, and +255 712 as 0712. */
function withText(context: MemberContext, search: string | undefined): Condition[] {
  const text = search?.trim().toLowerCase();
  if (!text) return [];
  const texts = SEARCHED.map((name) => `ifnull(${field(name)}, '')`).join(` || ' ' || `);
  // Most records are passed over without a look at their fields.
  const inRecord = /["\\]/.test(text) ? '%' : `%${text.replaceAll(/[%_]/g, '_')}%`;
  const conditions: Condition[] = [
    [
      `data LIKE ? AND EXISTS (SELECT 1 FROM (SELECT ? AS text) WHERE (instr(lower(${texts}), text)
        OR EXISTS (SELECT 1 FROM json_each(data, '$.lines') AS line WHERE instr(lower(line.value ->> 'description'), text))))`,
      inRecord,
      text,
    ],
  ];
  const sum = text.replaceAll(/[,\s]|tsh|tzs/g, '');
  if (/^\d+(\.\d+)?$/.test(sum)) conditions.push([`instr(data, ?) AND instr(${field('totalAmount')}, ?)`, sum, sum]);
  const phone = /^[+\d\s-]{5,}$/.test(text) ? digitsOf(text) : '';
  if (phone) {
    const found = customers.list(context).filter((customer) => digitsOf(customer.phone).includes(phone));
    const ids = JSON.stringify(found.map(({ customerId }) => customerId));
    conditions.push([`${field('customerId')} IN (SELECT value FROM json_each(?))`, ids]);
  }
  return [[`(${conditions.map(([sql]) => sql).join(' OR ')})`, ...conditions.flatMap(([, ...values]) => values)]];
}

/** Nothing may be found by what a wall hides: whose a document is, or what it was for. */
export function outsideWalls(context: MemberContext): Condition[] {
  const closed = [...closedRecords(context)];
  return closed.length === 0 ? [] : [['id NOT IN (SELECT value FROM json_each(?))', JSON.stringify(closed)]];
}

type Query = RequestParts<string>['query'] & Partial<Record<keyof DocumentQuery, string>>;

/** Latest first. `onlyIds` are those that the member may read at all. */
export function findDocuments(
  context: MemberContext,
  query: Query,
  onlyIds: string[] | undefined,
): Page<Stored<AccountingDocument>> {
  const { documentType, customerId, linkedDocumentId, convertedFromQuoteId, search, branchId } = query;
  const { from, to } = reportScope(context, query);
  const isQuotation = documentType === 'estimate' || documentType === 'quotation';
  const where = {
    documentType: isQuotation ? { in: ['estimate' as const, 'quotation' as const] } : documentType || undefined,
    customerId: customerId || undefined,
    linkedDocumentId: linkedDocumentId || undefined,
    convertedFromQuoteId: convertedFromQuoteId || undefined,
    issueDate: { from, to },
  };
  const conditions = [
    ...withStatus(query.status),
    ...(query.open ? [[OPEN] satisfies Condition] : []),
    ...withText(context, search),
    ...(search || customerId ? outsideWalls(context) : []),
    ...(onlyIds ? [['id IN (SELECT value FROM json_each(?))', JSON.stringify(onlyIds)] satisfies Condition] : []),
  ];
  const paging = Number(query.limit) > 0 ? pagingOf(query, { most: Infinity }) : {};
  return pageInView(context, documents, where as Parameters<typeof documents.page>[1], {
    branchId,
    conditions,
    orderBy: 'issueDate',
    descending: true,
    ...paging,
  });
}
