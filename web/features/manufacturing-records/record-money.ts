import { detailNumber, type Details, detailText } from '#contract/manufacturing/action.ts';
import { BASE_CURRENCY, currencyCode } from '#contract/money.ts';
import { rateFor } from '#core/exchange-rates.ts';
import { formatMoney, formatNumber } from '#core/money.ts';

export const currencyOf = (details: Details) => currencyCode(detailText(details, 'Currency'));

/** An amount of a record in shillings, at the rate that was frozen with it. */
export function restated(amount: number, details: Details): number {
  const currency = currencyOf(details);
  if (currency === BASE_CURRENCY) return amount;
  const frozen = detailNumber(details, 'Exchange rate');
  return amount * (frozen > 0 ? frozen : rateFor(currency, 1));
}

/** TZS 1,235 or -TZS 1,235, to the nearest shilling; USD 1,234.50 in any other currency. */
export function moneyText(amount: number, currency = BASE_CURRENCY): string {
  if (currency !== BASE_CURRENCY) return formatMoney(amount, currency);
  const whole = Math.round(amount);
  return `${whole < 0 ? '-' : ''}TZS ${formatNumber(Math.abs(whole))}`;
}
