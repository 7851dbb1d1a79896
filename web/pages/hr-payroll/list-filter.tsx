/*
 * Draws a dropdown that writes the chosen value into the caller's signal and leaves the filtering
 * itself to the caller.
 */
import type { Signal } from '@preact/signals';
import { lang } from '#core/language.ts';
import { FilterSelect } from '#ui/filter-select.tsx';

interface ListFilterProps {
  id: string;
  /** Empty lets every row pass. */
  chosen: Signal<string>;
  options: readonly { value: string; label: string }[];
  /** The first option; "All Statuses" unless said. */
  all?: string;
}

/**
 * The label doubles as the first option, whose empty value clears the filter, so options should
 * not contain an empty value of their own.
 */
export function ListFilter({ id, chosen, options, all = lang('All Statuses', 'Hali Zote') }: ListFilterProps) {
  return (
    <FilterSelect
      id={id}
      label={all}
      value={chosen.value}
      onChange={(value) => (chosen.value = value)}
      options={[{ value: '', label: all }, ...options]}
    />
  );
}
