import type { ComponentChildren } from 'preact';
import { inOrder } from '#contract/in-order.ts';
import type { ManufacturingAction } from '#contract/manufacturing/action.ts';
import { lang } from '#core/language.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import type { OptionalItems } from '#ui/present.ts';
import { type Column, dateColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';

const MOST_ROWS = 12;

interface CertificationQueueProps {
  records: readonly ManufacturingAction[];
  /** After the date. */
  columns: OptionalItems<Column<ManufacturingAction>>;
  decisions: (record: ManufacturingAction) => OptionalItems<Action>;
  /** Beside the title, such as a choice of status. */
  controls?: ComponentChildren;
  /** Without it an empty queue is not drawn. */
  empty?: string;
}

/** The newest of the records that a reviewer has to decide, under the count of all. */
export function CertificationQueue({ records, columns, decisions, controls, empty }: CertificationQueueProps) {
  if (records.length === 0 && !empty) return null;
  const title = lang('Certification Queue', 'Foleni ya Uthibitisho');
  return (
    <Card flush title={`${title} (${records.length})`} actions={controls}>
      <Table<ManufacturingAction>
        cards
        label={title}
        rows={records.toSorted((one, other) => inOrder(other.createdAt, one.createdAt)).slice(0, MOST_ROWS)}
        rowKey={({ actionId }) => actionId}
        columns={[dateColumn(WORDS.date(), ({ createdAt }) => createdAt), ...columns]}
        rowActions={decisions}
        empty={empty}
      />
    </Card>
  );
}
