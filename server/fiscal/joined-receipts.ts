/*
 * Builds one page of receipts, each with its invoice and its task. `pageOfReceipts` pages the
 * receipts in the database, then carries the same numbering on into the tasks that no receipt has
 * taken, so that the two read as one list. For those tasks only positions are fetched at first,
 * and `tasksAt` reads the ones on the page. Receipts get their tasks in `joinReceipts`, and both
 * kinds get their invoices in `withInvoices`.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { JoinedReceipt, ReceiptInvoice } from '#contract/fiscal/receipt.ts';
import type { PageFacts } from '#contract/requests.ts';
import type { TeamworkTask } from '#contract/teamwork/task.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { asShown } from '#server/accounting/documents/find-documents.ts';
import { closedRecords } from '#server/ledger/walls.ts';
import { pageInView, veiled } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import type { RequestParts } from '#server/platform/route.ts';
import { type Condition, pagingOf, wordsIn } from '#server/platform/store/query.ts';
import { taskAccess } from '#server/teamwork/task-access.ts';
import { IS_ALONE, ofBranches, placesOfTasks, taskFields } from './receipt-index.ts';
import { receipts, type StoredReceipt } from './receipts.ts';

const TOTAL = `data ->> '$.requestPayload.totals.totalTaxInclusive'`;
/**
 * `concat_ws` skips what is null, so a receipt lacking a number is still found by its other
 * fields. The total is in twice, raw and as shown, so both 1100 and 1,100 find it.
 */
const RECEIPT_TEXT = `lower(concat_ws(' ', data ->> '$.receiptNumber', data ->> '$.verificationCode',
  data ->> '$.requestPayload.customerName', ${TOTAL}, ${asShown(TOTAL)}))`;
const TASK_TEXT = `lower(concat_ws(' ', task.data ->> '$.title', task.data ->> '$.description'))`;

const TASK = taskFields('task.');

/** What the page calls a status. */
const STATUSES: Record<string, StoredReceipt['submissionStatus']> = {
  completed: 'submitted',
  failed: 'failed',
  pending: 'pending',
};

/** Nothing is found by what a wall hides. */
function outsideWalls(context: MemberContext, invoiceId: string): Condition[] {
  const closed = [...closedRecords(context)];
  // Without `ifnull`, a row with no invoice would compare as null and drop out of the search.
  const test = `ifnull(${invoiceId}, '') NOT IN (SELECT value FROM json_each(?))`;
  return closed.length === 0 ? [] : [[test, JSON.stringify(closed)]];
}

/** With the names of their files alone, which may be of many megabytes. */
function tasksAt(context: MemberContext, places: readonly number[]): TeamworkTask[] {
  const file = `json_object('filename', value ->> 'filename', 'contentType', value ->> 'contentType', 'fileData', '')`;
  // `place.key` is the index in the array of places, so tasks come back in the order asked for.
  const found = context.db.all<{ data: string }>(
    `SELECT json_set(data, '$.attachments',
       json((SELECT json_group_array(${file}) FROM json_each(data, '$.attachments')))) AS data
     FROM json_each(?) AS place JOIN records ON position = place.value ORDER BY place.key`,
    JSON.stringify(places),
  );
  return found.map(({ data }): TeamworkTask => JSON.parse(data)).filter(taskAccess(context).reaches);
}

function partOf(invoice: AccountingDocument): ReceiptInvoice {
  const { invoiceId, referenceNumber, customerName, currencyCode, exchangeRate, totalAmount, taxAmount } = invoice;
  const { otherTaxRates, otherTaxAmount, creditedAmount, fiscalReceiptNumber } = invoice;
  const amounts = { currencyCode, exchangeRate, totalAmount, taxAmount, creditedAmount, otherTaxRates, otherTaxAmount };
  return { invoiceId, referenceNumber, customerName, ...amounts, fiscalReceiptNumber };
}

function withInvoices<Row extends JoinedReceipt>(
  context: MemberContext,
  rows: readonly Row[],
  idOf: (row: Row) => string | undefined,
): JoinedReceipt[] {
  // A row whose invoice isn't found stays, with `invoice` undefined, so the rows keep their number
  // and order.
  const found = rows.flatMap((row) => documents.find(context, idOf(row)) ?? []);
  const invoices = new Map(veiled(context, documents, found).map((invoice) => [invoice.invoiceId, partOf(invoice)]));
  return rows.map((row) => ({ ...row, invoice: invoices.get(idOf(row) ?? '') }));
}

function joinReceipts(context: MemberContext, records: StoredReceipt[]): JoinedReceipt[] {
  const ids = records.flatMap(({ invoiceId }) => invoiceId ?? []);
  // Positions come highest first and a Map keeps the last value for a key, so the task with the
  // lowest position wins.
  const places = placesOfTasks(context, [[`${TASK.invoice} IN (SELECT value FROM json_each(?))`, JSON.stringify(ids)]]);
  // Of several tasks the first stays.
  const taskOf = new Map(tasksAt(context, places).map((task) => [task.sourceEntityId, task]));
  const joined = records.map((record) => ({
    record: { ...record, status: record.submissionStatus },
    task: record.invoiceId ? taskOf.get(record.invoiceId) : undefined,
  }));
  return withInvoices(context, joined, ({ record }) => record.invoiceId);
}

/** Receipts with their invoices and tasks, newest first, and after them the tasks that have no receipt. */
export function pageOfReceipts(
  context: MemberContext,
  query: RequestParts<string>['query'],
): PageFacts & { rows: JoinedReceipt[] } {
  const { limit, offset } = pagingOf(query);
  const { status = '', search } = query;
  const ofReceipts = search ? outsideWalls(context, `data ->> '$.invoiceId'`) : [];
  const records = pageInView(
    context,
    receipts,
    { submissionStatus: STATUSES[status] },
    { limit, offset, descending: true, conditions: [...wordsIn(RECEIPT_TEXT, search), ...ofReceipts] },
  );
  // Tasks keep their own words for a status, so the one from the query is compared as it stands,
  // not through `STATUSES`.
  const lone = placesOfTasks(context, [
    [IS_ALONE],
    ofBranches(context, TASK.branch),
    ...outsideWalls(context, TASK.invoice),
    ...(status ? [[`${TASK.status} = ?`, status] satisfies Condition] : []),
    ...wordsIn(TASK_TEXT, search),
  ]);
  // With 2 receipts, 1 lone task, limit 2 and offset 1, the receipts fill one row; start is max(0,
  // 1 - 2) = 0 and one task is taken. With offset 3, start is 1, past the task already shown.
  const start = Math.max(0, offset - records.total);
  const shown = lone.slice(start, start + limit - records.rows.length);
  const alone = tasksAt(context, shown).map((task) => ({ task }));
  return {
    rows: [...joinReceipts(context, records.rows), ...withInvoices(context, alone, ({ task }) => task.sourceEntityId)],
    total: records.total + lone.length,
    offset,
  };
}
