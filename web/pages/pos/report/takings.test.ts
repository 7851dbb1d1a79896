/*
 * Checks the sums behind the reports on small made-up records: the cash drawer, the cost of goods
 * and the profit, and also the wording of a cancellation. The sale and the repayment at the top
 * are shared, and cases spread their own changes over them.
 */
import { expect, it } from 'vitest';
import type { StockBalance } from '#contract/inventory/stock.ts';
import type { DebtPayment, PosExpense, PosSale } from '#contract/pos/pos-records.ts';
import { cancelReasonLabel } from '../sales/sale-labels.ts';
import { drawerFlow, grossProfit, inventoryCostLookup } from './takings.ts';

/**
 * The 15,000 is what has been paid to date, and the repayment below carries the same invoice id,
 * so 10,000 of it was paid at the sale. The payment details outrank the method, which makes this
 * credit sale count as cash.
 */
const sale: PosSale = {
  invoiceId: 'one',
  referenceNumber: '',
  createdAt: '',
  issueDate: '',
  branchId: '',
  totalAmount: 15_000,
  paidAmount: 15_000,
  outstandingAmount: 0,
  paymentMethod: 'credit',
  paymentDetails: 'Cash',
  lines: [],
};
const later: DebtPayment = {
  collectionId: '',
  invoiceId: 'one',
  invoiceNumber: '',
  branchId: '',
  amount: 5000,
  paymentMethod: 'cash',
  paidAt: '',
};
/**
 * No payment method is given, and the drawer takes a missing one as cash.
 */
const expense = (amount: number, status: PosExpense['status']) => ({
  expenseId: '',
  branchId: '',
  description: '',
  spentAt: '',
  amount,
  status,
});

it.each([
  [
    'a repayment in the period counts once',
    { debtPayments: [later] },
    { paidAtSale: 10_000, debtCollected: 5000, total: 15_000 },
  ],
  ['a repayment after the period is not its cash', {}, { paidAtSale: 10_000, total: 10_000 }],
  [
    'mobile money never reaches the drawer',
    { sales: [{ ...sale, paymentDetails: 'M-Pesa' }] },
    { nonCash: 10_000, total: 0 },
  ],
  [
    'payouts beyond the takings came from earlier cash',
    { expenses: [expense(12_000, 'approved'), expense(9, 'pending')] },
    { total: 0, fromEarlier: 2000 },
  ],
])('%s', (_case, changes, flow) => {
  // The repayment is in debtActivity throughout, so 5,000 comes off the sale in each case, but it
  // counts as collected only where debtPayments has it too. In the last case 10,000 less 12,000 is
  // −2,000, shown as a total of 0 and 2,000 from earlier cash.
  expect(
    drawerFlow({ sales: [sale], debtPayments: [], debtActivity: [later], expenses: [], ...changes }),
  ).toMatchObject(flow);
});

it('costs an item in its branch, else at the weighted average of the others, and a package as its parts', () => {
  const blank = {
    itemId: 'rice',
    itemName: '',
    sku: '',
    currencyCode: 'USD',
    inventoryValue: 0,
    reorderLevel: null,
    isBelowReorderLevel: false,
  };
  // Arusha has its own cost, 2 × 2,000 = 4,000. Moshi holds no rice and gets the weighted average,
  // (30 × 1 + 10 × 2) / 40 = 1.25, times 2,000 = 2,500. A hamper of three in Arusha costs 3 ×
  // 4,000 = 12,000.
  const balances: StockBalance[] = [
    { ...blank, branchId: 'dar', quantityOnHand: 30, averageUnitCost: 1 },
    { ...blank, branchId: 'arusha', quantityOnHand: 10, averageUnitCost: 2 },
  ];
  const hamper = { itemId: 'hamper', packageComponents: [{ itemId: 'rice', quantity: 3 }] };
  const costOf = inventoryCostLookup(balances, () => 2000, [hamper]);
  expect([costOf('rice', 'arusha'), costOf('rice', 'moshi'), costOf('salt', 'dar')]).toEqual([4000, 2500, undefined]);
  expect(costOf('hamper', 'arusha')).toBe(12_000);
});

it('leaves the VAT in the prices out of the profit', () => {
  const lines = [{ description: 'Rice', productId: 'rice', quantity: 2, unitPrice: 5900 }];
  // Without VAT the revenue is 10,000, and two units at 3,000 cost 6,000, which leaves 4,000. The
  // voided copy must add nothing.
  const sold = { ...sale, totalAmount: 11_800, vatAmount: 1800, lines };
  expect(grossProfit([sold, { ...sold, status: 'voided' }], () => 3000)).toEqual({
    revenue: 10_000,
    vat: 1800,
    profit: 4000,
  });
});

// A coded reason becomes a sentence, with the minutes if it carries them, and a reason in plain
// words stays as written.
it.each([
  ['auto_cancel_after_45min', 'Cancelled automatically after 45 minutes'],
  ['auto_cancel_after_', 'Cancelled automatically'],
  ['Customer left', 'Customer left'],
])('words the cancellation %s', (reason, label) => {
  expect(cancelReasonLabel(reason)).toBe(label);
});
