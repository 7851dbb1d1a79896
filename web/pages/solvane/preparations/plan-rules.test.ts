/*
 * Checks the plan rules on small plans put through `planOf`, as stored plans are, so the filling
 * in of older or missing fields is tested along with the sums.
 */
import { expect, test } from 'vitest';
import type { Activity } from '#contract/solvane/plan.ts';
import { bookedByTimetable, planOf, planProgress } from './plan-rules.ts';

const activity = (more: Partial<Activity>): Activity => ({ id: 'a', title: 'Keki', status: 'todo', ...more });

test('progress weighs only the parts that the plan has', () => {
  // Printing 150 of 100 is capped at 100, and nothing is handed out, so the batch stands at 40%.
  const cards = [{ id: 'c', type: 'mchango', status: 'ready' as const, quantity: 100, printedCount: 150 }];
  const meetings = [{ id: 'm', type: 'kamati', title: 'Pili', startsAt: '2020-01-01T12:00:00Z' }];
  expect(planProgress(planOf({ items: [activity({ status: 'cancelled' })], cards })).overall).toBe(40);
  // One of two activities gives 50%, the cards 40% and the past meeting 100%: (55×50 + 30×40 +
  // 15×100) / 100 = 54.5, rounded to 55.
  expect(planProgress(planOf({ items: [activity({ status: 'booked' }), activity({})], cards, meetings })).overall).toBe(
    55,
  );
});

test("an older plan's vendor and budget are read as contact and agreed cost", () => {
  const { items } = planOf({
    items: [activity({ vendorName: 'Mama Lishe', budgetTzs: 500_000 }), activity({ budgetTzs: 9, spentTzs: 1 })],
  });
  expect(items).toMatchObject([{ contactName: 'Mama Lishe', agreedCostTzs: 500_000 }, { agreedCostTzs: undefined }]);
});

// The preset also has an activity for booking the church, in another category, which must stay as
// it is.
test('a time books its own activity of the preset, and no other', () => {
  const booked = planOf(undefined).items.map((item) =>
    bookedByTimetable(item, { churchTime: '10:00', churchLocation: 'Azania' }),
  );
  expect(booked.filter(({ status }) => status === 'booked')).toMatchObject([
    { category: 'muda', notes: '10:00 · Azania' },
  ]);
});
