/*
 * Holds the product that the visitor signs in to and dresses the page for it. The first answer
 * comes from the page's own signs when the module loads, and a native app's id may replace it
 * later. Brand, title and theme colour all derive from that one signal, so they follow such a
 * change by themselves.
 */
import { computed, effect, signal } from '@preact/signals';
import { lang } from '#core/language.ts';
import { getProductId, pageSigns, readAppInfo } from '#core/surface/product.ts';
import { productOfAppId, resolveLoginProduct } from './product-rules.ts';

/**
 * Texts are functions so that lang is asked when they are shown and not when the module loads.
 */
const BRANDS = {
  solvane: {
    name: 'Vexla Events',
    subLine: () => 'Ingia kwenye app yako',
    icon: '/assets/solvane-icon-192.png',
    verifyLabel: () => 'Thibitisha na ufungue Vexla Events',
    themeColour: '#c45c4a',
  },
  pos: {
    name: 'Vexla POS',
    subLine: () => lang('Installed app sign in', 'Ingia kwenye app iliyosakinishwa'),
    icon: '/assets/favicon-01.png',
    verifyLabel: () => lang('Verify and open POS', 'Thibitisha na ufungue POS'),
    themeColour: '#195AFE',
  },
};

export const preferredModule = signal(
  resolveLoginProduct({ ...pageSigns(), search: location.search, productId: getProductId() }),
);

/** Nothing for the business suite, which keeps the page's own look. */
export const productBrand = computed(() => (preferredModule.value ? BRANDS[preferredModule.value] : undefined));

/** A phone app tells its identity only after a moment, and that outranks every other sign. */
export async function pinProductFromNativeAppId(): Promise<void> {
  // An id that names no product gives an empty string, and the earlier answer then stays.
  const product = productOfAppId((await readAppInfo()).id);
  if (product) preferredModule.value = product;
}

effect(() => {
  const brand = productBrand.value;
  if (!brand) return;
  document.title = brand.name;
  document.querySelector('meta[name="theme-color"]')?.setAttribute('content', brand.themeColour);
});
