import { OVERDUE_BUCKETS } from '#contract/hosting/billing.ts';
import { lang } from '#core/language.ts';

export function ageingOptions(counts?: Partial<Record<string, number>>) {
  return OVERDUE_BUCKETS.map((value) => {
    const days = value.replace('-', '–');
    return { value, label: lang(`${days} days`, `Siku ${days}`) + (counts ? ` (${counts[value] ?? 0})` : '') };
  });
}

export const isDueBetween = (day: string, from: string, to: string) =>
  (!from && !to) || (day !== '' && day >= from && (!to || day <= to));
