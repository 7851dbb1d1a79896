import { fieldsOf, firstText } from '#contract/fields.ts';

/** The last ones are the day of a record that has no name. */
const NAMES = [
  'name',
  'fullName',
  'fileName',
  'runDate',
  'reportingPeriod',
  'description',
  'creditor',
  'valuationDate',
  'inspectionDate',
  'visitDate',
];

/** What people call a record: its own number, else its name, else what or when it was. `kind` is "savings_account". */
export function recordName(kind: string | undefined, record: object): string | undefined {
  const { firstName, lastName } = fieldsOf(record);
  const person = [firstName, lastName].filter((name) => typeof name === 'string').join(' ');
  const ownNumber = `${kind?.split('_').at(-1)}Number`;
  return firstText(record, [ownNumber]) || person || firstText(record, NAMES);
}
