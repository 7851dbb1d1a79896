import type { Item } from './item.ts';

const STANDARD_VAT = 0.18;

/** What a company charges on whatever names no rate of its own: only a registered one has a VRN. */
export const standardTaxRate = (company?: { vrn?: string | undefined } | null) => (company?.vrn ? STANDARD_VAT : 0);

/**
 * The tax of an item that a module adds by itself, as the item form gives it. Without a VRN it names none, and follows the
 * company once that has one.
 */
export function startingTaxIn(company?: { vrn?: string | undefined } | null): Pick<Item, 'taxCode' | 'taxRate'> {
  const taxRate = standardTaxRate(company);
  return taxRate > 0 ? { taxCode: 'vat-18', taxRate } : {};
}

/** What a document adds to an item's price. Withheld tax is kept back when paying, and makes nothing dearer. */
export function chargedTaxRate({ taxCode, taxRate }: Pick<Item, 'taxCode' | 'taxRate'>): number | undefined {
  return taxCode?.startsWith('wht-') ? 0 : taxRate;
}
