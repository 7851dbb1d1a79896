import type { AccountingDocument, DocumentInput, DocumentLine, LineInput } from '#contract/accounting/document.ts';
import { normalisePaymentSource } from '#contract/accounting/payment-source.ts';
import { today } from '#contract/calendar-day.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { type CurrencyValues, currencyValues, savedCurrency } from '#features/currency/document-currency-fields.tsx';
import { expenseAccountCode } from '../purchases/posting-accounts.ts';

export interface ExpenseLine {
  description: string;
  /** What was spent, tax included. */
  amount: number | null;
  /** The line it was opened from, whose detail, quantity and tax the form does not show and must not lose. */
  stored?: DocumentLine | undefined;
}

export interface ExpenseValues extends CurrencyValues, ExpenseLine {
  issueDate: string;
  accountCode: string;
  customerId: string;
  customerName: string;
  referenceNumber: string;
  notes: string;
  projectId: string | undefined;
  crushingProcessId: string | undefined;
  status: 'paid' | 'approved' | 'draft';
  paymentMethod: string;
  isSplit: boolean;
  /** They outlast a switch back to a single amount. */
  lines: ExpenseLine[];
}

export const blankLine = (): ExpenseLine => ({ description: '', amount: null });

function shownLine(stored: DocumentLine): ExpenseLine {
  return { description: stored.description.split('\n')[0] ?? '', amount: stored.lineTotal, stored };
}

/** An expense entered as paid owns its payment, which follows its edits. Payments recorded later stand as they are. */
export function hasLaterPayments({ payments, issueDate, totalAmount, exchangeRate }: AccountingDocument): boolean {
  return payments.some(
    (payment) =>
      payment.paymentDate.slice(0, 10) !== issueDate.slice(0, 10) ||
      payment.amount !== totalAmount ||
      payment.exchangeRate !== exchangeRate ||
      payment.paymentReference !== '',
  );
}

export function expenseValues(expense: AccountingDocument | undefined): ExpenseValues {
  const lines = expense?.lines.map(shownLine) ?? [];
  const { status = 'paid', issueDate = today(), customerId = '', customerName = '', notes = '' } = expense ?? {};
  return {
    ...currencyValues(expense),
    ...(lines[0] ?? { description: expense?.subject ?? '', amount: expense?.totalAmount ?? null }),
    issueDate: issueDate.slice(0, 10),
    accountCode: expense ? expenseAccountCode(expense) : '',
    customerId,
    customerName,
    referenceNumber: expense?.referenceNumber ?? '',
    notes,
    projectId: expense?.projectId,
    crushingProcessId: expense?.crushingProcessId,
    status: status === 'paid' || status === 'draft' ? status : 'approved',
    paymentMethod: normalisePaymentSource(expense?.payments[0]?.paymentMethod || expense?.paymentMethod || 'cash'),
    isSplit: lines.length > 1,
    lines: lines.length > 1 ? lines : [],
  };
}

export function expenseTotal({ isSplit, lines, amount }: ExpenseValues): number | null {
  return isSplit ? roundMoney(sumBy(lines, (line) => line.amount)) || null : amount;
}

/** Nothing typed is lost: the single amount becomes the first line, and the sum stays as the single amount. */
export function toggleSplit(values: ExpenseValues): Partial<ExpenseValues> {
  const { isSplit, lines, description, amount, stored } = values;
  if (isSplit) return { isSplit: false, amount: expenseTotal(values) };
  return { isSplit: true, lines: lines.length > 0 ? lines : [{ description, amount, stored }] };
}

function pricedLine({ description: title, amount, stored }: ExpenseLine): LineInput {
  const description = [title.trim(), ...(stored?.description.split('\n').slice(1) ?? [])].join('\n');
  if (!stored) return { description, quantity: 1, taxRate: 0, unitPrice: amount ?? 0 };
  // What the server worked out, or looked up, may no longer be true of the line as it is sent.
  const served: DocumentLine & { accountName?: string } = stored;
  const { itemName: _itemName, lineSubtotal: _subtotal, lineTotal, accountName: _accountName, ...line } = served;
  if (lineTotal === amount) return { ...line, description };
  return { ...line, description, unitPrice: (amount ?? 0) / (1 + line.taxRate) / line.quantity };
}

/** Like every module that records a paid expense, it tells what was paid. */
type ExpenseInput = DocumentInput & { paidAmount?: number };

export function expenseInputOf(values: ExpenseValues, expense: AccountingDocument | undefined): ExpenseInput {
  const { issueDate, accountCode, customerId, status, paymentMethod } = values;
  const paidAmount = expenseTotal(values) ?? 0;
  const formerCode = expense && expenseAccountCode(expense);
  // A line that another module posted to an account of its own stays there.
  const posted = (line: LineInput): LineInput =>
    line.accountCode && (line.accountCode !== formerCode || formerCode === accountCode)
      ? line
      : { ...line, accountCode, category: undefined };
  const entered = values.isSplit ? values.lines.filter((line) => line.description.trim() || line.amount) : [values];

  return {
    documentType: 'expense',
    ...savedCurrency(values),
    ...(!(expense && hasLaterPayments(expense)) && { status, ...(status === 'paid' && { paymentMethod, paidAmount }) }),
    issueDate,
    accountCode,
    customerId,
    customerName: values.customerName.trim(),
    referenceNumber: values.referenceNumber.trim() || undefined,
    notes: values.notes.trim(),
    projectId: values.projectId,
    crushingProcessId: values.crushingProcessId,
    lines: entered.map((line) => posted(pricedLine(line))),
  };
}
