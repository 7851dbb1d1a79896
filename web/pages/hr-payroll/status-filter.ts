/*
 * Builds a table's status filter from the given options, with one text as both its label and its
 * "all" choice.
 */
import { lang } from '#core/language.ts';
import type { ListFilter } from '#ui/table/list-filters.ts';

export function byStatus<Row extends { status?: string }>(
  id: string,
  options: ListFilter<Row>['options'],
): ListFilter<Row> {
  const all = lang('All Statuses', 'Hali Zote');
  return { id, label: all, all, options, value: (row) => row.status };
}
