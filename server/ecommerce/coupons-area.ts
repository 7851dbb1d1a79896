/*
 * Serves the store's coupons as a collection, leaving out the single read. Input is checked by
 * shape first, then prepare applies the rules that need stored data or two fields together, and
 * present gives the answer its own field names.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { calendarDay } from '#contract/calendar-day.ts';
import { COUPON_TYPES } from '#contract/ecommerce/records.ts';
import { amount, requiredName, wholeNumber } from '#contract/field-shapes.ts';
import { defineArea } from '#server/platform/area.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { coupons, STORE_AREA } from './store-records.ts';

const couponInput = v.object({
  code: v.pipe(requiredName(inBoth(['Enter a code', 'Weka msimbo'])), v.toUpperCase()),
  type: v.optional(v.pipe(v.string(), v.picklist(COUPON_TYPES)), 'percentage'),
  value: v.pipe(amount, v.gtValue(0, inBoth(['Enter a value', 'Weka thamani']))),
  minimumOrderAmount: v.optional(amount),
  maximumUses: v.optional(wholeNumber(1)),
  is_active: v.optional(v.boolean(), true),
});

export const couponsArea = defineArea({
  ...STORE_AREA,
  routes: serveCollection(coupons, {
    path: '/ecommerce/coupons',
    listKey: 'coupons',
    omit: ['read'],
    body: couponInput,
    prepare(context, coupon, previous) {
      const { code, type, value } = coupon;
      // The code is already in capitals here, so save10 and SAVE10 clash. Comparing ids lets a
      // coupon be saved again under its own code.
      const twin = coupons.findBy(context, { code });
      if (twin && twin.couponId !== previous?.couponId)
        refuse(409, 'already_exists', [`The code ${code} is taken.`, `Msimbo ${code} tayari unatumika.`]);
      // The ceiling holds for percentages only; a value of 150 passes for another type.
      if (type === 'percentage' && value > 100)
        refuse(400, 'invalid_value', ['A percentage cannot exceed 100.', 'Asilimia haiwezi kuzidi 100.']);
      // The count comes from the stored coupon, never from the request, because the order code
      // raises and lowers it. A new coupon starts at 0.
      return { ...coupon, usedCount: previous?.usedCount ?? 0 };
    },
    present: (_context, coupon) => ({
      coupon_id: coupon.couponId,
      code: coupon.code,
      type: coupon.type,
      value: coupon.value,
      maximum_uses: coupon.maximumUses,
      used_count: coupon.usedCount,
      valid_from: calendarDay(coupon.createdAt),
      is_active: coupon.is_active,
    }),
  }),
});
