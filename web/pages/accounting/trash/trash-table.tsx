/*
 * Shows trash entries as a table in a titled card, passing the source and the text for a failed
 * load to Loaded.
 */
import { Card } from '#ui/card.tsx';
import { EmptyState } from '#ui/empty-state.tsx';
import { type Loadable, Loaded } from '#ui/loaded.tsx';
import { Table, type TableOptions } from '#ui/table/table.tsx';

interface TrashTableProps<Entry> extends TableOptions<Entry> {
  title: string;
  description: string;
  source: Loadable<Entry[]>;
  failed: string;
}

/**
 * The caller's table options are spread first, so cards, label, rows and rowKey set here win over
 * them. Each trashId must be unique, as it is the row key.
 */
export function TrashTable<Entry extends { trashId: string }>({
  title,
  description,
  source,
  failed,
  empty,
  ...table
}: TrashTableProps<Entry>) {
  return (
    <Card title={title} description={description} flush>
      <Loaded resource={source} failed={failed}>
        {(entries) => (
          <Table
            {...table}
            cards
            label={title}
            rows={entries}
            rowKey={(entry) => entry.trashId}
            empty={<EmptyState compact>{empty}</EmptyState>}
          />
        )}
      </Loaded>
    </Card>
  );
}
