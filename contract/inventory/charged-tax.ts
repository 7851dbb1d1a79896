import type { Item } from './item.ts';

/** What a document adds to an item's price. Withheld tax is kept back when paying, and makes nothing dearer. */
export function chargedTaxRate({ taxCode, taxRate }: Pick<Item, 'taxCode' | 'taxRate'>): number | undefined {
  return taxCode?.startsWith('wht-') ? 0 : taxRate;
}
