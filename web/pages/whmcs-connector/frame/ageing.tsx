/*
 * Pairs the overdue choices and the due date test with the two date fields that edit the range
 * through the caller's signals.
 */
import type { Signal } from '@preact/signals';
import { OVERDUE_BUCKETS } from '#contract/hosting/billing.ts';
import { lang } from '#core/language.ts';
import { DateField } from '#ui/form/date-field.tsx';

export function ageingOptions(counts?: Partial<Record<string, number>>) {
  return OVERDUE_BUCKETS.map((value) => {
    const days = value.replace('-', '–');
    return { value, label: lang(`${days} days`, `Siku ${days}`) + (counts ? ` (${counts[value] ?? 0})` : '') };
  });
}

/**
 * Both ends count: from '2024-03-01' to '2024-03-31' takes in the 31st. With `from` empty, `day >=
 * from` holds for every day, so only `to` needs its own check for emptiness.
 */
export const isDueBetween = (day: string, from: string, to: string) =>
  (!from && !to) || (day !== '' && day >= from && (!to || day <= to));

export function DueRange({ from, to }: { from: Signal<string>; to: Signal<string> }) {
  const [first, last] = [lang('Due from', 'Deni tangu'), lang('Due to', 'Deni hadi')];
  return (
    <>
      <DateField field={from} aria-label={first} placeholder={first} />
      <DateField field={to} aria-label={last} placeholder={last} />
    </>
  );
}
