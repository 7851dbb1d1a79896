/*
 * Works out the short hints that the item editor shows beside its values: how near an expiry date
 * is, and what profit a price leaves. A hint comes as text with a tone, and undefined means that
 * there is nothing to show.
 */
import { daysBetween, today } from '#contract/calendar-day.ts';
import { EXPIRY_SOON_DAYS } from '#contract/inventory/expiry.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import type { Tone } from '#ui/theme/tone.ts';

export function expiryHint(expiryDate: string, day = today()): { text: string; tone: Tone } | undefined {
  if (!expiryDate) return undefined;
  const daysLeft = daysBetween(day, expiryDate);
  // daysLeft is negative once the date is past: three days after it gives -3, and the text needs
  // 3.
  const count = Math.abs(daysLeft);
  const days = counted(count, 'day');

  if (daysLeft < 0) {
    const text = lang(
      `Already expired ${days} ago. It will not be sellable until it is disposed of or returned.`,
      `Tayari imeisha muda kwa siku ${count}. Haitauzika mpaka itupwe au irudishwe.`,
    );
    return { text, tone: 'danger' };
  }
  if (daysLeft === 0) {
    return {
      text: lang('Expires today — still sellable today only.', 'Inaisha leo — bado inauzika leo tu.'),
      tone: 'warning',
    };
  }
  return {
    text: lang(`Expires in ${days}.`, `Inaisha baada ya siku ${count}.`),
    tone: daysLeft <= EXPIRY_SOON_DAYS ? 'warning' : 'neutral',
  };
}

export function signTone(amount: number): Tone {
  if (amount === 0) return 'neutral';
  return amount > 0 ? 'success' : 'danger';
}

/**
 * The margin is a share of the price, not of the cost: price 1000 and cost 800 leave 200, shown as
 * 20.0%. A cost of 1200 gives -20.0% and the danger tone.
 */
export function calcProfitMargin(
  price: number,
  cost: number,
  currency: string,
): { value: string; detail: string; tone: Tone } | undefined {
  // Both missing comes first, so that the two cases below can ask for the one figure that is
  // lacking. Past them the price is above 0 and can be divided by.
  if (price <= 0 && cost <= 0) return undefined;
  if (cost <= 0)
    return {
      value: '—',
      detail: lang('Enter cost price to see margin', 'Weka bei ya kununua uone faida'),
      tone: 'neutral',
    };
  if (price <= 0)
    return {
      value: '—',
      detail: lang('Enter selling price to see margin', 'Weka bei ya kuuza uone faida'),
      tone: 'neutral',
    };

  const profit = price - cost;
  const amount = `${currency} ${formatNumber(profit, 2)}`;
  return {
    value: `${((profit / price) * 100).toFixed(1)}%`,
    detail: lang(`(${amount} per unit)`, `(${amount} kwa kimoja)`),
    tone: signTone(profit),
  };
}
