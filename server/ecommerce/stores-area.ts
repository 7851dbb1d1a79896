/*
 * Lets a company set up its online store: its details and addresses, its theme, a check of its
 * domain and a suggested design. Input passes through the schemas first, which also normalise the
 * slug and the domain, so the later steps compare and store the normalised forms. A store save
 * then goes through prepare, which holds a company to one store and refuses addresses that another
 * tenant uses. The theme is saved by its own route, which merges what was sent into what the store
 * already has.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { normalizeHex } from '#contract/ecommerce/colour-harmony.ts';
import type { OnlineStore, StoreTheme } from '#contract/ecommerce/records.ts';
import { normalizeCustomDomain, normalizeStoreSlug } from '#contract/ecommerce/store-address.ts';
import { STORE_FONTS } from '#contract/ecommerce/themes.ts';
import { emailAddress, longText, requiredName, shortText } from '#contract/field-shapes.ts';
import { askModel } from '#server/outside/language-model.ts';
import { checkStoreDomain } from '#server/outside/name-service.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { serve } from '#server/platform/serve.ts';
import { type Store, STORE_AREA, stores } from './store-records.ts';
import { suggestTheme } from './writer-rules.ts';

/**
 * Needs at least one dot, labels that begin and end with a letter or digit, and a last label of
 * two or more letters: shop.example.com passes, while localhost and -shop.com fail. Capitals fail
 * too, so both places that use it normalise the domain first.
 */
const DOMAIN = /^(?:[a-z\d](?:[a-z\d-]*[a-z\d])?\.)+[a-z]{2,}$/u;

const text = v.optional(shortText, '');
const status = v.picklist(['published', 'draft']);

/**
 * An empty contact email or custom domain is valid, which lets an owner clear the field. The
 * domain is checked after it is normalised, so the pattern sees the form that will be stored.
 */
const storeInput = v.object({
  storeName: requiredName(inBoth(['Store name is required.', 'Jina la duka linahitajika.'])),
  storeSlug: v.pipe(text, v.transform(normalizeStoreSlug)),
  description: v.optional(longText, ''),
  contactEmail: v.optional(
    v.union([v.literal(''), emailAddress], inBoth(['Not a valid email address.', 'Barua pepe si sahihi.'])),
    '',
  ),
  contactPhone: text,
  seoTitle: text,
  seoDescription: v.optional(longText, ''),
  customDomain: v.pipe(
    text,
    v.transform(normalizeCustomDomain),
    v.check(
      (domain) => domain === '' || DOMAIN.test(domain),
      inBoth(['The custom domain is not a domain name.', 'Ulichoandika kwenye “Custom domain” si jina la domain.']),
    ),
  ),
  storeStatus: v.optional(status, 'draft'),
  store_status: v.optional(status),
});

/**
 * Checks the colour but does not rewrite it, so it is stored as typed. An empty string passes and
 * differs from leaving the field out: mergedTheme puts the empty string in place of the old
 * colour, but keeps the old colour when nothing was sent.
 */
const colour = v.optional(
  v.pipe(
    v.string(),
    v.check(
      (given) => given === '' || Boolean(normalizeHex(given)),
      inBoth(['Enter a colour such as #1b2e5a.', 'Weka rangi kama #1b2e5a.']),
    ),
  ),
);

const themeInput = v.object({
  themeKey: requiredName(inBoth(['Select a theme first', 'Chagua mandhari kwanza'])),
  primaryColor: colour,
  accentColor: colour,
  secondaryColor: colour,
  dangerColor: colour,
  backgroundColor: colour,
  darkModeBg: colour,
  fontFamily: v.optional(
    v.pipe(
      v.string(),
      v.check(
        (font) => STORE_FONTS.includes(font),
        inBoth(['That font is not offered.', 'Aina hiyo ya herufi haipatikani.']),
      ),
    ),
  ),
  showBanner: v.optional(v.boolean()),
  bannerText: v.optional(shortText),
  tagline: v.optional(shortText),
  heroSubtitle: v.optional(shortText),
  ctaText: v.optional(shortText),
});

/** An AI design sends only colours and a font, and leaves the store's own words as they are. */
function mergedTheme(sent: v.InferOutput<typeof themeInput>, kept: StoreTheme = {}): StoreTheme {
  // The ?? operator falls back on undefined or null alone, so false and empty strings count as
  // sent. With showBanner false over a kept true the banner is turned off, and an empty tagline
  // clears the old one.
  return {
    theme_key: sent.themeKey,
    primary_color: sent.primaryColor ?? kept.primary_color,
    accent_color: sent.accentColor ?? kept.accent_color,
    secondary_color: sent.secondaryColor ?? kept.secondary_color,
    danger_color: sent.dangerColor ?? kept.danger_color,
    background_color: sent.backgroundColor ?? kept.background_color,
    font_family: sent.fontFamily ?? kept.font_family,
    show_banner: sent.showBanner ?? kept.show_banner,
    banner_text: sent.bannerText ?? kept.banner_text,
    tagline: sent.tagline ?? kept.tagline,
    hero_subtitle: sent.heroSubtitle ?? kept.hero_subtitle,
    cta_text: sent.ctaText ?? kept.cta_text,
    dark_mode_bg: sent.darkModeBg,
  };
}

/**
 * Renames the stored fields to the names the contract uses. Of the theme it gives the key alone;
 * the GET route sends the full theme beside it.
 */
function presentStore(store: Store): OnlineStore {
  return {
    store_id: store.storeId,
    store_slug: store.storeSlug,
    store_name: store.storeName,
    store_status: store.storeStatus,
    theme_key: store.theme?.theme_key,
    custom_domain: store.customDomain,
    description: store.description,
    contact_email: store.contactEmail,
    contact_phone: store.contactPhone,
    seo_title: store.seoTitle,
    seo_description: store.seoDescription,
  };
}

/**
 * Slugs and domains must be unique across tenants, because the storefront finds a store by its
 * slug alone.
 */
function requireFreeAddresses(context: TenantContext, { storeSlug, customDomain }: v.InferOutput<typeof storeInput>) {
  // A match in the caller's own tenant does not count, so a store can be saved again with its
  // address unchanged. An empty slug or domain is not looked up, since many stores may have no
  // domain of their own.
  const isTaken = (match: { storeSlug: string } | { customDomain: string }) =>
    stores.acrossTenants(context, match).some(({ tenantId }) => tenantId !== context.tenantId);
  if (storeSlug && isTaken({ storeSlug }))
    refuse(409, 'slug_taken', [
      `Another store has the address ${storeSlug}.`,
      `Duka jingine lina anwani ${storeSlug}.`,
    ]);
  if (customDomain && isTaken({ customDomain }))
    refuse(409, 'domain_taken', [`Another store uses ${customDomain}.`, `Duka jingine linatumia ${customDomain}.`]);
}

export const storesArea = defineArea({
  ...STORE_AREA,
  routes: [
    serve('GET /ecommerce/stores', (context) => {
      // A company has at most one store, so the first in the list is the one. Before it exists
      // both fields are null, and a store with no theme yet gives a null theme.
      const [store] = stores.list(context);
      return { store: store ? presentStore(store) : null, theme: store?.theme ?? null };
    }),
    serveCollection(stores, {
      path: '/ecommerce/stores',
      listKey: 'stores',
      omit: ['list', 'read', 'delete'],
      body: storeInput,
      // Without a previous record this is a new store, and one that already exists refuses it. The
      // status can arrive under two names: storeStatus defaults to draft, so it cannot show
      // whether it was sent, while store_status has no default and wins when present. Sending
      // store_status 'published' alone therefore stores 'published', and the second name is not
      // kept on the record.
      prepare(context, { store_status: published, ...input }, previous) {
        if (!previous && stores.count(context) > 0)
          refuse(409, 'already_exists', ['This company already has a store.', 'Kampuni hii tayari ina duka.']);
        requireFreeAddresses(context, input);
        return { ...input, storeStatus: published ?? input.storeStatus };
      },
      present: (_context, store) => presentStore(store),
    }),
    serve('PUT /ecommerce/stores/:storeId/theme', { body: themeInput }, (context) => {
      // The stored theme is read before the update, as fields missing from the request are filled
      // from it.
      const store = stores.get(context, context.params.storeId);
      const theme = mergedTheme(context.body, store.theme);
      stores.update(context, store.storeId, { theme });
      return theme;
    }),
    serve('GET /ecommerce/stores/validate-domain', ({ query }) => {
      const domain = normalizeCustomDomain(query.domain ?? '');
      if (!DOMAIN.test(domain))
        refuse(400, 'invalid_domain', [
          'The custom domain is not a domain name.',
          'Ulichoandika kwenye “Custom domain” si jina la domain.',
        ]);
      return checkStoreDomain(domain);
    }),
    serve('POST /ecommerce/suggest-theme', { body: v.object({ businessType: longText, storeName: text }) }, (context) =>
      askModel(context, context.body, suggestTheme),
    ),
  ],
});
