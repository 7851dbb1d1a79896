/*
 * Turns a visitor's typed form into an order with its invoice. placeOrder validates the form,
 * reads the wanted goods from it, checks stock, redeems the coupon, finds the shopper, raises the
 * invoice and last stores the order that points to it. Any step may end the work with a refusal in
 * two languages. The field names and delivery keys are exported so that a form can be built with
 * the same ones that are read back here.
 */
import * as v from 'valibot';
import type { LineInput } from '#contract/accounting/document.ts';
import { inBoth } from '#contract/both-languages.ts';
import { calendarDay } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import type { ShippingRate } from '#contract/ecommerce/shipping-zone.ts';
import { requiredName, shortText } from '#contract/field-shapes.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { isReachablePhone, normalizePhone } from '#contract/phone-number.ts';
import { createDocument } from '#server/accounting/documents/save-document.ts';
import { lineWithVatIncluded, vatRateOf } from '#server/accounting/documents/vat-included.ts';
import { customerWhoTyped } from '#server/accounting/parties/party-books.ts';
import { headOffice } from '#server/platform/company/locations.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { readable } from '#server/platform/language.ts';
import { refuse } from '#server/platform/refuse.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { newId } from '#server/platform/store/ids.ts';
import { validate } from '#server/platform/validate.ts';
import { stockedParts } from '#server/stock/items.ts';
import { paymentStatusOf } from './order-money.ts';
import { type Offer, stockForOrders, visibleOffers } from './shelf.ts';
import { coupons, type Order, orders, pickup, shippingZones, shoppers } from './store-records.ts';

/**
 * Stands on the invoice beside the order's id, so that an invoice can be traced back to the order
 * behind it.
 */
export const SOURCE_MODULE = 'ecommerce';

/**
 * The check sees the number as typed and the transform runs after it. Later code gets the
 * normalized form, which shopperFor relies on to find the same shopper again.
 */
export const shopperPhone = v.pipe(
  v.string(inBoth(['Enter a valid phone number.', 'Weka namba sahihi ya simu.'])),
  v.check((phone) => isReachablePhone(phone), inBoth(['Enter a valid phone number.', 'Weka namba sahihi ya simu.'])),
  v.transform((phone) => normalizePhone(phone)),
);

/** What both of the storefront's forms hold. */
export const visitorFields = {
  formKey: requiredName(inBoth(['Open the store again and repeat this.', 'Fungua duka tena kisha urudie.'])),
  name: requiredName(inBoth(['Enter your name.', 'Weka jina lako.'])),
  phone: shopperPhone,
};

/**
 * Quantities and prices are missing here because their field names contain product ids. Parsing
 * drops them as unknown, which is why placeOrder hands the raw form to wantedGoods.
 */
const orderForm = v.object({
  ...visitorFields,
  delivery: v.optional(shortText, ''),
  coupon: v.optional(shortText, ''),
});

/** A form's texts by field name. */
export type Typed = Partial<Record<string, string>>;

type Wanted = Offer & { quantity: number };

/**
 * With an empty id it gives the bare prefix "quantity-", by which wantedGoods tells quantity
 * fields from the rest.
 */
export const quantityField = (productId: string) => `quantity-${productId}`;
/** Holds the price that the visitor saw. */
export const priceField = (productId: string) => `price-${productId}`;

/**
 * Shows whole shillings with separators: 12500 becomes "TSh 12,500".
 */
export const shillings = (amount: number) => `TSh ${amount.toLocaleString('en-US', { maximumFractionDigits: 0 })}`;

/** The key holds the price, so that a rate changed meanwhile is never charged unseen. */
export function deliveryChoices(context: TenantContext): (ShippingRate & { key: string })[] {
  // flatMap builds a new array of copied rates, so neither the zone prefix nor the pickup choice
  // below reaches the stored zones.
  const rates = shippingZones
    .list(context)
    .flatMap(({ name, rates: own }) => own.map((rate) => ({ ...rate, methodName: `${name}: ${rate.methodName}` })));
  // Pickup is added last, so a zone's rate comes first whenever there is one.
  if (pickup.read(context).isOffered)
    rates.push({ methodName: inBoth(['Pickup at Store', 'Chukua dukani']), price: 0, estimatedDays: '' });
  // A rate of 5000 named "Coast: Van" gets the key "5000 Coast: Van". The name is read in English
  // whatever the visitor's language, so that the key is the same when the form comes back.
  return rates.map((rate) => ({
    ...rate,
    key: `${rate.price} ${readable(rate.methodName, 'en')}`.slice(0, 200).trim(),
  }));
}

function wantedGoods(context: TenantContext, typed: Typed): Wanted[] {
  // An item that Inventory has not priced yet would be given away.
  const priced = visibleOffers(context).filter(({ price }) => price > 0);
  // Keyed by the form's field name, so a typed field finds its offer directly. Hidden, inactive
  // and unpriced products are not in the map and are refused below.
  const offers = new Map(priced.map((offer) => [quantityField(offer.product.productId), offer]));
  const wanted = Object.entries(typed).flatMap(([field, text]) => {
    const quantity = Number(text);
    // Number('') is 0, so a quantity left blank is skipped just like a typed 0. Fields such as the
    // name are turned into numbers too, but the prefix test drops them.
    if (!field.startsWith(quantityField('')) || quantity === 0) return [];
    // Catches text that is no number (NaN), fractions such as 1.5, negatives, and figures too
    // large to be exact.
    if (!Number.isSafeInteger(quantity) || quantity < 0)
      refuse(400, 'invalid_quantity', ['Enter whole quantities.', 'Weka idadi kamili, bila desimali.']);
    const offer =
      offers.get(field) ?? refuse(409, 'not_on_sale', ['A product is no longer on sale.', 'Bidhaa moja haiuzwi tena.']);
    const { product, priceWithTax } = offer;
    const seen = typed[priceField(product.productId)];
    // The typed price is only compared and never charged; the offer's own price goes on the
    // invoice. A form without the price field skips the comparison.
    if (seen !== undefined && Number(seen) !== priceWithTax) {
      const now = shillings(priceWithTax);
      refuse(409, 'price_changed', [
        `${product.ecomTitle} now costs ${now}. Place the order again if you agree.`,
        `Bei ya ${product.ecomTitle} sasa ni ${now}. Weka oda tena kama unakubali.`,
      ]);
    }
    return { ...offer, quantity };
  });
  if (wanted.length === 0)
    refuse(400, 'nothing_ordered', [
      'Enter a quantity for at least one product.',
      'Weka idadi ya angalau bidhaa moja.',
    ]);
  return wanted;
}

/** A package and one of its parts may be ordered together, and draw on the same stock. */
function requireStock(context: TenantContext, wanted: readonly Wanted[]): void {
  // Quantities are summed per item over the whole order before they are compared. If a package
  // needs 6 bags and 4 more are ordered loose, both parts ask for 10, and 9 in stock is refused
  // although each would fit alone. Goods without stocked parts, such as services, pass.
  const stockOf = stockForOrders(context);
  const parts = wanted.flatMap(({ item, quantity }) => stockedParts(context, item.itemId, quantity));
  for (const { item } of parts) {
    const needed = sumBy(parts, (part) => (part.item.itemId === item.itemId ? part.quantity : 0));
    // Holdings below zero count as none, so that the message never speaks of a negative number
    // left.
    const left = Math.max(0, stockOf(item.itemId));
    if (needed > left)
      refuse(409, 'insufficient_stock', [
        `Only ${left.toLocaleString('en-US')} of ${item.name} left in stock.`,
        `Zimebaki ${left.toLocaleString('en-US')} tu za ${item.name} kwenye stoki.`,
      ]);
  }
}

interface Discount {
  /**
   * Absent when no code was typed; kept on the order otherwise.
   */
  couponId?: string;
  /** Of the goods' price. */
  share: number;
  /** A sum that stays when the order is changed. */
  isFixed?: boolean;
}

/** Counts one use. */
function redeemCoupon(context: TenantContext, code: string, goods: number): Discount {
  if (!code) return { share: 0 };
  // The typed code is put in capitals, so "karibu10" finds KARIBU10.
  const coupon = coupons.findBy(context, { code: code.toUpperCase() });
  if (!coupon?.is_active) refuse(409, 'coupon_invalid', ['That coupon is not valid.', 'Kuponi hiyo si sahihi.']);
  // A coupon without a maximum can be used without limit, and one without a minimum suits an order
  // of any size.
  const { couponId, usedCount, maximumUses = Infinity, minimumOrderAmount = 0, type, value } = coupon;
  if (usedCount >= maximumUses)
    refuse(409, 'coupon_used_up', ['That coupon has been used up.', 'Kuponi hiyo imeshatumika yote.']);
  if (goods < minimumOrderAmount) {
    refuse(409, 'coupon_minimum', [
      `That coupon needs an order of at least ${shillings(minimumOrderAmount)}.`,
      `Kuponi hiyo inahitaji oda ya angalau ${shillings(minimumOrderAmount)}.`,
    ]);
  }
  coupons.update(context, couponId, { usedCount: usedCount + 1 });
  const isFixed = type !== 'percentage';
  // A value of 10 percent gives a share of 0.1; a fixed 20,000 off goods of 400,000 gives 0.05.
  // The cap at 1 makes a fixed sum larger than the goods take off their whole price and no more.
  // Goods cannot be 0 here, because wantedGoods lets through only priced offers in quantities of
  // at least 1.
  return { couponId, share: Math.min(1, isFixed ? value / goods : value / 100), isFixed };
}

/**
 * The share is worked out on prices with tax but applied to the price before tax, and the result
 * is the same. Take three bags at 10,000 with a tax rate of 0.2, so 36,000 in all: 3,600 off is a
 * share of 0.1, the unit price becomes 9,000, and with tax the bags come to 32,400.
 */
function goodsLine(
  context: TenantContext,
  { product, item, price, quantity }: Wanted,
  { share, isFixed }: Discount,
): LineInput {
  return {
    description: product.ecomTitle,
    productId: item.itemId,
    sku: item.sku,
    unitOfMeasure: item.unitOfMeasure,
    quantity,
    // Not rounded: 1,000 off three bags must come to 1,000, not 999.99.
    unitPrice: price * (1 - share),
    taxRate: vatRateOf(context, item.itemId),
    ...(share > 0 && { listPrice: price, lineDiscountRate: share }),
    ...(isFixed && { fixedDiscount: price * quantity * share }),
  };
}

function deliveryLines(context: TenantContext, key: string): LineInput[] {
  // The choices are built afresh, so a rate whose price or name has changed since the form was
  // opened no longer matches its key and is refused.
  const choices = deliveryChoices(context);
  // A store that offers no delivery and no pickup takes the order without a delivery line,
  // whatever key was typed.
  if (choices.length === 0) return [];
  const rate =
    choices.find((choice) => choice.key === key) ??
    refuse(409, 'no_delivery', ['Choose a delivery option.', 'Chagua njia ya usafirishaji.']);
  const line = {
    description: inBoth([`Delivery (${rate.methodName})`, `Usafirishaji (${rate.methodName})`]),
    quantity: 1,
    unitPrice: rate.price,
  };
  return [lineWithVatIncluded(line, vatRateOf(context))];
}

/**
 * The phone number identifies a shopper. A known one is returned as stored, so another name typed
 * later does not rename them; the order itself keeps the name that was typed.
 */
function shopperFor(context: TenantContext, fullName: string, phoneNumber: string) {
  const known = shoppers.findBy(context, { phoneNumber });
  if (known?.isActive === false)
    refuse(403, 'customer_inactive', [
      'Please contact the store to order.',
      'Tafadhali wasiliana na duka ili kuagiza.',
    ]);
  return known ?? shoppers.insert(context, { fullName, phoneNumber, isActive: true });
}

/** The invoice that it raises also takes the goods out of stock. */
export function placeOrder(context: TenantContext, typed: Typed, placedAt = now().toISOString()): Order {
  const { formKey, name, phone, delivery, coupon } = validate(orderForm, typed);
  // A form sent twice gets its first order back. This must stay ahead of everything below, or the
  // repeat would use the coupon again and raise a second invoice.
  const earlier = orders.findBy(context, { formKey });
  if (earlier) return earlier;

  // Goods and stock are checked before the coupon, so an order refused for either does not count
  // as a use.
  const wanted = wantedGoods(context, typed);
  requireStock(context, wanted);
  // With tax, but before the discount and without delivery. The coupon's minimum and a fixed
  // coupon's share are both measured against this sum.
  const goods = roundMoney(sumBy(wanted, ({ priceWithTax, quantity }) => priceWithTax * quantity));
  const discount = redeemCoupon(context, coupon, goods);
  // Two records stand for the same person: the shopper's id goes on the order, the accounting
  // customer's id on the invoice.
  const { customerId } = shopperFor(context, name, phone);
  const buyer = customerWhoTyped(context, { name, phone });
  // The id is made ahead of the order because invoice and order point to each other, and the
  // invoice is raised first.
  const [orderId, orderNumber] = [newId('order'), nextNumber(context, 'WEB-', 5)];
  const invoice = createDocument(context, {
    documentType: 'invoice',
    status: 'sent',
    branchId: headOffice(context).branchId,
    issueDate: calendarDay(placedAt),
    customerId: buyer.customerId,
    customerName: buyer.displayName,
    customerPhone: phone,
    orderNumber,
    sourceModule: SOURCE_MODULE,
    sourceRecordId: orderId,
    lines: [...wanted.map((line) => goodsLine(context, line, discount)), ...deliveryLines(context, delivery)],
  });
  // The total comes from the invoice, so it includes the discount, the tax and the delivery.
  return orders.insert(context, {
    orderId,
    orderNumber,
    formKey,
    customerId,
    customerName: name,
    lines: wanted.map(({ product, quantity }) => ({
      productId: product.productId,
      title: product.ecomTitle,
      quantity,
    })),
    total: invoice.totalAmount,
    couponId: discount.couponId,
    invoiceId: invoice.invoiceId,
    placedAt,
    paymentStatus: paymentStatusOf(invoice),
    status: 'pending',
  });
}
