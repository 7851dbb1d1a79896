import { addDays, today } from '#contract/calendar-day.ts';
import { defineDemo } from '#server/platform/demo.ts';
import { stockBalances } from '#server/stock/stock-balances.ts';
import { writeBlob } from '#server/tenants/blobs.ts';
import { itemsDemo } from './items-demo.ts';

/** What each count found missing or over. A count without a difference leaves no record. */
const TAKES: [daysAgo: number, variances: Record<string, number>][] = [
  [26, { 'LED-12': -3, 'NAIL-RF': -1.5 }],
  [117, { 'JEM-3': -1 }],
  [208, { 'LED-12': 2, 'PVC-4': -1 }],
];

export const stockTakesDemo = defineDemo({
  name: 'stock-takes',
  needs: [itemsDemo],
  async fill({ api, branchId, context }) {
    const takes = [];
    for (const [daysAgo, variances] of TAKES) {
      const date = `${addDays(today(), -daysAgo)}T15:10:00.000Z`;
      const details = stockBalances(context, branchId)
        .filter(({ sku }) => sku in variances)
        .map(({ itemId, sku, quantityOnHand: systemQty }) => {
          const variance = variances[sku] ?? 0;
          return { itemId, systemQty, physicalQty: systemQty + variance, variance };
        });
      for (const { itemId, systemQty, physicalQty, variance } of details) {
        await api.post('/api/inventory/stock-movements', {
          branchId,
          itemId,
          movementType: variance > 0 ? 'adjustment_in' : 'adjustment_out',
          quantity: Math.abs(variance),
          narration: `Stock take adjustment: system ${systemQty}, counted ${physicalQty}`,
          occurredAt: date,
        });
      }
      takes.push({ id: `ST-${Date.parse(date)}`, date, itemsCounted: 24, adjustments: details.length, details });
    }
    writeBlob(context, 'stock-takes', { _value: takes });
  },
});
