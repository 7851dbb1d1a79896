/*
 * Puts the meaning of two amounts into words and holds the rule about which currency pairs can be
 * recorded. The hint reuses that rule, so a pair that cannot be saved never shows a rate.
 */
import { BASE_CURRENCY } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';

interface Money {
  amount: number;
  currencyCode: string;
}

/**
 * Refuses two different currencies when neither is shillings. EUR to USD gives a set of two
 * without TZS and returns the text; USD to USD gives a set of one and returns false.
 */
export function foreignSwapRefusal(from: Money, to: Money): string | false {
  const currencies = new Set([from.currencyCode, to.currencyCode]);
  return (
    currencies.size === 2 &&
    !currencies.has(BASE_CURRENCY) &&
    lang(
      'One side has to be shillings — a foreign-to-foreign swap is not supported yet.',
      'Upande mmoja lazima uwe shilingi — kubadilisha sarafu mbili za kigeni bado hakuwezekani.',
    )
  );
}

/** What the two amounts imply, in words. */
export function exchangeRateHint(from: Money, to: Money): string {
  // Also keeps a zero amount out of the division below.
  if (!from.amount || !to.amount) return '';
  if (from.currencyCode === to.currencyCode) {
    return from.amount === to.amount
      ? lang(
          'A straight transfer between your own accounts — no exchange.',
          'Uhamisho wa kawaida kati ya akaunti zako — hakuna ubadilishaji.',
        )
      : lang(
          'Same currency, different amounts. Enter what actually left and what actually arrived.',
          'Sarafu moja, kiasi tofauti. Weka kilichotoka na kilichofika hasa.',
        );
  }
  // The rate is always shillings per foreign unit, whichever way the money went: 257,000 TZS for
  // 100 USD gives 2,570. When neither side is shillings this split means nothing, and the refusal
  // below takes the place of the rate.
  const [shillings, foreign] = from.currencyCode === BASE_CURRENCY ? [from, to] : [to, from];
  const rate = `1 ${foreign.currencyCode} = TSh ${formatNumber(shillings.amount / foreign.amount, 2)}`;
  return (
    foreignSwapRefusal(from, to) ||
    lang(
      `Rate: ${rate}  ·  the difference against your book rate is the bureau’s margin.`,
      `Kiwango: ${rate}  ·  tofauti na kiwango cha vitabu vyako ni faida ya duka la fedha.`,
    )
  );
}
