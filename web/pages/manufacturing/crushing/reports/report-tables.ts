import { detailText, type ManufacturingAction, plainNumber } from '#contract/manufacturing/action.ts';
import { crushingDate } from '#contract/manufacturing/crushing/chain.ts';
import { roundMoney } from '#contract/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { type ReportColumn, tableOf } from '#documents/reports/report.ts';
import { processName } from '#features/crushing/process-name.ts';
import { WORDS } from '#ui/common-words.ts';
import { type Records, totalOf } from '../frame/figures.ts';
import { type DetailKey, headOf } from '../frame/terms.ts';

export const asTyped = (key: DetailKey, header = headOf(key)): ReportColumn<ManufacturingAction> => [
  header,
  ({ details }) => detailText(details, key),
];

/** Forms store what was typed as text; a report adds it up. */
export const measured = (key: DetailKey, header = headOf(key)): ReportColumn<ManufacturingAction> => [
  header,
  ({ details }) => plainNumber(details[key]) ?? '',
];

/** A row for each record, the latest day first. */
export function register(records: Records, columns: ReportColumn<ManufacturingAction>[], dayHeader = WORDS.date()) {
  const byDay = [...Map.groupBy(records, crushingDate)].toSorted(([one], [other]) => other.localeCompare(one));
  return tableOf(
    byDay.flatMap(([, ofDay]) => ofDay),
    [[dayHeader, (record) => formatCalendarDate(crushingDate(record))], ...columns],
  );
}

/** A row for each value of the first of these details that a record has, in the order in which they are met. */
export function summary(records: Records, keys: [DetailKey, ...DetailKey[]], columns: ReportColumn<Records>[]) {
  const nameOf = (record: ManufacturingAction | undefined) => detailText(record?.details ?? {}, ...keys) || '—';
  const groups = [...Map.groupBy(records, nameOf).values()];
  return tableOf<Records>(groups, [[headOf(keys[0]), ([first]) => processName(nameOf(first))], ...columns]);
}

export const sumOf = (records: Records, key: DetailKey) => roundMoney(totalOf(records, key));

export const summed = (key: DetailKey, header = headOf(key)): ReportColumn<Records> => [
  header,
  (group) => sumOf(group, key),
];

export const howMany = (header: string): ReportColumn<Records> => [header, (group) => group.length];
