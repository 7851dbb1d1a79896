/*
 * Holds the package catalogue and the functions that turn its raw records into ids, price labels
 * and feature lines. The catalogue is one resource at module level, used by both the buy screen
 * and the upgrade dialog.
 */
import type { HostingPackage } from '#contract/hosting/account-requests.ts';
import { toAmount } from '#contract/money.ts';
import { formatMoney } from '#core/money.ts';
import { createResource } from '#core/requests/resource.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { hosting } from './account.ts';

/** After a price. */
export const shortCycles = vocabulary({
  monthly: ['mo', 'mwezi'],
  quarterly: ['qtr', 'robo'],
  semiannually: ['6mo', 'miezi 6'],
  annually: ['yr', 'mwaka'],
  biennially: ['2yr', 'miaka 2'],
  triennially: ['3yr', 'miaka 3'],
});

export const packageTypes = vocabulary({
  hostingaccount: ['Hosting &.co.tz Domain', 'Hosting na kikoa cha .co.tz'],
  reselleraccount: ['Reseller Hosting', 'Hosting ya kuuza tena'],
  server: ['Dedicated / VPS', 'Seva / VPS'],
  domainregister: ['Domain Registration', 'Usajili wa kikoa'],
  addon: ['Add-on', 'Nyongeza'],
  other: ['One-time Service', 'Huduma ya mara moja'],
});

export const packages = createResource(() => hosting.rows('GET /web-hosting/catalog', 'products?'));

/**
 * `pid` comes first and `id` fills in when it is absent. The result is a number, so "14" becomes
 * 14, and select fields turn it back into text.
 */
export const packageIdOf = (offer: HostingPackage) => Number(offer.pid ?? offer.id);

/** The cycles on offer, cheapest first. */
export function priceOptions({ pricing = {} }: HostingPackage) {
  // Walks the known cycles and not the keys of `pricing`, so other keys in the record are ignored.
  // With monthly 10000, quarterly 0 and annually 100000, the quarterly cycle is dropped and the
  // rest stay in that order. The amounts are compared as they are, not per month.
  return shortCycles.values
    .map((value) => ({ value, price: toAmount(pricing[value]) }))
    .filter(({ price }) => price > 0)
    .toSorted((one, other) => one.price - other.price)
    .map(({ value, price }) => ({ value, label: `${formatMoney(price)}/${shortCycles.label(value)}` }));
}

/** A parsed document runs and loads nothing. */
export function descriptionFeatures(description = '', most = 8): string[] {
  // List items are taken as the features when there are any. Otherwise the plain text is cut at
  // full stops, semicolons, and bullets or hyphens with space on both sides: "10 GB disk; 5
  // mailboxes - free SSL" gives three pieces, while the hyphen in "add-on" cuts nothing. Blank
  // pieces are removed before the limit is applied, so they do not use up places.
  const { body } = new DOMParser().parseFromString(description, 'text/html');
  const listed = Array.from(body.querySelectorAll('li'), (item) => item.textContent);
  const pieces = listed.length > 0 ? listed : body.textContent.split(/[.;]+|\s•\s|\s-\s/);
  return pieces
    .map((piece) => piece.replaceAll(/\s+/g, ' ').trim())
    .filter(Boolean)
    .slice(0, most);
}
