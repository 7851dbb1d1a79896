/*
 * Gives the store's records their shapes and the collections that hold them, filed under the
 * ecommerce module. Records refer to one another by id: an order names its shopper, its products
 * and its invoice, and a product names the inventory item behind it. Collection calls take the
 * tenant's context, which says whose records are meant. The storefront pages and the tests read
 * these fields directly, so a renamed field reaches them too. A helper at the end finds a free
 * slug for a new name.
 */
import type { OrderStatus, ReviewStatus, StoreStatus, StoreTheme } from '#contract/ecommerce/records.ts';
import type { ShippingRate } from '#contract/ecommerce/shipping-zone.ts';
import { normalizeStoreSlug } from '#contract/ecommerce/store-address.ts';
import type { Area } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { defineCompanyValue } from '#server/platform/store/company-value.ts';

/**
 * `satisfies` checks the object against Area yet keeps its own narrower type, so `modules` stays
 * known to be present although Partial makes it optional.
 */
export const STORE_AREA = { modules: ['ecommerce'] } satisfies Partial<Area>;

const module = 'ecommerce';

export interface Store {
  storeId: string;
  storeName: string;
  storeSlug: string;
  description: string;
  contactEmail: string;
  contactPhone: string;
  seoTitle: string;
  seoDescription: string;
  customDomain: string;
  storeStatus: StoreStatus;
  theme?: StoreTheme;
}

export const stores = defineCollection<Store, 'storeId'>({
  name: 'ecommerce-stores',
  module,
  noun: 'store',
  idField: 'storeId',
});

/**
 * Takes the first store in the company's list. The fallback steps in when there is none; a store
 * whose name is an empty string keeps it, since `??` replaces only null and undefined.
 */
export const storeNameOf = (context: TenantContext) => stores.list(context)[0]?.storeName ?? 'our store';

export interface Product {
  productId: string;
  /**
   * A product has no price or stock field: a selling price changed on this inventory item shows on
   * the storefront.
   */
  inventoryItemId: string;
  ecomTitle: string;
  slug: string;
  categoryId: string | null;
  shortDescription: string;
  fullDescription: string;
  seoTitle: string;
  seoDescription: string;
  images: string[];
  isVisible: boolean;
  isFeatured: boolean;
}

export const products = defineCollection<Product, 'productId'>({
  name: 'ecommerce-products',
  module,
  noun: 'product',
  idField: 'productId',
  indexes: ['inventoryItemId', 'slug', 'categoryId'],
});

export const categories = defineCollection<{ categoryId: string; name: string; slug: string }, 'categoryId'>({
  name: 'ecommerce-categories',
  module,
  noun: 'category',
  idField: 'categoryId',
});

export interface Order {
  orderId: string;
  orderNumber: string;
  /** Drawn with the order form, so that sending that form again makes no second order. */
  formKey: string;
  customerId: string;
  customerName: string;
  lines: { productId: string; title: string; quantity: number }[];
  total: number;
  couponId?: string | undefined;
  /**
   * The invoice can be edited after the order is placed, and the order list then reports the
   * invoice's amounts.
   */
  invoiceId: string;
  placedAt: string;
  paymentStatus: string;
  status: OrderStatus;
}

export const orders = defineCollection<Order, 'orderId'>({
  name: 'ecommerce-orders',
  module,
  noun: 'order',
  idField: 'orderId',
  indexes: ['customerId', 'formKey'],
});

export const shoppers = defineCollection<
  { customerId: string; fullName: string; phoneNumber: string; isActive: boolean },
  'customerId'
>({ name: 'ecommerce-customers', module, noun: 'customer', idField: 'customerId', idPrefix: 'shopper' });

export interface Coupon {
  couponId: string;
  code: string;
  type: string;
  /**
   * Read together with `type`: 90,000 on a `fixed` coupon is a sum of money, while 10 on a coupon
   * created without a type takes ten percent off.
   */
  value: number;
  minimumOrderAmount?: number | undefined;
  maximumUses?: number | undefined;
  /**
   * Falls again when an unpaid order that used the coupon is cancelled.
   */
  usedCount: number;
  is_active: boolean;
}

export const coupons = defineCollection<Coupon, 'couponId'>({
  name: 'ecommerce-coupons',
  module,
  noun: 'coupon',
  idField: 'couponId',
});

export interface Review {
  reviewId: string;
  formKey: string;
  productId: string;
  customerName: string;
  isVerifiedBuyer: boolean;
  rating: number;
  title: string;
  body: string;
  status: ReviewStatus;
}

export const reviews = defineCollection<Review, 'reviewId'>({
  name: 'ecommerce-reviews',
  module,
  noun: 'review',
  idField: 'reviewId',
});

export const contentPages = defineCollection<
  { pageId: string; title: string; slug: string; content: string; is_published: boolean; showInFooter: boolean },
  'pageId'
>({ name: 'ecommerce-pages', module, noun: 'page', idField: 'pageId' });

export const shippingZones = defineCollection<
  { zoneId: string; name: string; regions: string[]; rates: ShippingRate[] },
  'zoneId'
>({ name: 'ecommerce-shipping-zones', module, noun: 'shipping zone', idField: 'zoneId', idPrefix: 'zone' });

export const pickup = defineCompanyValue('ecommerce-pickup', { isOffered: true }, { module });

/** `about-us`, then `about-us-2`. */
export function freeSlug(name: string, isTaken: (slug: string) => unknown): string {
  // A name that normalizes to nothing still needs an address, hence the fallback.
  const stem = normalizeStoreSlug(name) || 'untitled';
  let slug = stem;
  // Counting starts at 2 because the bare stem is the first: with `about` and `about-2` taken, the
  // result is `about-3`. `isTaken` must answer synchronously, since a promise is truthy and the
  // loop would not end.
  for (let count = 2; isTaken(slug); count += 1) slug = `${stem}-${count}`;
  return slug;
}
