/*
 * Counts the trips for each product and pairs them with the product's royalty per trip; royaltyDue
 * then totals those rows. Grouping is by current product name, so trips recorded under an earlier
 * name join the rest.
 */
import { detailText } from '#contract/manufacturing/action.ts';
import { isCustomerSale } from '#contract/manufacturing/crushing/chain.ts';
import { currentName, productNamed } from '#contract/manufacturing/crushing/products.ts';
import type { Product } from '#contract/manufacturing/crushing/settings.ts';
import { sumBy } from '#contract/money.ts';
import type { Records } from '../frame/figures.ts';

/** Trips are the sale passes. Only where there are none are they the invoiced tickets. A rate of 0 is not set. */
export function royaltyByProduct(passes: Records, tickets: Records, products: readonly Product[]) {
  // The choice is all or nothing: a single sale pass leaves out every ticket, so a load that has
  // both is not counted twice.
  const sales = passes.filter(({ details }) => isCustomerSale(details));
  const trips = sales.length > 0 ? sales : tickets.filter(({ details }) => detailText(details, 'Invoice ref'));
  // An unknown product, a missing rate and a negative rate all give 0.
  return [...Map.groupBy(trips, ({ details }) => currentName(products, detailText(details, 'Product')))].map(
    ([name, own]) => ({
      name: name || '—',
      trips: own.length,
      rate: Math.max(Number(productNamed(products, name)?.madiniRoyaltyPerTrip) || 0, 0),
    }),
  );
}

/**
 * 10 trips at 2000 and 5 trips without a rate give 20000.
 */
export const royaltyDue = (rows: ReturnType<typeof royaltyByProduct>) => sumBy(rows, ({ trips, rate }) => trips * rate);
