/*
 * Draws the accounting screen that lists estimates and quotations together. The rows and the
 * search requests are both limited to the same two document types, and the status tabs offer the
 * states a quotation can be filtered by. A click on a row opens its detail dialog, and the row's
 * own actions can also convert it to an invoice. The code of both dialogs is imported on demand,
 * so drawing the list does not load it.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import {
  dueDateColumn,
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
import { bookActions } from '../import-export/book-actions.ts';

/**
 * Made once when the module loads, so repeated drawings share one source. Its types must match
 * those given to `searched` below, or a search would cover other documents than the list shows.
 */
const quotations = listOfDocuments(['estimate', 'quotation']);

async function view(quotation: AccountingDocument) {
  // Where forDialog gives nothing, the optional call ends the click without an error.
  (await forDialog(import('./quotation-detail.ts')))?.showQuotation(quotation);
}

async function convert(quotation: AccountingDocument) {
  // The outer await makes the row action last until the conversion settles, whereas `view` does
  // not wait for what it opens.
  await (await forDialog(import('./convert-quotation.ts')))?.convertQuoteToInvoice(quotation);
}

export function View() {
  // Convert is withheld by status: an invoiced quotation gets View and `false`, an accepted one
  // gets View and Convert.
  return (
    <Screen
      id="tab-quotes"
      title={lang('Quotations / Estimates', 'Nukuu / Makadirio')}
      mainAction={createAction('openNewQuoteModal')}
      moreActions={bookActions('quotations')}
    >
      <DocumentList
        label={lang('Quotations', 'Nukuu')}
        source={quotations}
        searched={documentsOfType('estimate', 'quotation')}
        nouns={[lang('quotation', 'nukuu'), lang('quotations', 'nukuu')]}
        search={lang('Search quotes…', 'Tafuta nukuu…')}
        searchId="quoteSearchFilter"
        statusTabs
        statuses={['draft', 'sent', 'accepted', 'declined', 'invoiced', 'voided']}
        columns={[
          referenceColumn(lang('Quote #', 'Namba')),
          partyColumn(),
          issueDateColumn(),
          dueDateColumn(lang('Valid Until', 'Halali Hadi')),
          moneyColumn(),
          statusColumn(),
        ]}
        onRowClick={view}
        rowActions={(quotation) => [
          { label: WORDS.view(), run: () => view(quotation) },
          quotation.status !== 'invoiced' && { label: lang('Convert', 'Geuza'), run: () => convert(quotation) },
        ]}
        empty={lang(
          'No quotations yet. Create a quote and convert it to an invoice when accepted.',
          'Bado hakuna nukuu. Tengeneza nukuu, kisha igeuze kuwa ankara ikikubaliwa.',
        )}
        noMatch={lang('No quotations match this filter.', 'Hakuna nukuu inayolingana na kichujio hiki.')}
        unreachable={lang('Network error loading quotes.', 'Hitilafu ya mtandao wakati wa kupakia nukuu.')}
        failed={lang('Could not load quotes.', 'Imeshindwa kupakia nukuu.')}
      />
    </Screen>
  );
}
