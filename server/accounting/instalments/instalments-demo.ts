/*
 * Fills a demo company with instalment sales through the public API, so the records pass the same
 * checks as real ones. Settings come first, then the two plans, then the contracts that refer to
 * them, and last the receipts of each contract. Dates count back from today, which keeps the mix
 * of paid-up, late and new contracts the same whenever the demo is filled.
 */
import { minimumDeposit } from '#contract/accounting/instalment-rules.ts';
import type { ContractDetail, GoodsCategory, PaymentPlan } from '#contract/accounting/instalment-sale.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import { defineDemo } from '#server/platform/demo.ts';
import { invoicesDemo } from '../documents/invoices-demo.ts';

const SALES = '/api/accounting/contract-sales';

const WEEKLY = {
  name: 'Tools — weekly, 12 weeks',
  frequency: 'weekly',
  installmentCount: 12,
  markupPercent: 15,
  minimumDepositPercent: 20,
};

const MONTHLY = {
  name: 'Home — monthly, 6 months',
  notes: 'Tanks, solar and roofing for households',
  frequency: 'monthly',
  installmentCount: 6,
  markupPercent: 20,
  minimumDepositPercent: 25,
};

type Sale = [
  buyer: string,
  goods: string,
  category: GoodsCategory,
  price: number,
  plan: typeof WEEKLY,
  daysAgo: number,
  instalmentsPaid: number,
  guarantor?: string,
];

/**
 * The days and the paid count together decide each standing. The weekly sale of 45 days ago has
 * had six due dates, at days 7 to 42, with five paid, so one is late. The weekly one of 28 days
 * ago has three paid and its fourth due today.
 */
const CONTRACTS: Sale[] = [
  ['Halima Mdoe', 'Solar home kit, 200 W', 'solar', 900_000, MONTHLY, 200, 6],
  ['Godfrey Temba', 'Concrete mixer, 350 L', 'machinery', 2_400_000, MONTHLY, 130, 2, 'Anna Temba'],
  ['Rehema Mfinanga', 'Water tank, 5,000 L', 'building_materials', 1_200_000, MONTHLY, 75, 2, 'Said Mfinanga'],
  ['Selemani Kondo', 'Welding machine, 250 A', 'machinery', 720_000, WEEKLY, 45, 5, 'Mwajuma Kondo'],
  ['Baraka Mollel', 'Petrol generator, 3.5 kVA', 'machinery', 1_080_000, WEEKLY, 28, 3],
  ['Agnes Chacha', 'Solar water pump', 'solar', 1_500_000, MONTHLY, 6, 0, 'Marwa Chacha'],
];

export const instalmentsDemo = defineDemo({
  name: 'instalment-sales',
  needs: [invoicesDemo],
  async fill({ api }) {
    const paymentInstructions = 'Lipa kwa Lipa Namba 5512340.';
    // Must precede the contracts, which copy the late-fee terms at signing.
    await api.put(`${SALES}/settings`, { settings: { lateFeePercent: 2, paymentInstructions } });
    // Keyed by the terms object itself: the contracts below hold the same two objects, and a copy
    // would not find its plan id.
    const planIds = new Map<object, string>();
    for (const terms of [WEEKLY, MONTHLY]) {
      const { plan } = await api.post<{ plan: PaymentPlan }>(`${SALES}/plans`, { ...terms, pricingMethod: 'markup' });
      planIds.set(terms, plan.planId);
    }

    for (const [place, sale] of CONTRACTS.entries()) {
      const [customerName, description, category, unitCashPrice, terms, daysAgo, instalmentsPaid, guarantorName] = sale;
      const deposit = minimumDeposit(unitCashPrice, terms.minimumDepositPercent);
      // Spreading the terms would also carry the plan's notes into the contract, so they are
      // cleared. The deposit is paid in full at signing, which leaves later receipts to the
      // instalments.
      const { contract } = await api.post<ContractDetail>(`${SALES}/contracts`, {
        ...terms,
        notes: undefined,
        pricingMethod: 'markup',
        planId: planIds.get(terms),
        customerName,
        customerPhone: `+255 713 ${402 + place * 19} ${215 + place * 43}`,
        guarantorName,
        guarantorPhone: guarantorName && `+255 784 ${530 + place * 11} ${118 + place * 57}`,
        category,
        items: [{ description, category, unitCashPrice, identifier: `SN-${48_210 + place * 377}` }],
        agreementDate: addDays(today(), -daysAgo),
        depositAmount: deposit,
        depositPaidNow: deposit,
        ownershipRetained: true,
      });
      // Oldest first, each paid in full on its due date, so one receipt fills one line and no late
      // fee arises.
      for (const { installmentNo, amount, dueDate } of contract.schedule.slice(0, instalmentsPaid)) {
        // Twelve instalments move the number by at most 2,532, less than the 9,173 between
        // contracts, so no reference repeats.
        const reference = `QK${7_304_118 + place * 9173 + installmentNo * 211}`;
        const receipt = { amount, paidAt: dueDate, method: 'mobile_money', provider: 'M-Pesa', reference };
        await api.post(`${SALES}/contracts/${contract.contractId}/payments`, receipt);
      }
    }
  },
});
