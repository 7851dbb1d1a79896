import { BASE_CURRENCY, currencyCode, roundMoney, toAmount } from '../money.ts';

// Shillings are shown whole, and kept with their cents. What is shown must add up, and paying it must be enough.

type Currency = string | null | undefined;

const isWhole = (currency: Currency) => currencyCode(currency) === BASE_CURRENCY;

interface Totals {
  subtotalAmount: number;
  taxAmount: number;
  totalAmount: number;
}

/** The tax takes the rounding: 1,002.40 and 180.43 make 1,182.83, and are shown as 1,002 + 181 = 1,183. */
export function shownTotals(totals: Totals, currency: Currency): Totals {
  if (!isWhole(currency)) return totals;
  const [subtotalAmount, totalAmount] = [Math.round(totals.subtotalAmount), Math.round(totals.totalAmount)];
  return { subtotalAmount, taxAmount: totalAmount - subtotalAmount, totalAmount };
}

interface Settled {
  totalAmount: number;
  paidAmount: number;
  creditedAmount: number;
  outstandingAmount: number;
}

/** What is left is shown as it may be paid, and what was paid takes the rounding. `heldAmount` was paid beyond the debt. */
export function shownSettlement(document: Settled, currency: Currency): Settled & { heldAmount: number } {
  const shown = (amount: number) => (isWhole(currency) ? Math.round(amount) : roundMoney(amount));
  const paid = toAmount(document.paidAmount);
  const [totalAmount, outstandingAmount] = [shown(document.totalAmount), shown(document.outstandingAmount)];
  const creditedAmount = shown(toAmount(document.creditedAmount));
  const heldAmount = shown(Math.max(paid + toAmount(document.creditedAmount) - document.totalAmount, 0));
  const rest = totalAmount - creditedAmount - outstandingAmount + heldAmount;
  // A server may reckon otherwise; only a rounding is taken.
  const paidAmount = Math.abs(rest - paid) < 2 && paid > 0 ? rest : shown(paid);
  return { totalAmount, paidAmount, creditedAmount, outstandingAmount, heldAmount };
}

/** Whoever pays the sum shown has paid: 78,667 shillings settle 78,666.67, to the cent. */
export function exactPayment(typed: number, owed: number, currency: Currency): number {
  return isWhole(currency) && typed === Math.round(owed) ? owed : typed;
}
