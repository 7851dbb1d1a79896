import { chargedTaxRate } from '#contract/inventory/charged-tax.ts';
import { detailNumber, type Details, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { VAT_KEY } from '#contract/manufacturing/trade-lines.ts';
import { roundMoney } from '#contract/money.ts';
import { isSameName } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { tenant } from '#core/session/session-store.ts';
import { catalogue as inventory } from '#features/item-catalogue/catalogue.ts';

export const STANDARD_VAT_PCT = 18;

/** Only a company with a VRN has VAT in its prices. */
export const chargesVat = () => Boolean(tenant.value?.vrn);

/** In percent: the rate of the item in Inventory, else that of the last sale of it, else `otherwise`. */
export function usualVat(
  name: string,
  sales: readonly ManufacturingAction[],
  nameOf: (sale: Details) => string,
  otherwise: number,
): number {
  const isIt = (other: string) => isSameName(other, name);
  const item = inventory.data?.find((known) => isIt(known.name));
  const rate = item && chargedTaxRate(item);
  if (rate !== undefined) return roundMoney(rate * 100);
  const last = sales.findLast(({ details }) => VAT_KEY in details && isIt(nameOf(details)));
  return last ? detailNumber(last.details, VAT_KEY) : otherwise;
}

/** The usual two, and the one that is in force if it is another. */
export const vatOptions = (now: number) =>
  [...new Set([STANDARD_VAT_PCT, 0, now])].map((value) => ({
    value,
    label: value === 0 ? lang('No VAT', 'Bila VAT') : lang(`VAT ${value}% included`, `Pamoja na VAT ${value}%`),
  }));
