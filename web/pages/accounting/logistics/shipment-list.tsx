/*
 * Draws the list and the detail dialog that delivery notes and packing slips share. A
 * `ShipmentKind` comes in as the component's props and is passed on whole to `viewShipment`, so
 * the list and the dialog use the same wording. Clicking a row and its view action both lead to
 * that dialog, where the kind's own facts follow the common ones.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Fact } from '#ui/display/facts.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { type Column, textColumn } from '#ui/table/columns.tsx';
import type { BulkRules } from '../documents/bulk-actions.ts';
import { deleteAction, type DeleteWording } from '../documents/delete-action.ts';
import { issueDateColumn, partyColumn, referenceColumn, statusColumn } from '../documents/document-columns.ts';
import { DocumentList } from '../documents/document-list.tsx';
import { documentsOfType } from '../documents/document-requests.ts';
import { linkedInvoiceRef, noteSearchText } from '../documents/linked-invoices.ts';
import { listOfDocuments } from '../documents/listed-documents.ts';
import { downloadAction, mailAction, printAction } from '../documents/output-actions.ts';
import { createAction } from '../frame/create-action.ts';

/** How delivery notes and packing slips differ. */
interface ShipmentKind extends Pick<BulkRules, 'nouns'> {
  /**
   * Picks the list from `SHIPMENTS`, and goes along with the search and the mail action as well.
   */
  type: 'delivery_note' | 'packing_slip';
  id: string;
  title: string;
  createAction: string;
  search: string;
  searchId: string;
  numberHeader: string;
  dateHeader: string;
  /**
   * Placed between the date and the status.
   */
  ownColumn: Column<AccountingDocument>;
  /**
   * Called with the note on show each time the dialog's content is built, and added after the
   * date.
   */
  ownFacts: (note: AccountingDocument) => Fact[];
  /**
   * Used for deleting from a row and from the dialog alike.
   */
  deleting: DeleteWording;
  empty: string;
}

/**
 * Made once for the module and not on each render, so a list gets the same source every time it is
 * drawn.
 */
const SHIPMENTS = {
  delivery_note: listOfDocuments(['delivery_note']),
  packing_slip: listOfDocuments(['packing_slip']),
};

async function viewShipment(opened: AccountingDocument, kind: ShipmentKind) {
  const code = await forDialog(import('../documents/document-detail.tsx'));
  // Without the dialog's code there is nothing to open, and the list stays as it is.
  if (!code) return;
  // Amounts are left out because shipment lines are saved at price 0. A voided note has no mail
  // action, but can still be downloaded, printed and deleted. Deleting gets `close` here, since
  // the note on show is the one that goes; in the list's rows there is no dialog to close.
  void code.openDocumentDetail(opened, (note, close) => ({
    id: 'shipmentDetailModal',
    withAmounts: false,
    facts: [
      { label: WORDS.customer(), value: note.customerName },
      { label: lang('Invoice #', 'Ankara'), value: linkedInvoiceRef(note) },
      { label: kind.dateHeader, value: formatCalendarDate(note.issueDate) },
      ...kind.ownFacts(note),
    ],
    actions: [
      note.status !== 'voided' && mailAction(kind.type, note),
      downloadAction(note),
      deleteAction(note, kind.deleting, close),
    ],
    primary: printAction(note),
  }));
}

export function ShipmentList(kind: ShipmentKind) {
  const view = (note: AccountingDocument) => viewShipment(note, kind);
  return (
    <Screen id={kind.id} title={kind.title} mainAction={createAction(kind.createAction)}>
      <DocumentList
        label={kind.title}
        source={SHIPMENTS[kind.type]}
        searched={documentsOfType(kind.type)}
        nouns={kind.nouns}
        search={kind.search}
        searchId={kind.searchId}
        searchText={noteSearchText}
        statuses={['voided']}
        columns={[
          referenceColumn(kind.numberHeader),
          partyColumn(),
          textColumn(lang('Invoice #', 'Ankara'), linkedInvoiceRef, { nowrap: true }),
          issueDateColumn(kind.dateHeader),
          kind.ownColumn,
          statusColumn(),
        ]}
        onRowClick={view}
        rowActions={(note) => [{ label: WORDS.view(), run: () => view(note) }, deleteAction(note, kind.deleting)]}
        empty={kind.empty}
      />
    </Screen>
  );
}
