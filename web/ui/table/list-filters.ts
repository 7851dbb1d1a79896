import type { Signal } from '@preact/signals';
import { useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { WORDS } from '../common-words.ts';
import { present, type OptionalItems } from '../present.ts';

/** A choice that narrows a list. Without `value` and `matches` the server does the narrowing. */
export interface ListFilter<Row> {
  /** Spoken, not shown. */
  label: string;
  /** The first choice, which lets every row pass: "All Status". Leave it out where one option must be chosen. */
  all?: string;
  options: readonly { value: string; label: string; group?: string }[];
  /** The row's stored value, which must equal the choice. */
  value?: (row: Row) => string | null | undefined;
  /** In place of `value`, for any other rule. It is not asked while `all` is chosen. */
  matches?: (row: Row, choice: string) => boolean;
  initial?: string;
  /** Holds the choice, where the screen reads or sets it too. */
  chosen?: Signal<string>;
  /** Its key among the `filters` that a paged source is asked for. */
  name?: string;
  /** Shows the choices side by side on a wide screen. */
  tabs?: boolean;
  id?: string;
}

/** The commonest filter: by the stored `status`. Spread it to change its words or its rule. */
export function statusFilter<Row extends { status?: string | null }>(
  options: ListFilter<Row>['options'],
): ListFilter<Row> {
  return { label: WORDS.status(), all: lang('All Status', 'Hali Zote'), options, value: (row) => row.status };
}

export interface ChosenFilter<Row> extends ListFilter<Row> {
  choice: string;
  choose: (choice: string) => void;
}

export function useListFilters<Row>(filters: OptionalItems<ListFilter<Row>> = []): ChosenFilter<Row>[] {
  const [choices, setChoices] = useState<Record<number, string>>({});
  // A choice is kept by its place: a label changes with the language, and a filter before it may come and go.
  return present(filters).map((filter) => {
    const place = filters.indexOf(filter);
    const { chosen } = filter;
    const first = filter.all ? '' : (filter.options[0]?.value ?? '');
    // An option may be gone, as a deleted department is.
    const kept = filter.options.find(({ value }) => value === choices[place])?.value;
    return {
      ...filter,
      choice: chosen?.value ?? (place in choices ? (kept ?? first) : (filter.initial ?? first)),
      choose: (choice) => (chosen ? (chosen.value = choice) : setChoices((all) => ({ ...all, [place]: choice }))),
    };
  });
}

export function narrowsInPage<Row>(filter: ListFilter<Row>): boolean {
  return Boolean(filter.value ?? filter.matches);
}

export function passesFilter<Row>(row: Row, { choice, value, matches }: ChosenFilter<Row>): boolean {
  if (choice === '') return true;
  if (matches) return matches(row, choice);
  return !value || value(row) === choice;
}
