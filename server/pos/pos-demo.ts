/*
 * Fills the demo company with ten days of till sales and then with single records for the rarer
 * cases: credit, a debt payment, a voided, a bypassed and a pending sale, and expenses. These go
 * through the recording functions of the till records, so the books and the stock follow them. The
 * last step is a correction sent over the API as a cashier, which leaves it pending for an
 * administrator. Items are looked up by their codes, so whatever supplies them has to run first.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import { HOUR_MS, MINUTE_MS } from '#contract/durations.ts';
import type { SaleLine } from '#contract/pos/pos-records.ts';
import { defineDemo, type DemoCompany } from '#server/platform/demo.ts';
import { procurementDemo } from '#server/procurement/procurement-demo.ts';
import { items } from '#server/stock/items.ts';
import { recordDebtPayment, recordExpense, recordSale, type NewSale } from './till-records.ts';

/** What walk-in customers buy together: codes and quantities. */
const BASKETS: Record<string, number>[] = [
  { 'CEM-425': 4, 'WIRE-25': 1 },
  { 'LED-12': 6 },
  { 'PNT-G4': 1, 'NAIL-RF': 2.5 },
  { 'CEM-325': 6 },
  { 'JEM-3': 2, 'LED-12': 2 },
  { 'SHT-28': 5, 'RDG-28': 1, 'NAIL-RF': 1 },
  { 'BLK-6': 80, 'CEM-425': 2 },
];

/**
 * Six methods, four tills and seven baskets turn at different speeds, so the same combination
 * comes back only after 84 sales.
 */
const METHODS = ['cash', 'mobile_money', 'cash', 'cash', 'mobile_money', 'card'];

/** So many minutes into a trading day. Today's hours may not have come yet, so they are pressed into those that have. */
function momentOn(daysAgo: number, minutes: number): string {
  const midnight = Date.parse(`${addDays(today(), -daysAgo)}T00:00:00+03:00`);
  // The day opens at 08:00 and is scaled by how much of the time until 18:00 has passed. At 09:00
  // that is half, so a sale planned for 09:00 lands at 04:30. Past days have the full factor of 1.
  // Plans before 18:00 stay behind the present moment; the latest one below, minute 500, is 16:20.
  const planned = (8 * 60 + minutes) * MINUTE_MS;
  const elapsed = Math.min((Date.now() - midnight) / (18 * HOUR_MS), 1);
  return new Date(midnight + planned * elapsed).toISOString();
}

function linesOf({ context }: DemoCompany, turn: number): SaleLine[] {
  return Object.entries(BASKETS[turn % BASKETS.length] ?? {}).flatMap(([sku, quantity]) => {
    const item = items.findBy(context, { sku });
    // A code without an item is left out, which makes the basket smaller instead of failing.
    return item ? [{ description: item.name, productId: item.itemId, quantity, unitPrice: item.sellingPrice }] : [];
  });
}

export const posDemo = defineDemo({
  name: 'pos',
  needs: [procurementDemo],
  async fill(company) {
    const { context, arushaBranchId } = company;
    const cashier = company.addMember({ fullName: 'Rehema Kileo', email: 'rehema@demo.test', roles: ['cashier'] });
    const seller = company.addMember({ fullName: 'Baraka Nnko', email: 'baraka@demo.test', roles: ['cashier'] });
    const tills = [
      { sellerUserId: cashier.member.userId, deviceName: 'Front Counter' },
      { sellerUserId: context.userId, deviceName: 'Front Counter' },
      { sellerUserId: seller.member.userId, deviceName: 'Arusha Tablet', branchId: arushaBranchId },
      { sellerUserId: cashier.member.userId, deviceName: 'Yard Phone' },
    ];
    let turn = 0;

    function sell(daysAgo: number, minutes: number, changes: Partial<NewSale> = {}) {
      turn += 1;
      const usual = {
        ...tills[turn % tills.length],
        paymentMethod: METHODS[turn % METHODS.length],
        lines: linesOf(company, turn),
      };
      // The changes come last, so they can replace the till's branch, the method, the lines and
      // even the moment.
      return recordSale(context, { ...usual, soldAt: momentOn(daysAgo, minutes), ...changes });
    }

    for (let daysAgo = 9; daysAgo >= 0; daysAgo -= 1) {
      // Adding `daysAgo` shifts the times a little from day to day: minute 45 nine days ago is
      // 08:54.
      for (const minutes of daysAgo === 0 ? [20, 75, 130, 210, 290, 380] : [45, 220, 430])
        sell(daysAgo, minutes + daysAgo);
    }

    // `paymentDetails` says how the part paid at once was paid, and `bookSale` prefers it to
    // `credit`. The branch is fixed because the till whose turn it is may belong to Arusha.
    const onCredit = { paymentMethod: 'credit', paymentDetails: 'cash', branchId: company.branchId };
    // After the 50,000 paid at once, this basket must leave at least 60,000 owing, or the debt
    // payment below is refused.
    const older = sell(3, 300, {
      ...onCredit,
      customerName: 'Fundi Hamisi Said',
      paidAmount: 50_000,
      lines: linesOf(company, 5),
    });
    const payment = recordDebtPayment(context, older, { amount: 60_000, paidAt: momentOn(0, 160) });
    sell(0, 410, { ...onCredit, customerName: 'Mama Zawadi', paidAmount: 40_000, lines: linesOf(company, 3) });
    sell(0, 440, { status: 'voided', cancelReason: 'Rung up twice' });
    sell(0, 470, { bypassReason: 'no_receiver_on_shift' });
    sell(0, 500, { status: 'pending' });

    recordExpense(context, {
      description: 'Casual loaders',
      amount: 20_000,
      status: 'approved',
      spentAt: momentOn(0, 100),
    });
    recordExpense(context, {
      description: 'LUKU electricity',
      amount: 30_000,
      status: 'approved',
      paymentMethod: 'mobile_money',
      spentAt: momentOn(0, 240),
    });
    // Not approved, so it is stored without a ledger entry.
    recordExpense(context, {
      description: 'Bodaboda delivery',
      amount: 5000,
      status: 'pending',
      spentAt: momentOn(0, 400),
    });

    await cashier.api.post(`/api/pos/debts/payments/${payment.collectionId}/amendments`, {
      amendmentId: crypto.randomUUID(),
      amount: 66_000,
      paymentMethod: 'mobile_money',
      reason: 'He paid by M-Pesa, and 6,000 more than I typed.',
    });
  },
});
