const OTHER_CURRENCIES = new Set(
  'usd dollar dollars dola eur euro euros gbp pound pounds kes ksh kshs ugx ush rwf bif zar aed cny inr'.split(' '),
);

/** The currency other than the shilling that an amount, a heading or a number's format names: "$" or "USD". */
export function otherCurrencyIn(text: string): string | undefined {
  const words = text.match(/\p{Sc}|\p{L}+/gu) ?? [];
  return words.find((word) => /\p{Sc}/u.test(word) || OTHER_CURRENCIES.has(word.toLowerCase()));
}
