/*
 * Holds the words for coupon types and reads a coupon's id and state, each of which may come under
 * two names.
 */
import type { StoreCoupon } from '#contract/ecommerce/records.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const couponTypes = vocabulary({
  percentage: ['Percentage', 'Asilimia'],
  fixed: ['Fixed amount', 'Kiasi kisichobadilika'],
});

export const couponIdOf = (coupon: StoreCoupon) => coupon.coupon_id || coupon.id || '';

/**
 * An is_active of false settles it; the other name counts only when is_active is null or missing.
 */
export const isActive = (coupon: StoreCoupon) => Boolean(coupon.is_active ?? coupon.active);
