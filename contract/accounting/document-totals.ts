import { roundMoney } from '#contract/money.ts';

export interface PricedLine {
  quantity: number;
  unitPrice: number;
  taxRate: number;
}

export interface DocumentTotals {
  subtotalAmount: number;
  taxAmount: number;
  totalAmount: number;
}

/** Lines are summed unrounded, so a hundred small lines total the same as one large one. */
export function documentTotals(lines: readonly PricedLine[]): DocumentTotals {
  let subtotal = 0;
  let tax = 0;
  for (const { quantity, unitPrice, taxRate } of lines) {
    subtotal += quantity * unitPrice;
    tax += quantity * unitPrice * taxRate;
  }
  const subtotalAmount = roundMoney(subtotal);
  const taxAmount = roundMoney(tax);
  return { subtotalAmount, taxAmount, totalAmount: roundMoney(subtotalAmount + taxAmount) };
}

/** 18,000 less 7.5% is 16,650. More than 100% counts as 100%: a negative price is a credit note. */
export function discountedPrice(listPrice: number, percent: number): number {
  if (!(percent > 0)) return listPrice;
  return roundMoney(listPrice * (1 - Math.min(percent, 100) / 100));
}

/** 0.075 is 7.5, and 0.07 is 7 rather than 7.000000000000001. */
export function toPercent(fraction: number): number {
  return Number((fraction * 100).toPrecision(12));
}

export function toFraction(percent: number): number {
  return Number((percent / 100).toPrecision(12));
}

/** Of a rate as people type it: 18 and 0.18 both mean 18%. */
export function fractionOf(rate: number): number {
  return rate >= 1 ? toFraction(rate) : rate;
}
