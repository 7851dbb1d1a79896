/*
 * Adds up fiscal filing in SQL, so that records need not be loaded one by one. Receipts, and the
 * capture tasks that no receipt has taken, are summed apart into the same `Sum` shape, and
 * `receiptSums` turns both into rounded rows with VAT. Two smaller counts stand beside it,
 * receipts by status and tasks by day. Every query holds to the member's company and the branches
 * in view, and its values must be bound in the order of the placeholders.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lastSixMonths, today } from '#contract/calendar-day.ts';
import { CAPTURE_MODULE } from '#contract/fiscal/capture.ts';
import type { FiscalReceipt, ReceiptSum } from '#contract/fiscal/receipt.ts';
import { roundMoney } from '#contract/money.ts';
import type { ListedTask } from '#contract/teamwork/task.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import type { MemberContext } from '#server/platform/context.ts';
import {
  CAPTURE_TASKS,
  hasOtherTax,
  IS_ALONE,
  IS_TASK,
  isReceipt,
  ofBranches,
  ofInvoice,
  receiptFields,
  taskFields,
} from './receipt-index.ts';

type Sum = Pick<ReceiptSum, 'status' | 'count' | 'total' | 'net'> & { month: string | null; otherTax: number };

export function countsByStatus(context: MemberContext): Pick<FiscalReceipt, 'submissionStatus' | 'count'>[] {
  const { status, branch } = receiptFields('receipt.');
  // The first element is the test and the rest are its values, of which there may be none, so they
  // are spread last, where the test stands in the query.
  const [inBranch, ...branches] = ofBranches(context, branch);
  return context.db.all(
    `SELECT ${status} AS submissionStatus, count(*) AS count FROM records AS receipt
     WHERE ${isReceipt('receipt.')} AND receipt.tenant_id = ? AND receipt.trashed = 0 AND ${inBranch} GROUP BY 1`,
    context.tenantId,
    ...branches,
  );
}

/** Taxes of the company's own, by the months that are shown. */
function otherTaxes(context: MemberContext): Map<string | null, number> {
  const { month, branch } = receiptFields('receipt.');
  const [inBranch, ...branches] = ofBranches(context, branch);
  // In SQLite, `CROSS JOIN` fixes the order of the loops: the indexed documents with other tax
  // come first, and a receipt is looked up for each. A null `submittedAt` fails the comparison and
  // adds nothing.
  const found = context.db.all<{ month: string | null; tax: number }>(
    `SELECT ${month} AS month, total(invoice.data ->> '$.otherTaxAmount' * invoice.data ->> '$.exchangeRate') AS tax
     FROM records AS invoice INDEXED BY documents_with_other_tax CROSS JOIN records AS receipt
       ON ${ofInvoice('receipt.', 'invoice.id')} AND receipt.tenant_id = invoice.tenant_id
     WHERE ${hasOtherTax('invoice.')} AND invoice.tenant_id = ? AND invoice.trashed = 0
       AND receipt.data ->> '$.submittedAt' >= ? AND ${inBranch} GROUP BY 1`,
    context.tenantId,
    lastSixMonths(today())[0] ?? '',
    ...branches,
  );
  return new Map(found.map(({ month: when, tax }) => [when, tax]));
}

function sumsOfReceipts(context: MemberContext): Sum[] {
  const { status, month, total, net, branch } = receiptFields('receipt.');
  const [inBranch, ...branches] = ofBranches(context, branch);
  const sums = context.db.all<Omit<Sum, 'otherTax'>>(
    `SELECT ${status} AS status, ${month} AS month, count(*) AS count, total(${total}) AS total, total(${net}) AS net
     FROM records AS receipt
     WHERE ${isReceipt('receipt.')} AND receipt.tenant_id = ? AND receipt.trashed = 0 AND ${inBranch} GROUP BY 1, 2`,
    context.tenantId,
    ...branches,
  );
  const taxes = sums.length > 0 ? otherTaxes(context) : undefined;
  // A submitted receipt is called completed, the word that tasks use, so that both kinds fall
  // under one status.
  return sums.map((sum) => ({
    ...sum,
    status: sum.status === 'submitted' ? 'completed' : sum.status,
    otherTax: taxes?.get(sum.month) ?? 0,
  }));
}

/** What a person filed with a photo comes to what its invoice says. */
function sumsOfTasks(context: MemberContext): Sum[] {
  const { status, month, invoice, branch } = taskFields('task.');
  const [inBranch, ...branches] = ofBranches(context, branch);
  // `total` gives 0 where `sum` would give null, so a group without invoices still has numbers;
  // the rate turns each amount into shillings.
  const amount = (name: keyof AccountingDocument) =>
    `total(invoice.data ->> '$.${name}' * invoice.data ->> '$.exchangeRate')`;
  // Only completed tasks are joined to an invoice; an open one is counted with amounts of 0. The
  // company is bound twice, for `IS_TASK` and for the join.
  return context.db.all<Sum>(
    // Apart from the invoices, the index alone is read.
    `WITH alone AS MATERIALIZED (SELECT ${status} AS status, ${month} AS month, ${invoice} AS invoice_id
       FROM ${CAPTURE_TASKS} WHERE ${IS_TASK} AND ${IS_ALONE} AND ${inBranch})
     SELECT alone.status, month, count(*) AS count, ${amount('totalAmount')} AS total,
       ${amount('totalAmount')} - ${amount('taxAmount')} AS net, ${amount('otherTaxAmount')} AS otherTax
     FROM alone LEFT JOIN records AS invoice
       ON alone.status = 'completed' AND invoice.collection = '${documents.name}' AND invoice.tenant_id = ?
         AND invoice.id = invoice_id
     GROUP BY 1, 2`,
    context.tenantId,
    ...branches,
    context.tenantId,
  );
}

/** Sums that look like tasks, by the day on which these asked a person for a receipt. */
export function tasksByDay(context: MemberContext): ListedTask[] {
  const { status, raised, branch } = taskFields('task.');
  const [inBranch, ...branches] = ofBranches(context, branch);
  const sums = context.db.all<Pick<ListedTask, 'status' | 'createdAt' | 'count'>>(
    `WITH raised AS MATERIALIZED (
       SELECT ${raised} AS createdAt, ${status} AS status FROM ${CAPTURE_TASKS} WHERE ${IS_TASK} AND ${inBranch})
     SELECT createdAt, status, count(*) AS count FROM raised GROUP BY 1, 2`,
    context.tenantId,
    ...branches,
  );
  // The ids are made from the place in this result and belong to no stored task.
  return sums.map((sum, place) => ({
    taskId: `sum-${place}`,
    title: '',
    sourceModule: CAPTURE_MODULE,
    assignedToUserId: '',
    priority: 'high',
    ...sum,
  }));
}

/** Receipts, and tasks that have none, by status and month. */
export function receiptSums(context: MemberContext): ReceiptSum[] {
  // VAT is what is left: 1100 less 1000 net less 100 of other tax is 0, while 1180 less 1000 is
  // 180. The lists are joined, not merged, so a status and month may come twice, once from
  // receipts and once from tasks.
  return [...sumsOfReceipts(context), ...sumsOfTasks(context)].map(
    ({ status, month, count, total, net, otherTax }) => ({
      status,
      day: month ? `${month}-01` : '',
      count,
      total: roundMoney(total),
      vat: roundMoney(total - net - otherTax),
      net: roundMoney(net),
    }),
  );
}
