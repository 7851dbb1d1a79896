/*
 * Turns a visitor's typed review form into a stored review that waits as pending. The form is
 * validated, the product is looked up, and the buyer mark is worked out from the shop's own
 * orders. A form key that was already used gives back the earlier review, so sending the same form
 * twice adds one review.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { longText, shortText } from '#contract/field-shapes.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { validate } from '#server/platform/validate.ts';
import { contentsOf } from './order-money.ts';
import { type Typed, visitorFields } from './place-order.ts';
import { orders, products, type Review, reviews, shoppers } from './store-records.ts';

/**
 * Form values arrive as text, so the rating is picked from five strings and then made a number:
 * '4' becomes 4, while '0' and '4.5' are refused.
 */
const reviewForm = v.object({
  ...visitorFields,
  productId: v.string(inBoth(['Choose a product.', 'Chagua bidhaa.'])),
  rating: v.pipe(
    v.picklist(['1', '2', '3', '4', '5'], inBoth(['Choose from one to five stars.', 'Chagua nyota moja hadi tano.'])),
    v.transform(Number),
  ),
  title: v.optional(shortText, ''),
  body: v.optional(longText, ''),
});

/**
 * The phone number links the visitor to a customer. An unknown number has no orders and gives
 * false, and cancelled orders do not count.
 */
function hasBought(context: TenantContext, phoneNumber: string, productId: string): boolean {
  const customerId = shoppers.findBy(context, { phoneNumber })?.customerId;
  const placed = customerId ? orders.list(context, { customerId, status: { not: 'cancelled' } }) : [];
  return placed.some((order) => contentsOf(context, order).goods.some((line) => line.productId === productId));
}

/**
 * The name is stored as customerName, while the phone is taken out and used just for the buyer
 * check. The mark and the status come after the spread, so they are set here and not by the form.
 */
export function submitReview(context: TenantContext, typed: Typed): Review {
  const { name, phone, ...review } = validate(reviewForm, typed);
  const { productId } = products.get(context, review.productId);
  return (
    reviews.findBy(context, { formKey: review.formKey }) ??
    reviews.insert(context, {
      ...review,
      customerName: name,
      isVerifiedBuyer: hasBought(context, phone, productId),
      status: 'pending',
    })
  );
}
