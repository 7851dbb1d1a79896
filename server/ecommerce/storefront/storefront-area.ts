/*
 * Serves the public pages of a store and takes the orders and reviews that visitors post from
 * them. The routes turn the slug in the address into a visit through openStore, which holds the
 * store, its tenant's context and the query. Reading routes hand the visit to a page, while
 * posting routes go through receive, which answers with a redirect or draws the shop page again
 * with the refusal.
 */
import * as v from 'valibot';
import { getStorefrontPath } from '#contract/ecommerce/store-address.ts';
import { defineArea } from '#server/platform/area.ts';
import { forTenant, type Services, type TenantContext } from '#server/platform/context.ts';
import { Refusal, refuse } from '#server/platform/refuse.ts';
import type { RequestParts } from '#server/platform/route.ts';
import { servePublic } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { placeOrder, type Typed } from '../place-order.ts';
import { contentPages, stores } from '../store-records.ts';
import { submitReview } from '../submit-review.ts';
import { contentPage, type Visit } from './frame.ts';
import { shopPage } from './shop-page.ts';

type VisitRequest = Services & RequestParts<'/:slug'>;

const texts = v.record(v.string(), v.string());

/**
 * A visitor names a store and not a tenant, so the slug is looked up across tenants, and the store
 * found decides whose context the rest of the request works in.
 */
function openStore(request: VisitRequest): Visit {
  const store = stores.acrossTenants(request, { storeSlug: request.params.slug })[0] ?? refuseAsMissing('store');
  return { context: forTenant(request, store.tenantId), store, query: request.query };
}

/** A refused form is drawn again with what was typed. An accepted one leads to a page that can be reloaded. */
function receive(form: 'order' | 'review', accept: (context: TenantContext, typed: Typed) => { formKey: string }) {
  return (request: VisitRequest & { body: Typed }) => {
    const visit = openStore(request);
    const { context, store } = visit;
    try {
      // Refused inside the try, so a store that is not published still gets its page drawn with
      // the typed form and this message.
      if (store.storeStatus !== 'published')
        refuse(409, 'store_not_published', ['This store is not open yet.', 'Duka hili bado halijafunguliwa.']);
      const { formKey } = context.db.transaction(() => accept(context, request.body));
      // With form 'order' and key k1 the address ends in ?order=k1. Status 303 makes the browser
      // fetch it with GET.
      const location = `${getStorefrontPath(store.storeSlug)}?${form}=${encodeURIComponent(formKey)}`;
      return new Response(null, { status: 303, headers: { location } });
    } catch (failure) {
      if (!(failure instanceof Refusal)) throw failure;
      return shopPage(visit, { form, typed: request.body, refusal: failure });
    }
  };
}

/** Stands in for the production server's storefront. */
export const storefrontArea = defineArea({
  modules: [],
  routes: [
    servePublic('GET /ecommerce/store/:slug/', (request) => shopPage(openStore(request))),
    servePublic('GET /ecommerce/store/:slug/pages/:page', (request) => {
      const visit = openStore(request);
      // The filter treats an unpublished page like an unknown one.
      const page = contentPages.findBy(visit.context, { slug: request.params.page, is_published: true });
      return contentPage(visit, page);
    }),
    servePublic('POST /ecommerce/store/:slug/orders', { body: texts }, receive('order', placeOrder)),
    servePublic('POST /ecommerce/store/:slug/reviews', { body: texts }, receive('review', submitReview)),
  ],
});
