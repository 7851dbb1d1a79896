/*
 * Lists the business documents with search, category tabs, row actions and bulk deletion. One
 * query signal links the search box to the title cells: the list filters by it, and resting the
 * mouse on a title shows the passage around the first hit with the matches marked. Opening a row
 * leads to the detail dialog, while creating a document goes through a page action or the
 * separately loaded smart dialog.
 */
import { type Signal, useSignal } from '@preact/signals';
import { Sparkles } from 'lucide-preact';
import { useRef, useState } from 'preact/hooks';
import type { BusinessDocument } from '#contract/filing-pro/business-document.ts';
import { CATEGORIES, categoryOf } from '#contract/filing-pro/document-types.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Popover } from '#ui/overlay/popover.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, type Column, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { FILING_WORDS } from '../words.ts';
import { designName, displayTitle, documents, excerptOf, nameOf, showDocument, typeName } from './document-data.ts';
import { deleteDocument, deleteDocuments, downloadPdf } from './document-requests.ts';
import './document-list.css';

/**
 * Each entry gives the English word, the Swahili word and the badge tone. The status column sets a
 * warning tone first and spreads the look over it, so that tone stands only where the look
 * supplies none.
 */
const statuses = vocabulary({
  draft: ['Draft', 'Rasimu', 'warning'],
  approved: ['Approved', 'Imeidhinishwa', 'info'],
  final: ['Final', 'Ya mwisho', 'success'],
});

const kindLine = (document: BusinessDocument) =>
  dotted(typeName(document.documentType), document.referenceNumber ?? '—');
/**
 * Guards both ways of deleting: a final document can't be ticked for the bulk action and gets no
 * delete entry in its row menu.
 */
const isDeletable = ({ status }: BusinessDocument) => status !== 'final';

function Marked({ text, query }: { text: string; query: string }) {
  // The query is escaped so that typed signs such as "(" or "." match literally and can't break
  // the pattern. The capturing group makes split keep the matches: "tax letter tax" searched for
  // "tax" gives "", "tax", " letter ", "tax", "". An empty query skips this, as an empty pattern
  // would cut the text into single characters.
  const pieces = query
    ? text.split(new RegExp(`(${query.replaceAll(/[$()*+.?[\\\]^{|}]/gu, String.raw`\$&`)})`, 'iu'))
    : [text];
  // With a single capturing group the matches always land on odd positions, even when the text
  // starts with one, because split then puts an empty piece first.
  return <>{pieces.map((piece, index) => (index % 2 ? <mark>{piece}</mark> : piece))}</>;
}

/** Shows the text around the search's hit while the pointer rests on it. */
function TitleCell({ document, query }: { document: BusinessDocument; query: Signal<string> }) {
  const anchor = useRef<HTMLSpanElement>(null);
  // Set only for a mouse, so touching a title on a phone opens the document without an excerpt
  // getting in the way. A document with no generated text shows no popover either.
  const [isPointedAt, setPointedAt] = useState(false);
  const { generatedText } = document;
  return (
    <span
      ref={anchor}
      class="document-title"
      onPointerEnter={(event) => setPointedAt(event.pointerType === 'mouse')}
      onPointerLeave={() => setPointedAt(false)}
    >
      {displayTitle(document)}
      {isPointedAt && generatedText && (
        <Popover class="document-excerpt" anchor={anchor} onClose={() => setPointedAt(false)}>
          <Text block strong>
            {kindLine(document)}
          </Text>
          <Marked text={excerptOf(generatedText, query.value.trim())} query={query.value.trim()} />
        </Popover>
      )}
    </span>
  );
}

export function View() {
  useFresh(documents);
  // Held as a signal and handed down whole, so a title cell reads the current query when its
  // popover is drawn and the column needs no query text of its own.
  const query = useSignal('');
  const category = useSignal('');
  const titleColumn: Column<BusinessDocument> = {
    header: lang('Document', 'Hati'),
    value: displayTitle,
    detail: kindLine,
    isStateless: true,
    cell: (document) => <TitleCell document={document} query={query} />,
  };
  // The chosen category tab is passed on as a starting point. The "All" tab is an empty string,
  // which becomes undefined so that it does not count as a category.
  const smartCreate = async () =>
    void (await forDialog(import('./smart/smart-dialog.tsx')))?.openSmartCreate(category.value || undefined);

  return (
    <Screen
      id="tab-documents"
      title={FILING_WORDS.documents()}
      mainAction={{ label: FILING_WORDS.newDocument(), run: () => runPageAction('new-document') }}
      moreActions={[{ label: FILING_WORDS.smartCreate(), icon: Sparkles, run: smartCreate }]}
    >
      <RecordList<BusinessDocument>
        source={documents}
        rowKey={(document) => document.documentId}
        query={query}
        search={lang('Search titles and texts', 'Tafuta vichwa na maandishi')}
        searchText={(document) => [displayTitle(document), document.referenceNumber, document.generatedText]}
        filters={[
          {
            label: WORDS.category(),
            all: lang('All', 'Zote'),
            tabs: true,
            chosen: category,
            options: CATEGORIES.map((entry) => ({ value: entry.key, label: nameOf(entry) })),
            // Documents stored without a category are placed by their type, so they still appear
            // under a tab.
            value: (document) => document.category ?? categoryOf(document.documentType).key,
          },
        ]}
        empty={lang(
          'No documents yet. Write a letter, a declaration or a resolution on your letterhead.',
          'Bado hakuna hati. Andika barua, tamko au azimio lenye nembo ya kampuni yako.',
        )}
        columns={[
          titleColumn,
          textColumn(lang('Design', 'Muundo'), (document) => designName(document.templateDesign)),
          dateColumn(WORDS.date(), (document) => document.createdAt),
          badgeColumn(WORDS.status(), ({ status }) => ({ tone: 'warning', ...statuses.look(status) })),
        ]}
        onRowClick={showDocument}
        canSelect={isDeletable}
        bulkActions={(ticked) => [{ label: WORDS.delete(), danger: true, run: () => deleteDocuments(ticked) }]}
        rowActions={(document) => [
          { label: WORDS.view(), run: () => showDocument(document) },
          { label: 'PDF', run: () => downloadPdf(document.documentId) },
          isDeletable(document) && { label: WORDS.delete(), danger: true, run: () => deleteDocument(document) },
        ]}
      />
    </Screen>
  );
}
