import { normalisePaymentSource } from '#contract/accounting/payment-source.ts';
import type { Item } from '#contract/inventory/item.ts';
import type { StockBalance } from '#contract/inventory/stock.ts';
import { sumBy } from '#contract/money.ts';
import type { PosReport, PosSale } from '#contract/pos/pos-records.ts';

export const isCompleted = ({ status = 'completed' }: PosSale) => status === 'completed';

const isCash = (method = 'cash') => normalisePaymentSource(method) === 'cash';

/**
 * The period's cash drawer. A sale's paid amount is to date, so all of its debt payments are taken off
 * it, those after the period too; each then counts in the period in which it was made.
 */
export function drawerFlow(report: Pick<PosReport, 'sales' | 'debtPayments' | 'debtActivity' | 'expenses'>) {
  const paymentsBySale = Map.groupBy(report.debtActivity, ({ invoiceId }) => invoiceId);
  const atCounter = report.sales.filter(isCompleted).map((sale) => {
    const paidToDate = sale.paidAmount ?? sale.totalAmount - sale.outstandingAmount;
    const paidLater = sumBy(paymentsBySale.get(sale.invoiceId) ?? [], ({ amount }) => amount);
    return { amount: Math.max(paidToDate - paidLater, 0), paymentMethod: sale.paymentDetails || sale.paymentMethod };
  });

  const amountOf = (rows: { amount: number }[]) => sumBy(rows, ({ amount }) => amount);
  const paidAtSale = amountOf(atCounter);
  const debtCollected = amountOf(report.debtPayments);
  const nonCash = amountOf(
    [...atCounter, ...report.debtPayments].filter(({ paymentMethod }) => !isCash(paymentMethod)),
  );
  const cashExpenses = amountOf(
    report.expenses.filter(({ status, paymentMethod }) => status === 'approved' && isCash(paymentMethod)),
  );
  const net = paidAtSale + debtCollected - nonCash - cashExpenses;
  return { paidAtSale, debtCollected, nonCash, cashExpenses, total: Math.max(net, 0), fromEarlier: Math.max(-net, 0) };
}

/**
 * An item's unit cost in shillings: in the branch of the sale, else averaged over the branches that hold it. A package
 * holds no stock, and costs what its parts do.
 */
export function inventoryCostLookup(
  balances: readonly StockBalance[],
  rateOf: (balance: StockBalance) => number,
  packages: readonly Pick<Item, 'itemId' | 'packageComponents'>[] = [],
) {
  const partsOf = new Map(packages.map(({ itemId, packageComponents }) => [itemId, packageComponents]));
  const costed = Map.groupBy(
    balances.filter(({ averageUnitCost }) => averageUnitCost > 0),
    ({ itemId }) => itemId,
  );

  function averageOf(rows: StockBalance[]): number | undefined {
    const weight = (row: StockBalance) => Math.max(row.quantityOnHand, 0);
    const cost = (row: StockBalance) => row.averageUnitCost * rateOf(row);
    const held = sumBy(rows, weight);
    return held > 0 ? sumBy(rows, (row) => weight(row) * cost(row)) / held : rows[0] && cost(rows[0]);
  }

  function costOf(itemId = '', branchId: string): number | undefined {
    const parts = partsOf.get(itemId);
    if (parts) return sumBy(parts, (part) => part.quantity * (costOf(part.itemId, branchId) ?? 0));
    const rows = costed.get(itemId) ?? [];
    return averageOf(rows.filter((row) => row.branchId === branchId)) ?? averageOf(rows);
  }
  return costOf;
}

/** The VAT in a price is the tax office's, and so no part of the revenue that a profit comes from. */
export function grossProfit(sales: readonly PosSale[], costOf: ReturnType<typeof inventoryCostLookup>) {
  const completed = sales.filter(isCompleted);
  const vat = sumBy(completed, (sale) => sale.vatAmount);
  const revenue = sumBy(completed, (sale) => sale.totalAmount) - vat;
  const cost = sumBy(completed, ({ lines, branchId }) =>
    sumBy(lines, ({ productId, quantity }) => quantity * (costOf(productId, branchId) ?? 0)),
  );
  return { revenue, vat, profit: revenue - cost };
}

export interface Ranked {
  name: string;
  count: number;
  total: number;
}

export function rankSales(sales: readonly PosSale[], nameOf: (sale: PosSale) => string): Ranked[] {
  return [...Map.groupBy(sales.filter(isCompleted), nameOf)]
    .map(([name, own]) => ({ name, count: own.length, total: sumBy(own, (sale) => sale.totalAmount) }))
    .toSorted((first, second) => second.total - first.total);
}
