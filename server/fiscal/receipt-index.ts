import { CAPTURE_MODULE } from '#contract/fiscal/capture.ts';
import type { TeamworkTask } from '#contract/teamwork/task.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { branchesInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { defineTables } from '#server/platform/store/database.ts';
import type { Condition } from '#server/platform/store/query.ts';
import { tasks } from '#server/teamwork/tasks.ts';
import { receipts } from './receipts.ts';

/** In East Africa. */
const monthOf = (moment: string) => `strftime('%Y-%m', ${moment}, '+3 hours')`;

// Each takes the name of its record with a dot: `receipt.`.

export const receiptFields = (of: string) => ({
  status: `${of}data ->> '$.submissionStatus'`,
  month: monthOf(`${of}data ->> '$.submittedAt'`),
  total: `${of}data ->> '$.requestPayload.totals.totalTaxInclusive'`,
  net: `${of}data ->> '$.requestPayload.totals.totalTaxExclusive'`,
  branch: `${of}data ->> '$.branchId'`,
});

export const taskFields = (of: string) => ({
  invoice: `${of}data ->> '$.sourceEntityId'`,
  status: `${of}data ->> '$.status'`,
  month: monthOf(`coalesce(${of}data ->> '$.completedAt', ${of}data ->> '$.updatedAt')`),
  raised: `date(${of}data ->> '$.createdAt', '+3 hours')`,
  branch: `${of}data ->> '$.branchId'`,
});

export const isReceipt = (of: string) => `${of}collection = '${receipts.name}'`;
const isCapture = (of: string) =>
  `${of}collection = '${tasks.name}' AND ${of}data ->> '$.sourceModule' = '${CAPTURE_MODULE}'`;
export const hasOtherTax = (of: string) =>
  `${of}collection = '${documents.name}' AND ${of}data ->> '$.otherTaxAmount' <> 0`;

// Receipts are counted and tasks are found without a look at the records: a task holds whole files.
const indexes = [
  ['fiscal_receipts_by_month', Object.values(receiptFields('')), isReceipt('')],
  ['capture_tasks_by_invoice', Object.values(taskFields('')), isCapture('')],
  ['documents_with_other_tax', ['id'], hasOtherTax('')],
] as const;
for (const [name, columns, test] of indexes)
  defineTables(`CREATE INDEX IF NOT EXISTS ${name}
    ON records (tenant_id, trashed, ${columns.join(', ')}) WHERE ${test}`);

/** The receipt of an invoice. */
export const ofInvoice = (of: string, invoiceId: string) =>
  `${isReceipt(of)} AND json_extract(${of}data, '$.invoiceId') = ${invoiceId} AND ${of}trashed = 0`;

/** Of the branches in view, or of none. */
export function ofBranches(context: MemberContext, branch: string): Condition {
  const branchIds = branchesInView(context);
  if (!branchIds) return ['true'];
  return [`ifnull(${branch}, '') IN (SELECT value FROM json_each(?))`, JSON.stringify([...branchIds, ''])];
}

/** Without this hint, all tasks would be read whole. */
export const CAPTURE_TASKS = 'records AS task INDEXED BY capture_tasks_by_invoice';
/** Takes the company. */
export const IS_TASK = `${isCapture('task.')} AND task.tenant_id = ? AND task.trashed = 0`;
/** Of a task that no receipt has taken. */
export const IS_ALONE = `NOT EXISTS (SELECT 1 FROM records AS receipt
  WHERE ${ofInvoice('receipt.', taskFields('task.').invoice)} AND receipt.tenant_id = task.tenant_id)`;

/** Where the tasks lie that pass the tests, newest first. */
export function placesOfTasks({ db, tenantId }: MemberContext, tests: readonly Condition[]): number[] {
  const found = db.all<{ position: number }>(
    `SELECT task.position FROM ${CAPTURE_TASKS}
     WHERE ${[IS_TASK, ...tests.map(([sql]) => sql)].join(' AND ')} ORDER BY task.position DESC`,
    tenantId,
    ...tests.flatMap(([, ...values]) => values),
  );
  return found.map(({ position }) => position);
}

/** Oldest first. Those that are done hold files, and stay unread. */
export function openCaptureTasks(context: MemberContext): TeamworkTask[] {
  const places = placesOfTasks(context, [[`${taskFields('task.').status} NOT IN ('completed', 'cancelled')`]]);
  return tasks.at(context, places.toReversed());
}
