/*
 * Lists the credit notes and opens one in a detail dialog, with actions to edit, delete, print or
 * download it. `changeActions` builds the changing actions for both places: the detail passes its
 * `close` as `leave`, while a list row has nothing to close and passes none. The editor and the
 * detail dialog are imported when first needed, and a failed import ends the action.
 */
import { Pencil } from 'lucide-preact';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { heldActions } from '#features/held-money/held-actions.tsx';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { deleteAction } from '../documents/delete-action.ts';
import { editCurrent } from '../documents/document-changes.ts';
import {
  issueDateColumn,
  moneyColumn,
  partyColumn,
  referenceColumn,
  statusColumn,
} from '../documents/document-columns.ts';
import { DocumentList } from '../documents/document-list.tsx';
import { documentsOfType } from '../documents/document-requests.ts';
import { linkedInvoiceRef, noteSearchText } from '../documents/linked-invoices.ts';
import { listOfDocuments } from '../documents/listed-documents.ts';
import { downloadAction, printAction } from '../documents/output-actions.ts';
import { createAction } from '../frame/create-action.ts';

const creditNotes = listOfDocuments(['credit_note']);

/**
 * `leave` closes the dialog that the action was started from, if there is one.
 */
function changeActions(note: AccountingDocument, leave?: () => void) {
  const edit = () =>
    editCurrent(note, async (current) => {
      // Editing works on `current`, which `editCurrent` supplies, and not on the listed note,
      // which may be out of date.
      const code = await forDialog(import('./credit-note-editor.tsx'));
      if (!code) return;
      // Called after the import has succeeded, so the detail stays open if the editor can't be
      // loaded, and before the editor opens, so the two dialogs don't stack.
      leave?.();
      await code.editCreditNote(current);
    });
  const wording = {
    question: lang('Delete this credit note?', 'Futa hati hii ya krediti?'),
    success: lang('Credit note deleted.', 'Hati ya krediti imefutwa.'),
  };
  // For a voided note the first entry is false instead of an action, so whatever takes this list
  // must accept such gaps.
  return [
    note.status !== 'voided' && { label: WORDS.edit(), icon: Pencil, run: edit },
    ...heldActions(note, leave),
    deleteAction(note, wording, leave),
  ];
}

export async function viewCreditNote(opened: AccountingDocument) {
  const code = await forDialog(import('../documents/document-detail.tsx'));
  if (!code) return;
  // The facts and actions are built from the `note` handed to the callback, not from `opened`, so
  // they follow the note that the dialog holds.
  void code.openDocumentDetail(opened, (note, close) => ({
    id: 'creditNoteDetailModal',
    facts: [
      { label: WORDS.customer(), value: note.customerName },
      { label: lang('Credit Date', 'Tarehe ya Krediti'), value: formatCalendarDate(note.issueDate) },
      { label: lang('Credited Invoice', 'Ankara Iliyopunguzwa'), value: linkedInvoiceRef(note) },
    ],
    actions: [downloadAction(note), ...changeActions(note, close)],
    primary: printAction(note),
  }));
}

/**
 * Clicking a row and choosing its view action both lead to `viewCreditNote`. The linked invoice
 * stands under the reference number instead of taking a column.
 */
export function View() {
  const title = lang('Credit Notes', 'Hati za Krediti');
  return (
    <Screen id="tab-credit-notes" title={title} mainAction={createAction('openNewCreditNoteModal')}>
      <DocumentList
        label={title}
        source={creditNotes}
        searched={documentsOfType('credit_note')}
        nouns={[lang('credit note', 'hati ya krediti'), lang('credit notes', 'hati za krediti')]}
        search={lang('Search credit notes…', 'Tafuta hati za krediti…')}
        searchId="cnSearchFilter"
        searchText={noteSearchText}
        statuses={['voided']}
        columns={[
          { ...referenceColumn(lang('Credit Note #', 'Namba')), detail: linkedInvoiceRef },
          partyColumn(),
          issueDateColumn(),
          moneyColumn(),
          statusColumn(),
        ]}
        onRowClick={viewCreditNote}
        rowActions={(note) => [{ label: WORDS.view(), run: () => viewCreditNote(note) }, ...changeActions(note)]}
        empty={lang(
          'No credit notes yet. Create your first credit note.',
          'Bado hakuna hati za krediti. Tengeneza hati yako ya kwanza.',
        )}
      />
    </Screen>
  );
}
