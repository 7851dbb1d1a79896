/*
 * Fills a demo company with an online store and about a month of trade. openStore sets up the
 * store, categories, products, coupons and pages through the API; trade then places backdated
 * orders, pays those that moved on, and submits reviews. The second half finds its products by the
 * SKUs that the first half put on sale, so the order of the two matters.
 */
import { addDays, instantOf, today } from '#contract/calendar-day.ts';
import type { OnlineStore, OrderStatus } from '#contract/ecommerce/records.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { payDocument } from '#server/accounting/documents/payments.ts';
import { itemsDemo } from '#server/inventory/items-demo.ts';
import { defineDemo, type DemoCompany } from '#server/platform/demo.ts';
import { newId } from '#server/platform/store/ids.ts';
import { items } from '#server/stock/items.ts';
import { deliveryChoices, placeOrder, quantityField } from './place-order.ts';
import { categories, products } from './store-records.ts';
import { submitReview } from './submit-review.ts';

const STORE = '/api/ecommerce';

/**
 * The keys are SKUs that the items demo must have made; each becomes a product with this short
 * description.
 */
const GOODS = {
  'CEM-425': 'High-strength cement for columns, beams and slabs.',
  'SHT-28': 'Colour-coated sheets that stand up to coastal air.',
  'PNT-G4': 'A hard, washable gloss for doors and grilles.',
  'TIL-60': 'Porcelain tiles; one box covers 1.44 m².',
  'TNK-2000': 'A three-layer tank with a lid and an outlet.',
  'LED-12': 'Daylight white, with a bayonet fitting.',
  'WHL-65': 'A steel tray on a puncture-proof wheel.',
  'JEM-3': 'A forged three-pound blade on a hardwood handle.',
};

/**
 * Ties the orders and reviews below to the goods above: an SKU that is not on sale here fails to
 * compile.
 */
type Sku = keyof typeof GOODS;

const BUYERS = {
  rehema: { name: 'Rehema Mwinyi', phone: '0754 310 221' },
  godfrey: { name: 'Godfrey Massawe', phone: '0713 482 907' },
  zuhura: { name: 'Zuhura Said', phone: '0786 551 034' },
  daudi: { name: 'Daudi Mwakalinga', phone: '0767 209 815' },
  upendo: { name: 'Upendo Laizer', phone: '0655 743 160' },
};

/**
 * Listed from the oldest to the newest, so that order numbers rise with the dates. An order with a
 * coupon must meet its terms: the tank's goods have to reach 300,000 with tax for UJENZI20, or
 * placeOrder refuses and the demo stops.
 */
const ORDERS: [daysAgo: number, keyof typeof BUYERS, Sku, quantity: number, OrderStatus, coupon?: string][] = [
  [27, 'rehema', 'CEM-425', 10, 'delivered', 'KARIBU10'],
  [22, 'godfrey', 'SHT-28', 8, 'delivered'],
  [18, 'zuhura', 'PNT-G4', 3, 'delivered', 'KARIBU10'],
  [14, 'daudi', 'WHL-65', 1, 'cancelled'],
  [11, 'rehema', 'TIL-60', 6, 'delivered'],
  [7, 'upendo', 'TNK-2000', 1, 'shipped', 'UJENZI20'],
  [3, 'godfrey', 'CEM-425', 15, 'processing'],
  [1, 'daudi', 'JEM-3', 4, 'pending'],
  [1, 'zuhura', 'LED-12', 12, 'pending'],
];

/**
 * Ratings are text because submitReview is given a form as a visitor would type it. The last entry
 * is left unapproved, so the demo also has a review that waits.
 */
const REVIEWS: [keyof typeof BUYERS, Sku, rating: string, title: string, body: string, isApproved: boolean][] = [
  ['rehema', 'CEM-425', '5', 'Fresh stock', 'It reached our site in Tegeta the same afternoon.', true],
  ['godfrey', 'SHT-28', '4', 'Mabati imara', 'Yamefika salama, na rangi ni nzuri.', true],
  ['upendo', 'LED-12', '3', 'Bright enough', 'Please stock the screw fitting too.', false],
];

const PAGES = {
  'About Us': 'Kilimanjaro Hardware supplies builders from its yards in Dar es Salaam and Arusha.',
  'Delivery and Returns': 'Orders placed by noon leave the same day. Unopened goods may come back within seven days.',
};

async function openStore({ api, context }: DemoCompany): Promise<void> {
  const store = await api.post<OnlineStore>(`${STORE}/stores`, {
    storeName: 'Kilimanjaro Hardware Online',
    storeSlug: 'kilimanjaro-hardware',
    description: 'Cement, steel, roofing and finishes, delivered to your site.',
    contactEmail: 'shop@kilimanjarohardware.test',
    contactPhone: '+255 754 100 200',
    storeStatus: 'published',
  });
  await api.put(`${STORE}/stores/${store.store_id}/theme`, { themeKey: 'hardware' });
  // Has to come before the products, which look up their category by the item's category name.
  await api.post(`${STORE}/categories/sync-from-inventory`);
  for (const [sku, shortDescription] of Object.entries(GOODS)) {
    const item = items.findBy(context, { sku });
    const categoryId = categories.findBy(context, { name: item?.category ?? '' })?.categoryId;
    await api.post(`${STORE}/products`, { inventoryItemId: item?.itemId, categoryId, shortDescription });
  }
  await api.post(`${STORE}/coupons`, { code: 'KARIBU10', value: 10, maximumUses: 100 });
  // 20,000 off, however large the order, once the goods come to 300,000.
  await api.post(`${STORE}/coupons`, { code: 'UJENZI20', type: 'fixed', value: 20_000, minimumOrderAmount: 300_000 });
  for (const [title, text] of Object.entries(PAGES)) {
    const content = `<h1>${title}</h1><p>${text}</p>`;
    await api.post(`${STORE}/pages`, { title, content, is_published: true, showInFooter: true });
  }
}

/**
 * Calls placeOrder directly instead of going through the API, because only so can it pass a moment
 * in the past.
 */
async function trade({ api, context }: DemoCompany): Promise<void> {
  const productOf = (sku: Sku) =>
    products.findBy(context, { inventoryItemId: items.findBy(context, { sku })?.itemId ?? '' })?.productId ?? '';
  // The first choice serves for every order. With no choices this is undefined, and the orders
  // simply get no delivery line.
  const delivery = deliveryChoices(context)[0]?.key;

  for (const [daysAgo, buyer, sku, quantity, status, coupon] of ORDERS) {
    const day = addDays(today(), -daysAgo);
    // Each order needs a form key of its own; with a shared one placeOrder would return the first
    // order again and again.
    const typed = { ...BUYERS[buyer], formKey: newId('form'), delivery, coupon };
    const goods = { [quantityField(productOf(sku))]: String(quantity) };
    // The order passes the same checks as a visitor's, so the head office must have enough stock
    // for all of these quantities together. The given moment also sets the invoice's date.
    const order = placeOrder(context, { ...typed, ...goods }, instantOf(`${day}T10:30`));
    // Orders that are being handled, shipped or delivered are paid in full on the day they were
    // placed; pending and cancelled ones stay unpaid.
    if (status !== 'pending' && status !== 'cancelled') {
      const payment = { paidAmount: order.total, paymentMethod: 'mobile_money', paymentDate: day };
      payDocument(context, documents.get(context, order.invoiceId), payment);
    }
    // Set last, as every order starts out as pending and the payment goes against its invoice
    // first.
    await api.put(`${STORE}/orders/${order.orderId}/status`, { status });
  }

  for (const [buyer, sku, rating, title, body, isApproved] of REVIEWS) {
    const typed = { ...BUYERS[buyer], formKey: newId('form'), productId: productOf(sku), rating, title, body };
    const { reviewId } = submitReview(context, typed);
    if (isApproved) await api.put(`${STORE}/reviews/${reviewId}`, { status: 'approved' });
  }
}

export const storeDemo = defineDemo({
  name: 'online-store',
  needs: [itemsDemo],
  // Must run one after the other: trade looks up products, coupons and categories' goods that
  // exist only once openStore has finished.
  async fill(company) {
    await openStore(company);
    await trade(company);
  },
});
