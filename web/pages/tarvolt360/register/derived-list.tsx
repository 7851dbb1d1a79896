import { useMemo } from 'preact/hooks';
import type { RecordType } from '#contract/fleet/record-types.ts';
import { RecordList, type RecordListProps } from '#ui/table/record-list.tsx';
import { fromRecords } from './records.ts';

interface DerivedListProps<Row> extends Omit<RecordListProps<Row>, 'source'> {
  from: readonly RecordType[];
  /** Reads `rowsOf` those types. It is taken once, and runs again when what it read changes. */
  rows: () => readonly Row[];
}

/** A list of rows that are worked out from records, such as a client's account. */
export function DerivedList<Row>({ from, rows, ...list }: DerivedListProps<Row>) {
  const source = useMemo(() => fromRecords(from, rows), []);
  return (
    <RecordList<Row>
      label={typeof list.heading === 'string' ? list.heading : undefined}
      source={source}
      emptyAction={false}
      {...list}
    />
  );
}
