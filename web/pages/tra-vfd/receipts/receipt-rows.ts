import { otherTaxOf } from '#contract/accounting/other-tax.ts';
import type { FiscalReceipt, JoinedReceipt, ReceiptInvoice, ReceiptSum } from '#contract/fiscal/receipt.ts';
import { BASE_CURRENCY, inShillings, roundMoney, toAmount } from '#contract/money.ts';
import type { ListedTask, TeamworkTask } from '#contract/teamwork/task.ts';

export type RowInvoice = ReceiptInvoice;

export type CaptureTask = Omit<TeamworkTask, 'assignedToUserId' | 'priority'> & Pick<ListedTask, 'count'>;

interface Amounts {
  currencyCode: string;
  exchangeRate?: number | undefined;
  total: number;
  vat: number;
  /** Taxes of the company's own, which are no VAT. */
  otherTax?: number | undefined;
  net: number;
}

/** The VAT on an invoice. One that says nothing of other taxes has none. */
export const vatOf = ({ taxAmount, otherTaxAmount }: Partial<RowInvoice>) =>
  roundMoney(toAmount(taxAmount) - toAmount(otherTaxAmount));

/** A fiscal receipt record, or a capture task that has none. */
export interface ReceiptRow {
  key: string;
  record?: FiscalReceipt;
  task: CaptureTask | undefined;
  number: string | undefined;
  when: string | undefined;
  reference: string | undefined;
  customer: string | undefined;
  /** `completed`, `failed` or `pending`; a task row has the task's own status. */
  status: string;
  amounts: Amounts | undefined;
  /** Of a sum: for how many it stands. */
  count?: number;
  /** What its invoice comes to by now, in shillings, where that is no longer what was filed. */
  changedTo?: number | undefined;
}

export const recordId = (record: FiscalReceipt) => record.receiptRecordId ?? record.id ?? '';

/** For the paths of one record. */
export const receiptParams = (record: FiscalReceipt) => ({ receiptRecordId: recordId(record) });

export function recordStatus({ submissionStatus, status }: FiscalReceipt): string {
  const stated = (submissionStatus ?? status ?? '').toLowerCase();
  if (stated === 'submitted' || stated === 'success') return 'completed';
  return stated === 'failed' ? 'failed' : 'pending';
}

/** The whole reference, so that INV-1 is not found in a title that names INV-10 or INV-1/B. */
function namesReference(title: string, reference: string): boolean {
  const words = (text: string) =>
    ` ${text
      .replaceAll(/[()[\],;:#"]|\.(?=\s|$)/g, ' ')
      .replaceAll(/\s+/g, ' ')
      .trim()} `;
  return words(title).includes(words(reference));
}

/** By the invoice's id, or else by the title of a task that names no invoice of its own. */
export function taskOfInvoice(
  tasks: readonly CaptureTask[],
  invoiceId: string | undefined,
  reference: string | undefined,
) {
  return (
    tasks.find(({ sourceEntityId }) => sourceEntityId && sourceEntityId === invoiceId) ??
    tasks.find(
      ({ sourceEntityId, title }) => reference && !(sourceEntityId && invoiceId) && namesReference(title, reference),
    )
  );
}

/** As filed. Until then from the invoice, else as it is to be filed, else as the task tells it: "(USD 250.00)". */
function receiptAmounts(record?: FiscalReceipt, invoice?: RowInvoice, task?: CaptureTask): Amounts | undefined {
  const isFiled = record && recordStatus(record) === 'completed' && record.requestPayload?.totals?.totalTaxInclusive;
  // What is to be filed of an invoice that was credited in part, only its record tells.
  const isCut = record?.requestPayload?.totals && toAmount(invoice?.creditedAmount) > 0;
  if (invoice && !isFiled && !isCut) {
    const { currencyCode = BASE_CURRENCY, exchangeRate, otherTaxAmount: otherTax } = invoice;
    const total = toAmount(invoice.totalAmount);
    return {
      currencyCode,
      exchangeRate,
      total,
      vat: vatOf(invoice),
      otherTax,
      net: total - toAmount(invoice.taxAmount),
    };
  }
  const totals = record?.requestPayload?.totals;
  if (totals) {
    const total = toAmount(totals.totalTaxInclusive);
    const net = totals.totalTaxExclusive || total;
    const lines = (record.requestPayload?.lines ?? []).map((line) => ({
      ...line,
      lineSubtotal: line.quantity * line.unitPrice,
    }));
    const otherTax = otherTaxOf({ lines }, invoice?.otherTaxRates);
    return { currencyCode: BASE_CURRENCY, total, vat: total - net - otherTax, otherTax, net };
  }
  const [, currencyCode = '', figure = ''] = /\((\w+)\s+([\d,.]+)\)/.exec(task?.description ?? '') ?? [];
  const total = Number(figure.replaceAll(',', ''));
  return total > 0 ? { currencyCode, total, vat: 0, net: total } : undefined;
}

function changedSince(record: FiscalReceipt, invoice?: RowInvoice): number | undefined {
  const filed = toAmount(record.requestPayload?.totals?.totalTaxInclusive);
  if (!invoice || !filed || recordStatus(record) !== 'completed') return undefined;
  const left = toAmount(invoice.totalAmount) - toAmount(invoice.creditedAmount);
  const now = inShillings(left, { currencyCode: undefined, ...invoice });
  return Math.abs(now - filed) >= 1 ? now : undefined;
}

function recordRow(record: FiscalReceipt, invoice: RowInvoice | undefined, task: CaptureTask | undefined): ReceiptRow {
  return {
    key: recordId(record),
    record,
    task,
    number: record.verificationCode || record.rctVnum,
    when: record.submittedAt || record.updatedAt || record.createdAt,
    reference: invoice?.referenceNumber || record.receiptNumber,
    customer: invoice?.customerName || record.requestPayload?.customerName,
    status: recordStatus(record),
    amounts: receiptAmounts(record, invoice, task),
    changedTo: changedSince(record, invoice),
  };
}

function taskRow(task: CaptureTask, invoice: RowInvoice | undefined): ReceiptRow {
  return {
    key: task.taskId,
    task,
    number: invoice?.fiscalReceiptNumber,
    when: task.completedAt || task.updatedAt || task.createdAt,
    reference: invoice?.referenceNumber || task.title.split(' ').findLast((word) => /\d/.test(word)),
    customer: invoice?.customerName,
    status: task.status || 'pending',
    amounts: receiptAmounts(undefined, invoice, task),
  };
}

/** As the server has joined it. */
export function joinedRow({ record, invoice, task }: JoinedReceipt): ReceiptRow[] {
  if (record) return [recordRow(record, invoice, task)];
  return task ? [taskRow(task, invoice)] : [];
}

export const sumRow = ({ status, day, count, ...sums }: ReceiptSum): ReceiptRow => ({
  key: `${status} ${day}`,
  task: undefined,
  number: undefined,
  reference: undefined,
  customer: undefined,
  when: day,
  status,
  count,
  amounts: { currencyCode: BASE_CURRENCY, ...sums },
});

/** The records in their order, each with its invoice and its task; then the tasks that no record took. */
export function collectReceiptRows(
  records: readonly FiscalReceipt[],
  tasks: readonly CaptureTask[],
  invoices: readonly RowInvoice[],
): ReceiptRow[] {
  const invoiceBy = new Map<string | undefined, RowInvoice>();
  for (const invoice of invoices) invoiceBy.set(invoice.invoiceId, invoice).set(invoice?.referenceNumber, invoice);
  invoiceBy.delete(undefined);

  const recordRows = records.map((record, index) => {
    const invoice = invoiceBy.get(record.receiptNumber);
    const row = recordRow(record, invoice, taskOfInvoice(tasks, invoice?.invoiceId, record.receiptNumber));
    return { ...row, key: row.key || String(index) };
  });
  const invoiceOf = (task: CaptureTask) =>
    invoiceBy.get(task.sourceEntityId) ??
    invoices.find((one) => taskOfInvoice([task], one.invoiceId, one.referenceNumber));

  const taken = new Set(recordRows.map((row) => row.task));
  return [...recordRows, ...tasks.filter((task) => !taken.has(task)).map((task) => taskRow(task, invoiceOf(task)))];
}
