import { capitalise } from '#contract/wording.ts';

export interface SplitFigure {
  amount: string;
  /** The currency or unit, empty when the text has none. */
  unit: string;
}

const measured = /^([-−]?[\d.,]+[kmb]?)\s*(kg|t|l|%|ac|acres|km)$/i;
const priced = /^([-−(])?\s*([A-Za-z]{1,4}\.?|[$€£])\s*([-−]?[\d.,]+[KMB]?)\)?$/;

/** "TSh 1,210,000" and "340 L" are shown with the number large and the unit small; "(TSh 5)" is -5. */
export function splitFigure(text: string): SplitFigure {
  const trimmed = text.trim();
  const [, quantity, unit] = measured.exec(trimmed) ?? [];
  if (quantity && unit) return { amount: quantity, unit };
  const [, sign, currency, amount] = priced.exec(trimmed) ?? [];
  if (currency && amount) return { amount: sign ? `-${amount}` : amount, unit: currency };
  return { amount: trimmed, unit: '' };
}

export function isNegativeFigure(text: string): boolean {
  return /^[-−]/.test(splitFigure(text).amount);
}

/** A name stored in capitals does not shout: "ASHA JUMA" is greeted as "Asha". */
export function greetingName(name: string): string {
  const [word = ''] = name.trim().split(/\s+/, 1);
  return capitalise(word.toLowerCase());
}
