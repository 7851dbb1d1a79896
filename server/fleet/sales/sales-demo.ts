/*
 * Fills a demo company with vehicle sales by posting to the same routes that users call, so
 * prices, schedules and invoices come from the real code. The order matters: settings and plans
 * come first, then each unit is created before the agreement that needs its id, and payments
 * follow from the schedule that the agreement returns. Units left in stock come last.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import { defineDemo } from '#server/platform/demo.ts';

const PLANS = {
  boda: {
    name: 'Boda weekly, one year',
    category: 'motorcycle',
    frequency: 'weekly',
    installmentCount: 52,
    pricingMethod: 'markup',
    markupPercent: 30,
  },
  bajaji: {
    name: 'Bajaji monthly, 18 months',
    category: 'bajaji',
    frequency: 'monthly',
    installmentCount: 18,
    pricingMethod: 'markup',
    markupPercent: 25,
  },
};

/**
 * Each row ends with the days since handover and the number of schedule lines already paid.
 */
const SOLD = [
  ['Bajaj', 'Boxer BM150', 'MC 412 EDA', 3_000_000, 'boda', 'Juma Ally', '0754 902 118', 'Mwajuma Ally', 42, 5],
  ['TVS', 'HLX 125', 'MC 907 ECX', 2_800_000, 'boda', 'Baraka Mwita', '0713 558 640', 'Chacha Mwita', 37, 2],
  ['TVS', 'King Deluxe', 'MC 233 EBF', 8_600_000, 'bajaji', 'Rehema Said', '0784 117 305', 'Said Omari', 40, 1],
] as const;

const IN_STOCK = [
  ['motorcycle', 'Bajaj', 'Boxer BM150', 3_000_000],
  ['motorcycle', 'Haojue', 'HJ125', 2_650_000],
  ['bajaji', 'Bajaj', 'RE 4S', 8_900_000],
  ['car', 'Toyota', 'IST', 16_500_000],
] as const;

export const vehicleSalesDemo = defineDemo({
  name: 'fleet-vehicle-sales',
  async fill({ api }) {
    const post = <Saved>(path: string, body: object) => api.post<Saved>(`/api/tarvolt360/${path}`, body);
    // Numbers must differ, as the register refuses a second unit with the same one. Place 0 ends
    // in 48210, place 1 in 48347.
    const chassis = (place: number) => `MD2A18AX5PWC${48_210 + place * 137}`;
    await post('mode-settings', {
      mode: 'vehicle_sales',
      settings: { lateFeePercent: 5, notifyCompanyName: 'Kilimanjaro Motors', smsWelcomeEnabled: true },
    });
    for (const plan of Object.values(PLANS)) await post('installment-plans', plan);

    for (const [
      place,
      [make, model, plateNumber, cashPrice, plan, customerName, customerPhone, guarantorName, daysAgo, paidLines],
    ] of SOLD.entries()) {
      const { category } = PLANS[plan];
      const { salesVehicleId } = await post<RecordOf<'sales_vehicle'>>('sales-vehicles', {
        category,
        make,
        model,
        plateNumber,
        cashPrice,
        chassisNumber: chassis(place),
        logbookStatus: 'with_seller',
      });
      // A fifth of the cash price, paid at once: 600,000 on 3,000,000.
      const deposit = { depositAmount: cashPrice / 5, depositPaidNow: cashPrice / 5 };
      const customerNationalId = `${19_880_412 + place * 20_307}-11101-0000${place + 1}-2${place + 3}`;
      const buyer = { customerName, customerPhone, customerNationalId, guarantorName };
      const { agreementId, schedule = [] } = await post<RecordOf<'sales_agreement'>>('sales-agreements', {
        ...PLANS[plan],
        ...deposit,
        ...buyer,
        saleType: 'contract',
        salesVehicleId,
        handoverDate: addDays(today(), -daysAgo),
      });
      // Each line is paid in full on its own due day, in the order of the schedule.
      for (const { amount, dueDate } of schedule.slice(0, paidLines)) {
        await post('sales-payments', {
          agreementId,
          amount,
          paidAt: dueDate,
          method: 'mobile_money',
          provider: 'mpesa',
        });
      }
    }
    // Places go on after the sold units, so the first one here is 3 and no chassis number repeats.
    for (const [place, [category, make, model, cashPrice]] of IN_STOCK.entries()) {
      await post('sales-vehicles', {
        category,
        make,
        model,
        cashPrice,
        chassisNumber: chassis(SOLD.length + place),
        logbookStatus: 'not_registered',
      });
    }
  },
});
