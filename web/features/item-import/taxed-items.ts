import { chargedTaxRate } from '#contract/inventory/charged-tax.ts';
import { lang } from '#core/language.ts';
import { taxRateOf } from '../add-item/item-taxes.ts';
import type { ImportItem, ParsedImport } from './rows-to-items.ts';

const chargedBy = (taxCode: string) => chargedTaxRate({ taxCode, taxRate: taxRateOf(taxCode) }) ?? 0;

/** The items with the tax that was chosen for them. A price that holds it is stored without, as every price is. */
export function itemsWithTax({ items, taxedPrices }: ParsedImport, taxCode: string): ImportItem[] {
  return items.map((item) => {
    const prices = taxedPrices.map(({ key }) => [key, Number(item[key]) / (1 + chargedBy(taxCode))]);
    return { ...item, ...Object.fromEntries(prices), taxCode, taxRate: taxRateOf(taxCode) };
  });
}

/** Why a price is shown lower than in the file. */
export function takenOutText({ taxedPrices }: ParsedImport, taxCode: string): string {
  if (taxedPrices.length === 0 || chargedBy(taxCode) === 0) return '';
  const headings = taxedPrices.map(({ heading }) => `“${heading}”`).join(', ');
  return lang(
    `${headings}: the tax is taken out of the price, and added again when the item is sold.`,
    `${headings}: kodi inaondolewa kwenye bei, na itaongezwa tena bidhaa ikiuzwa.`,
  );
}
