/*
 * Shows filed documents in a table that can be narrowed, with actions to verify, edit, reject and
 * upload them. Two signals hold the chosen kind of owner and one particular owner; both feed the
 * list's query, so a change to either asks for different rows. The row actions depend on the
 * user's permissions and the document's status. The forms are imported only when one is opened,
 * which keeps their code out of the page's first load.
 */
import { useSignal } from '@preact/signals';
import { Upload } from 'lucide-preact';
import type { FiledDocument, FileOwner } from '#contract/microfinance/office/filed-document.ts';
import { lang } from '#core/language.ts';
import { safeWebUrl } from '#core/outside-text/safe-url.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { statusLook, statusOptions } from '#features/microfinance/terms.ts';
import { Button } from '#ui/actions/button.tsx';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import type { OptionalItems } from '#ui/present.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { mfCan } from '../access.ts';
import { openStoredFile } from '../files/stored-file.tsx';
import { applications, errorAndReason, lendingData } from '../lending-data.ts';
import { clientName, ownName } from '../names.ts';
import { documentKinds, ownerKinds } from './document-words.ts';

/**
 * Repeated calls resolve to the same module instance, so the kinds that the upload form remembers
 * last from one opening to the next.
 */
const forms = () => import('./document-forms.tsx');

/**
 * Names clients through clientName and applications by their number from the loaded list. A
 * guarantor, a collateral item or an application not found there falls back to the first twelve
 * characters of its id: "abcdefghijklmnop" shows as "abcdefghijkl...".
 */
function ownerName({ entityType, entityId }: FileOwner): string {
  if (entityType === 'client') return clientName({ clientId: entityId });
  const application =
    entityType === 'application' && applications.data?.find(({ applicationId }) => applicationId === entityId);
  return application ? application.applicationNumber : `${entityId.slice(0, 12)}...`;
}

/**
 * The question names the user because the verification is recorded against a person: the acting
 * user's id goes out as `verifiedByUserId`.
 */
function verifyDocument(document: FiledDocument) {
  return runRequest({
    confirm: {
      title: lang('Verify Document', 'Thibitisha Nyaraka'),
      message: lang(
        `Mark this document as verified by you (${ownName()})?`,
        `Thibitisha hati hii kama wewe (${ownName()})?`,
      ),
      okText: lang('Verify', 'Thibitisha'),
    },
    request: () =>
      lendingData.call('PATCH /mf/documents/:documentId/verify', {
        bare: true,
        params: document,
        body: { verifiedByUserId: actingUserId() },
      }),
    success: lang('Document verified!', 'Hati imethibitishwa!'),
    failure: errorAndReason(),
  });
}

/**
 * The address may have been typed by hand in the upload form, so it becomes a link only if
 * safeWebUrl accepts it; otherwise the name is plain text. An empty name shows as a dash either
 * way.
 */
function FileName({ fileName, fileUrl }: FiledDocument) {
  if (!safeWebUrl(fileUrl)) return <Text strong>{fileName || '—'}</Text>;
  return (
    <div>
      <Button variant="link" onClick={() => openStoredFile(fileUrl, fileName)}>
        {fileName || '—'}
      </Button>
    </div>
  );
}

/**
 * Verifying and rejecting are offered only while the document is pending, whereas editing is
 * offered whatever its status. Entries that don't apply are left as false, which OptionalItems
 * allows for.
 */
function filingActions(document: FiledDocument): OptionalItems<Action> {
  const isPending = document.status === 'pending';
  return [
    isPending && { label: lang('Verify', 'Thibitisha'), run: () => verifyDocument(document) },
    { label: WORDS.edit(), run: async () => void (await forDialog(forms()))?.editDocumentDetails(document) },
    isPending && {
      label: WORDS.reject(),
      danger: true,
      // The optional chaining covers a forDialog that yields no module, in which case no form
      // opens. `void` drops the dialog's result, so the action resolves to nothing.
      run: async () => void (await forDialog(forms()))?.rejectDocument(document),
    },
  ];
}

/**
 * Narrowing to one owner starts from a row: its action stores that document as `owner`, and the
 * screen's description and the query then use its entity fields. That action is hidden while an
 * owner is set, and "Show all records" clears it.
 */
export function View() {
  const kind = useSignal('');
  const owner = useSignal<FileOwner | undefined>(undefined);
  // Both signals are read during render, so changing one renders the view again with a new query.
  // The chosen kind and the chosen owner apply together; an empty kind and an undefined owner
  // stand for no narrowing.
  const documents = lendingData.useList('GET /mf/documents', 'documents?', {
    query: { entityType: kind.value, entityId: owner.value?.entityId },
  });
  // Either permission is enough. The upload action in this folder's navigation makes the same
  // test, so the two need to change together.
  const mayFile = mfCan('manage_clients') || mfCan('appraise_loan');
  return (
    <Screen
      title={lang('Documents', 'Nyaraka')}
      description={owner.value && ownerName(owner.value)}
      mainAction={
        mayFile && {
          label: lang('Upload document', 'Pakia hati'),
          icon: Upload,
          run: async () => void (await forms()).uploadDocument(),
        }
      }
      moreActions={[
        owner.value && { label: lang('Show all records', 'Onyesha rekodi zote'), run: () => (owner.value = undefined) },
      ]}
    >
      <RecordList<FiledDocument>
        id="documents-table"
        source={documents}
        rowKey={({ documentId }) => documentId}
        filters={[
          {
            id: 'doc-entity-filter',
            label: lang('Record', 'Rekodi'),
            all: lang('All records', 'Rekodi zote'),
            options: ownerKinds.options(),
            chosen: kind,
            // The chosen kind also goes to the server, through the `kind` signal that the query
            // shares with this filter.
            value: (one) => one.entityType,
          },
          statusFilter(statusOptions(['pending', 'active', 'verified', 'rejected'])),
        ]}
        columns={[
          {
            header: lang('File', 'Faili'),
            value: (one) => one.fileName,
            cell: (one) => <FileName {...one} />,
            // A rejection reason takes the place of the description, so a rejected document says
            // why under its name.
            detail: (one) => one.rejectionReason ?? one.description,
          },
          textColumn(WORDS.type(), (one) => documentKinds.label(one.documentType).replaceAll('_', ' '), {
            phone: 'hidden',
          }),
          textColumn<FiledDocument>(lang('Record', 'Rekodi'), ownerName, {
            detail: (one) => ownerKinds.label(one.entityType),
          }),
          dateColumn(lang('Filed', 'Iliwekwa'), (one) => one.createdAt, {
            detail: (one) => one.expiryDate && `${lang('Expires', 'Inaisha')} ${formatCalendarDate(one.expiryDate)}`,
          }),
          badgeColumn(WORDS.status(), (one) => statusLook(one.status)),
        ]}
        rowActions={(one) => [
          ...(mayFile ? filingActions(one) : []),
          !owner.value && { label: lang('Only this record', 'Rekodi hii pekee'), run: () => (owner.value = one) },
        ]}
        empty={lang('No documents yet.', 'Bado hakuna nyaraka.')}
      />
    </Screen>
  );
}
