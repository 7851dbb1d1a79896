import type { ComponentChildren } from 'preact';
import { useMemo } from 'preact/hooks';
import { recordId, type RecordOf, type RecordType, STATUS_FLOW } from '#contract/fleet/record-types.ts';
import { lang } from '#core/language.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { type OptionalItems, present } from '#ui/present.ts';
import { badgeColumn, type Column, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { RecordList, type RecordListProps } from '#ui/table/record-list.tsx';
import { label, optionsOf, statusLook } from './display.ts';
import { openRecord } from './openers.ts';
import { fromRecords, rowsOf, vehiclePlate } from './records.ts';

interface RegisterListProps<Type extends RecordType> extends Omit<
  RecordListProps<RecordOf<Type>>,
  'source' | 'rowKey'
> {
  type: Type;
  /** Other types that its columns or its search look up. */
  needs?: readonly RecordType[];
  /** Narrows or orders the records. It is read once, and may read signals. */
  rows?: (all: RecordOf<Type>[]) => RecordOf<Type>[];
  /** The buttons of one of several lists on a screen. */
  buttons?: OptionalItems<Action>;
}

/** The records of one type, each opening its drawer. A type with statuses gets their filter. */
export function RegisterList<Type extends RecordType>({
  type,
  needs = [],
  rows,
  buttons = [],
  ...list
}: RegisterListProps<Type>) {
  const source = useMemo(() => {
    const figures = needs.filter((needed) => needed !== 'vehicle');
    // Lists look up a vehicle for its plate alone.
    const named = needs.filter((needed) => needed === 'vehicle');
    return fromRecords([type, ...figures], () => rows?.(rowsOf(type)) ?? rowsOf(type), named);
  }, [type]);
  const statuses = STATUS_FLOW[type];
  const offered = present(buttons);
  return (
    <RecordList<RecordOf<Type>>
      label={typeof list.heading === 'string' ? list.heading : label(type)}
      source={source}
      rowKey={(row) => recordId(row, type)}
      onRowClick={(row) => openRecord(type, recordId(row, type))}
      empty={lang('No records yet.', 'Bado hakuna rekodi.')}
      filters={[statuses && statuses.length > 1 && statusFilter(optionsOf(statuses))]}
      {...(offered.length > 0 && { moreActions: () => offered, emptyAction: offered[0] })}
      {...list}
    />
  );
}

/** Draws its children, which may read `rowsOf` these types, once all of them have loaded. */
export function WithRecords({ types, children }: { types: readonly RecordType[]; children: () => ComponentChildren }) {
  const loaded = useMemo(() => fromRecords(types, () => true), [types.join()]);
  return <Loaded resource={loaded}>{children}</Loaded>;
}

export function statusColumn<Row extends { status?: string | undefined }>(): Column<Row> {
  return badgeColumn(WORDS.status(), (row) => statusLook(row.status));
}

/** For records that have no status until they are cancelled. */
export function cancelledColumn<Row extends { status?: string | undefined }>(): Column<Row> {
  return badgeColumn(WORDS.status(), (row) => (row.status === 'cancelled' ? statusLook(row.status) : undefined));
}

/** The list `needs` vehicles. */
export function vehicleColumn<Row extends { vehicleId?: string | undefined }>(): Column<Row> {
  return textColumn(label('vehicle'), (row) => vehiclePlate(row.vehicleId), { nowrap: true });
}
