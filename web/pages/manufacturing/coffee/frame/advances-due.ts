import { nameKey } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { currencyOf, moneyText, restated } from '#features/manufacturing-records/record-money.ts';

/** What the grower is handed of a payment once the advances that are owed come off it. Nothing where none is owed. */
export function lessAdvances(owed: Map<string, number> | undefined, farmer: string, payable: number, details = {}) {
  const shillings = restated(payable, details);
  const deducted = Math.min(shillings, owed?.get(nameKey(farmer)) ?? 0);
  if (deducted <= 0) return undefined;
  const kept = moneyText(deducted);
  return {
    label: lang(
      `Less the advance of ${kept}, the grower receives`,
      `Baada ya kukata mkopo wa ${kept}, mkulima anapokea`,
    ),
    value: moneyText(payable - (payable * deducted) / shillings, currencyOf(details)),
  };
}
