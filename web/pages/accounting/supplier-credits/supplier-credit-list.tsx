/*
 * Lists supplier credits with search, a filter for voided ones and a button for a new credit. A
 * row's actions come from three places: those for money still held on the credit, the deletion of
 * a refund, and the deletion of the credit itself.
 */
import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { heldActions } from '#features/held-money/held-actions.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { deleteAction } from '../documents/delete-action.ts';
import {
  issueDateColumn,
  moneyColumn,
  partyColumn,
  referenceColumn,
  statusColumn,
} from '../documents/document-columns.ts';
import { DocumentList } from '../documents/document-list.tsx';
import { documentsOfType } from '../documents/document-requests.ts';
import { listOfDocuments } from '../documents/listed-documents.ts';
import { createAction } from '../frame/create-action.ts';
import { deleteMoneyBack } from './delete-money-back.ts';

/**
 * Shared by all renders of View, as it is created when the module loads.
 */
const credits = listOfDocuments(['vendor_credit']);

/**
 * For a credit no longer in force the middle entry is false instead of an action, so whoever reads
 * this array must skip such entries. Deleting the credit is offered whatever its status. It is a
 * different act from deleting money back, which removes a refund's document and not the credit.
 */
function rowActions(credit: AccountingDocument) {
  return [
    ...heldActions(credit),
    isInForce(credit) && deleteMoneyBack(credit),
    deleteAction(credit, {
      question: lang('Delete this vendor credit?', 'Futa krediti hii ya msambazaji?'),
      success: lang('Supplier credit deleted.', 'Krediti ya msambazaji imefutwa.'),
    }),
  ];
}

/**
 * The supplier column is the common party column copied with a detail added, so the credit's notes
 * show here without changing the column for other lists. The key given to createAction must match
 * the one declared in the section's navigation, or the button would not find its action.
 */
export function View() {
  const title = lang('Supplier Credits', 'Krediti za Wasambazaji');
  return (
    <Screen id="tab-vendor-credits" title={title} mainAction={createAction('openNewVendorCreditModal')}>
      <DocumentList
        label={title}
        source={credits}
        searched={documentsOfType('vendor_credit')}
        nouns={[lang('supplier credit', 'krediti ya msambazaji'), lang('supplier credits', 'krediti za wasambazaji')]}
        search={lang('Search by credit #, supplier, amount…', 'Tafuta kwa namba, msambazaji, kiasi…')}
        searchId="vcSearchFilter"
        statuses={['voided']}
        columns={[
          referenceColumn(lang('Credit #', 'Namba')),
          { ...partyColumn(WORDS.supplier()), detail: (credit) => credit.notes },
          issueDateColumn(),
          moneyColumn(),
          statusColumn(),
        ]}
        rowActions={rowActions}
        empty={lang(
          'No vendor credits yet. Create your first vendor credit.',
          'Bado hakuna krediti za wasambazaji. Tengeneza krediti yako ya kwanza.',
        )}
      />
    </Screen>
  );
}
