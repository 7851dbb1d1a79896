/*
 * Stores what the tills record and carries it into the ledger and the stock. Each recording
 * function inserts its record first, since the ledger entry names that record's id as its source,
 * and then posts if the status calls for it. Records hold amounts in main units, which are turned
 * into minor units for posting. A debt payment also changes its sale, and `settlePayment` does
 * this both for a new payment and for a corrected one.
 */
import { sourceAccountCode } from '#contract/accounting/payment-source.ts';
import { inBoth } from '#contract/both-languages.ts';
import { calendarDay } from '#contract/calendar-day.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { roundMoney, sumBy, toMinorUnits } from '#contract/money.ts';
import type { Amendment, DebtPayment, PosExpense, PosSale } from '#contract/pos/pos-records.ts';
import { vatRateOf } from '#server/accounting/documents/vat-included.ts';
import { credit, debit, postEntry, replaceEntry } from '#server/ledger/posting.ts';
import { auditChange } from '#server/platform/audit.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection, type Draft } from '#server/platform/store/collection.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { stockedParts } from '#server/stock/items.ts';
import { issueStock } from '#server/stock/move-stock.ts';

// The selling app is another product. What it would record reaches this server only through these functions.

/** A till may be offline for a while, so the moment of the sale is its own and not the store's stamp. */
export interface SaleRecord extends Omit<PosSale, 'createdAt'> {
  soldAt: string;
}

/**
 * The POS report asks for a range of `soldAt`, which the index serves.
 */
export const sales = defineCollection<SaleRecord, 'invoiceId'>({
  name: 'pos-sales',
  module: 'pos',
  noun: 'sale',
  idField: 'invoiceId',
  byBranch: true,
  indexes: ['soldAt'],
});

export const debtPayments = defineCollection<DebtPayment, 'collectionId'>({
  name: 'pos-debt-payments',
  module: 'pos',
  noun: 'debt payment',
  idField: 'collectionId',
  byBranch: true,
});

export const amendments = defineCollection<Amendment, 'amendmentId'>({
  name: 'pos-amendments',
  module: 'pos',
  noun: 'amendment',
  idField: 'amendmentId',
  byBranch: true,
});

export const expenses = defineCollection<PosExpense, 'expenseId'>({
  name: 'pos-expenses',
  module: 'pos',
  noun: 'expense',
  idField: 'expenseId',
  byBranch: true,
});

/**
 * A missing method counts as cash, and one without an account of its own goes to the bank.
 */
const accountOf = (method = 'cash') => sourceAccountCode(method) ?? ACCOUNT.bank;

export type NewSale = Partial<SaleRecord> & Pick<SaleRecord, 'lines'>;

/** A till's prices hold their VAT: 1,180 at 18% holds 180. */
function vatWithin(context: TenantContext, lines: SaleRecord['lines']): number {
  // Rounded once, on the sum, so that the rounding of single lines does not pile up.
  return roundMoney(
    sumBy(lines, ({ productId, quantity, unitPrice }) => {
      const rate = vatRateOf(context, productId);
      return (quantity * unitPrice * rate) / (1 + rate);
    }),
  );
}

function bookSale(context: TenantContext, sale: SaleRecord): void {
  const { branchId, soldAt, referenceNumber } = sale;
  const source = { type: 'pos_sale', id: sale.invoiceId };
  const narration = inBoth([`POS sale ${referenceNumber}`, `Mauzo ya POS ${referenceNumber}`]);
  const [total, paid] = [toMinorUnits(sale.totalAmount), toMinorUnits(sale.paidAmount ?? 0)];
  const vat = toMinorUnits(sale.vatAmount ?? 0);
  // The two debits make up the total, and so do the two credits, so the entry balances however
  // much was paid. A sale of 1,180 holding 180 of VAT, with 1,000 paid, debits 1,000 to the
  // payment account and 180 to receivables, and credits 1,000 to sales and 180 to VAT.
  const lines = [
    debit(accountOf(sale.paymentDetails ?? sale.paymentMethod), paid),
    debit(ACCOUNT.receivables, total - paid),
    credit(ACCOUNT.sales, total - vat),
    credit(ACCOUNT.outputVat, vat),
  ];
  postEntry(context, { date: soldAt, narration, branchId, source, lines });

  // One line may stand for several stocked items, each of which is issued on its own, at the
  // moment of the sale and under the same source as the entry.
  for (const { item, quantity } of sale.lines.flatMap((line) => stockedParts(context, line.productId, line.quantity))) {
    issueStock(context, {
      itemId: item.itemId,
      movementType: 'sale_issue',
      quantity,
      branchId,
      occurredAt: soldAt,
      narration,
      source,
      allowNegative: true,
    });
  }
}

/**
 * A completed sale counts as fully paid unless the draft says how much was paid. In any other
 * status nothing counts as paid, whatever the draft says, and the whole total is outstanding.
 */
export function recordSale(context: TenantContext, draft: NewSale): SaleRecord {
  const { soldAt = new Date().toISOString(), status = 'completed' } = draft;
  const totalAmount = roundMoney(sumBy(draft.lines, (line) => line.quantity * line.unitPrice));
  const paidAmount = status === 'completed' ? (draft.paidAmount ?? totalAmount) : 0;
  // The draft overrides the two defaults above it, while the number, the dates and the sums below
  // override the draft.
  const sale = sales.insert(context, {
    paymentMethod: 'cash',
    sellerUserId: context.userId,
    ...draft,
    referenceNumber: nextNumber(context, 'POS-'),
    issueDate: calendarDay(soldAt),
    soldAt,
    status,
    totalAmount,
    vatAmount: vatWithin(context, draft.lines),
    paidAmount,
    outstandingAmount: roundMoney(totalAmount - paidAmount),
  });
  // Pending and voided sales are stored but touch neither the ledger nor the stock.
  if (status === 'completed') bookSale(context, sale);
  return auditChange(context, sales, 'created', sale);
}

/** Brings the sale and the books in line with a payment that is new, or that was `before` until now. */
export function settlePayment(context: TenantContext, payment: DebtPayment, before = 0): void {
  const sale = sales.get(context, payment.invoiceId);
  // Just the change is added. With 50,000 paid, a new payment of 60,000 gives 110,000; correcting
  // it to 66,000, with 60,000 as `before`, gives 116,000.
  const paidAmount = roundMoney((sale.paidAmount ?? 0) + payment.amount - before);
  if (paidAmount > sale.totalAmount)
    refuse(409, 'payment_exceeds_debt', [
      'The amount is more than the customer owes.',
      'Kiasi kinazidi deni la mteja.',
    ]);
  // What is outstanding is worked out afresh from the total, so the two figures keep adding up to
  // it.
  sales.update(context, sale.invoiceId, { paidAmount, outstandingAmount: roundMoney(sale.totalAmount - paidAmount) });

  const amount = toMinorUnits(payment.amount);
  // Unlike the sale, the entry gets the whole new amount, because it replaces the payment's
  // earlier entry. That also moves the money when the method has changed, say from cash to mobile
  // money.
  replaceEntry(
    context,
    { type: 'pos_debt_payment', id: payment.collectionId },
    {
      date: payment.paidAt,
      narration: inBoth([`Debt payment on ${sale.referenceNumber}`, `Malipo ya deni la ${sale.referenceNumber}`]),
      branchId: payment.branchId,
      lines: [debit(accountOf(payment.paymentMethod), amount), credit(ACCOUNT.receivables, amount)],
    },
  );
}

export function recordDebtPayment(
  context: TenantContext,
  sale: SaleRecord,
  draft: Pick<DebtPayment, 'amount'> & Partial<DebtPayment>,
): DebtPayment {
  const { invoiceId, referenceNumber, customerName, branchId } = sale;
  const defaults = { paymentMethod: 'cash', paidAt: new Date().toISOString() } as const;
  // What ties the payment to its sale is set after the draft, so a draft cannot point it at
  // another invoice or branch.
  const payment = debtPayments.insert(context, {
    ...defaults,
    ...draft,
    invoiceId,
    invoiceNumber: referenceNumber,
    customerName,
    branchId,
  });
  // Without `before`, the payment counts in full.
  settlePayment(context, payment);
  return payment;
}

export function recordExpense(context: TenantContext, draft: Draft<PosExpense, 'expenseId'>): void {
  const expense = expenses.insert(context, { recordedByUserId: context.userId, ...draft });
  // An expense that is not approved stays a record without an entry.
  if (expense.status !== 'approved') return;
  const amount = toMinorUnits(expense.amount);
  postEntry(context, {
    date: expense.spentAt,
    narration: expense.description,
    branchId: expense.branchId,
    source: { type: 'pos_expense', id: expense.expenseId },
    lines: [debit(ACCOUNT.generalExpenses, amount), credit(accountOf(expense.paymentMethod), amount)],
  });
}
