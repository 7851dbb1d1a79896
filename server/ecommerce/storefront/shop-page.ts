/*
 * Draws the store's front page: a notice, the hero, a card for each visible offer, and the order
 * and review forms. It needs no script, because the quantity boxes sit in the product cards and
 * are tied to the order form by its id. A refused form comes back through the same page with its
 * message, its status and what the visitor typed. After a successful send, the query says which
 * thanks to show.
 */
import { randomUUID } from 'node:crypto';
import { html } from 'hono/html';
import { ratingStars } from '#contract/ecommerce/records.ts';
import { getStorefrontPath } from '#contract/ecommerce/store-address.ts';
import { say } from '#server/platform/language.ts';
import type { Refusal } from '#server/platform/refuse.ts';
import { deliveryChoices, priceField, quantityField, shillings, type Typed } from '../place-order.ts';
import { type Offer, visibleOffers } from '../shelf.ts';
import { orders, type Review, reviews } from '../store-records.ts';
import { framed, lookOf, type Visit } from './frame.ts';

/**
 * `form` tells which of the two forms was refused, so that only that one is filled in again.
 */
interface RefusedForm {
  form: 'order' | 'review';
  typed: Typed;
  refusal: Refusal;
}

/**
 * A field not yet typed is undefined and prints as an empty value; a missing `need` prints
 * nothing.
 */
function input(typed: Typed, name: string, label: string, need?: 'required') {
  return html`<label>${label}<input name="${name}" value="${typed[name]}" ${need} /></label>`;
}

function select(typed: Typed, name: string, label: string, options: [value: string, text: string][]) {
  const choices = options.map(
    ([value, text]) => html`<option value="${value}" ${typed[name] === value && 'selected'}>${text}</option>`,
  );
  return html`<label
    >${label}<select name="${name}">
      ${choices}
    </select></label
  >`;
}

/**
 * `path` serves as both the form's id and the end of its address, so the quantity boxes depend on
 * it being `orders`. The path is joined without a slash, so the store's home path has to end in
 * one. Each drawing gets a new form key: sending one drawn form twice repeats the key, while a
 * form drawn again after a refusal has a fresh one.
 */
function form({ store }: Visit, path: string, title: string, typed: Typed, fields: unknown[], button: string) {
  const action = getStorefrontPath(store.storeSlug) + path;
  return html`<form
    id="${path}"
    class="card"
    aria-label="${title}"
    method="post"
    action="${action}"
    enctype="multipart/form-data"
  >
    <h2>${title}</h2>
    <input type="hidden" name="formKey" value="${randomUUID()}" />
    ${input(typed, 'name', say(['Name', 'Jina']), 'required')}
    ${input(typed, 'phone', say(['Phone', 'Simu']), 'required')} ${fields}
    <button>${button}</button>
  </form>`;
}

function orderForm(visit: Visit, typed: Typed) {
  // The option's value is the delivery key and its text the readable parts; `filter` drops a
  // missing estimate so that no stray dot is left.
  const rates = deliveryChoices(visit.context).map(({ key, methodName, price, estimatedDays }): [string, string] => [
    key,
    [methodName, shillings(price), estimatedDays].filter(Boolean).join(' · '),
  ]);
  // Without delivery choices the first entry is false, which the template leaves out.
  const fields = [
    rates.length > 0 && select(typed, 'delivery', say(['Delivery', 'Usafirishaji']), rates),
    input(typed, 'coupon', say(['Coupon', 'Kuponi'])),
  ];
  return form(visit, 'orders', say(['Your order', 'Oda yako']), typed, fields, say(['Place order', 'Weka oda']));
}

function reviewForm(visit: Visit, offers: readonly Offer[], typed: Typed) {
  const fields = [
    select(
      typed,
      'productId',
      say(['Product', 'Bidhaa']),
      offers.map(({ product }) => [product.productId, product.ecomTitle]),
    ),
    select(
      typed,
      'rating',
      say(['Rating', 'Alama']),
      [5, 4, 3, 2, 1].map((rating) => [String(rating), ratingStars(rating)]),
    ),
    input(typed, 'title', say(['Title', 'Kichwa'])),
    input(typed, 'body', say(['Review', 'Maoni'])),
  ];
  const title = say(['Write a review', 'Andika maoni']);
  return form(visit, 'reviews', title, typed, fields, say(['Send review', 'Tuma maoni']));
}

/**
 * An offer without a stock figure counts as unlimited through the default of Infinity. The price
 * is checked first, so an unpriced product asks for an enquiry even when it is out of stock.
 */
function quantityBox({ product, price, priceWithTax, stock = Infinity }: Offer, typed: Typed) {
  if (price <= 0) return html`<p>${say(['Ask us for the price', 'Tuulize bei'])}</p>`;
  if (stock < 1) return html`<p>${say(['Out of stock', 'Imeisha'])}</p>`;
  // Both inputs name the `orders` form because they are drawn outside it. The hidden one sends
  // back the price shown, with tax, so that an order can be refused if the price has changed
  // since. It comes from the current offer and not from `typed`, so after such a refusal the page
  // carries the new price.
  const name = quantityField(product.productId);
  return html`<label class="quantity">
    ${say(['Quantity', 'Idadi'])}
    <input
      form="orders"
      type="number"
      min="0"
      name="${name}"
      value="${typed[name]}"
      aria-label="${say([`Quantity of ${product.ecomTitle}`, `Idadi ya ${product.ecomTitle}`])}"
    />
    <input form="orders" type="hidden" name="${priceField(product.productId)}" value="${priceWithTax}" />
  </label>`;
}

function productCard({ product, priceWithTax }: Offer, approved: readonly Review[], quantity: unknown) {
  // Inventory names its pictures without the prefix.
  const picture = product.images[0]?.replace(/^\/(?!api\/)/u, '/api/');
  return html`<li class="card">
    ${picture && html`<img src="${picture}" alt="" loading="lazy" />`}
    <h2>${product.ecomTitle}</h2>
    <p>${product.shortDescription}</p>
    ${approved.map(
      ({ rating, title, body, customerName }) =>
        html`<blockquote>
          ${ratingStars(rating)} <strong>${title}</strong> ${body} <cite>${customerName}</cite>
        </blockquote>`,
    )}
    ${priceWithTax > 0 && html`<p class="price">${shillings(priceWithTax)}</p>`} ${quantity}
  </li>`;
}

function thanks({ context, query }: Visit): string | undefined {
  // `query.order` holds the form key, not the order number. A key that matches no order falls
  // through to the review thanks, which in turn needs `query.review`.
  const order = query.order ? orders.findBy(context, { formKey: query.order }) : undefined;
  if (order) {
    const [number, total] = [order.orderNumber, shillings(order.total)];
    return say([`Thank you. Order ${number} comes to ${total}.`, `Asante. Jumla ya oda ${number} ni ${total}.`]);
  }
  return (
    query.review &&
    say([
      'Thank you. Your review will appear once the store has approved it.',
      'Asante. Maoni yako yataonekana duka likishayaidhinisha.',
    ])
  );
}

export function shopPage(visit: Visit, refused?: RefusedForm): Response {
  const { context, store } = visit;
  const { values } = lookOf(visit);
  const offers = visibleOffers(context);
  // Grouped once for the whole page; a product without approved reviews has no entry, hence the
  // empty list below.
  const approved = Map.groupBy(reviews.list(context, { status: 'approved' }), ({ productId }) => productId);
  // When this is false, for a draft store or one with no offers, the quantity boxes and both forms
  // are left out, the review form included.
  const takesOrders = store.storeStatus === 'published' && offers.length > 0;
  const typedIn = (name: RefusedForm['form']) => (refused?.form === name ? refused.typed : {});
  const notice = thanks(visit);
  const cards = offers.map((offer) =>
    productCard(
      offer,
      approved.get(offer.product.productId) ?? [],
      takesOrders && quantityBox(offer, typedIn('order')),
    ),
  );
  // `||` lets an empty tagline or subtitle fall back to the store's name or description.
  const content = html`${refused && html`<p class="card refusal" role="alert">${refused.refusal.message}</p>`}
    ${notice && html`<p class="card" role="status">${notice}</p>`}
    <section class="hero">
      <h1>${values.tagline || store.storeName}</h1>
      <p>${values.heroSubtitle || store.description}</p>
      <a href="#products">${values.ctaText}</a>
    </section>
    <ul id="products">
      ${cards}
    </ul>
    ${takesOrders && html`<div class="forms">${orderForm(visit, typedIn('order'))} ${reviewForm(visit, offers, typedIn('review'))}</div>`}`;
  // Without a refusal the status is undefined, so the default of 200 in `framed` applies.
  return framed(visit, store.seoTitle || store.storeName, content, refused?.refusal.status);
}
