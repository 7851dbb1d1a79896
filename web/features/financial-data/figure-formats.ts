import { roundMoney, toAmount } from '#contract/money.ts';
import { formatDecimal, formatNumber, formatQuantity } from '#core/money.ts';

/** 1,234 or 1,234.50, for cells whose heading carries the unit. */
export function fmtNum(amount: number | null | undefined): string {
  return Number.isInteger(roundMoney(toAmount(amount))) ? formatNumber(amount) : formatDecimal(amount);
}

/** TSh 1.2M, for KPI tiles. Each band keeps to itself, so 999,999 is TSh 1000K. */
export function fmtCurrency(value: number | null | undefined): string {
  const amount = toAmount(value);
  const size = Math.abs(amount);
  if (size >= 1e9) return `TSh ${(amount / 1e9).toFixed(1)}B`;
  if (size >= 1e6) return `TSh ${(amount / 1e6).toFixed(1)}M`;
  return size >= 1000 ? `TSh ${Math.round(amount / 1000)}K` : `TSh ${formatQuantity(amount)}`;
}
