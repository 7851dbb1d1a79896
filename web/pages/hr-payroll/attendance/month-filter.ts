import type { Signal } from '@preact/signals';
import { addMonths, today } from '#contract/calendar-day.ts';
import { formatMonth } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';

const MONTHS_OFFERED = 6;

/** A list's choice of this month or one of the five before it. */
export function monthFilter(id: string, chosen: Signal<string>) {
  const months = Array.from({ length: MONTHS_OFFERED }, (_, index) => addMonths(today(), -index).slice(0, 7));
  return {
    id,
    label: WORDS.month(),
    options: months.map((value) => ({ value, label: formatMonth(value) })),
    chosen,
  };
}
