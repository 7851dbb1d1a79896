import { lang } from '#core/language.ts';

/** "60% margin", or nothing when there is no revenue to measure against. */
export function marginText(profit: number, revenue: number): string | undefined {
  const percent = Math.round((profit / revenue) * 100);
  return revenue > 0 ? lang(`${percent}% margin`, `Faida ya ${percent}%`) : undefined;
}
