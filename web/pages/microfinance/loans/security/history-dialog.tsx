/*
 * Wraps a list of past entries in a large dialog, with a button to add one and an action to edit
 * each. The caller supplies the data, the columns and the form.
 */
import { Plus } from 'lucide-preact';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { RecordList, type RecordListProps } from '#ui/table/record-list.tsx';
import { mfCan } from '../../access.ts';

interface HistoryDialogProps<Row> extends Pick<RecordListProps<Row>, 'source' | 'rowKey' | 'columns' | 'empty'> {
  title: string;
  addLabel: string;
  /** Without a row, for a new entry. */
  openForm: (row?: Row) => unknown;
}

/** One of a collateral item's two histories. */
export function HistoryDialog<Row>({ title, addLabel, openForm, ...list }: HistoryDialogProps<Row>) {
  // One permission governs both adding and editing; without it the history can still be read.
  const mayChange = mfCan('appraise_loan');
  const add = mayChange && (
    <Button variant="primary" icon={Plus} onClick={() => void openForm()}>
      {addLabel}
    </Button>
  );
  // The add button calls openForm with nothing and the edit action with its row, which is how the
  // form tells a new entry from a change.
  return (
    <Dialog title={title} size="large" footer={add}>
      <RecordList<Row>
        {...list}
        search={false}
        paged={false}
        emptyAction={false}
        rowActions={(row) => [mayChange && { label: WORDS.edit(), run: () => void openForm(row) }]}
      />
    </Dialog>
  );
}
