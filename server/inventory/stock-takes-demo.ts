import { addDays, today } from '#contract/calendar-day.ts';
import { defineDemo } from '#server/platform/demo.ts';
import { writeBlob } from '#server/tenants/blobs.ts';
import { itemsDemo } from './items-demo.ts';

export const stockTakesDemo = defineDemo({
  name: 'stock-takes',
  needs: [itemsDemo],
  fill({ context }) {
    const takes = [26, 117, 208].map((daysAgo) => {
      const date = `${addDays(today(), -daysAgo)}T15:10:00.000Z`;
      return { id: `ST-${Date.parse(date)}`, date, itemsCounted: 24, adjustments: 0, details: [] };
    });
    writeBlob(context, 'stock-takes', { _value: takes });
  },
});
