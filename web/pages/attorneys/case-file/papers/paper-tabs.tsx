/*
 * Shows a case's filings as a table and its documents as a list of attachments. Filings come from
 * a pack that is already loaded, while documents take a loadable source and pick their part out of
 * it. Rights decide which actions a row offers, and a filing's dates decide its badge and whether
 * the client can be reminded. The filing dialogs are imported when a row action runs, not with the
 * tab.
 */
import type { CaseDocument, Filing, MatterPack } from '#contract/attorneys/case-records.ts';
import { now } from '#contract/clock.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { type Loadable, partOf } from '#ui/feedback/loaded.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { AttachmentList } from '#widgets/attachment-list.tsx';
import { may } from '../../access.ts';
import { firm } from '../../firm-data.ts';
import { shownName } from '../../labels/human-label.ts';
import { documentCategories } from '../../labels/terms.ts';
import { deleteFileQuestion, mayDeleteCasePapers, storedBytes } from '../../stored-files.ts';
import { EmptyTab, onPortal, publishAction, type TabProps } from '../case-actions.tsx';
import { filingTypes } from '../case-terms.ts';
import { remindAction } from '../proceedings/reminder-log.tsx';

/**
 * True while a filing is unfiled and its due moment is still ahead. A missing dueAt becomes 0, the
 * start of 1970, which is never later than now, so a filing without a deadline is not awaited and
 * gets no reminder action.
 */
const isAwaited = ({ filedAt, dueAt }: Filing) => !filedAt && new Date(dueAt ?? 0) > now();

/**
 * The order of the checks matters. A filing day settles the state first, so a filing handed in
 * late shows as filed and not as overdue.
 */
function filingState(filing: Filing): BadgeLook {
  if (filing.filedAt) return { label: lang('Filed', 'Limewasilishwa'), tone: 'success' };
  // isAwaited is also false when there is no deadline, hence the separate dueAt check. Due
  // yesterday and unfiled gives "Overdue"; no due date falls through to "To file".
  if (filing.dueAt && !isAwaited(filing)) return { label: lang('Overdue', 'Limechelewa'), tone: 'danger' };
  return { label: lang('To file', 'Linasubiri'), tone: 'warning' };
}

export function FilingsTab({ pack }: TabProps) {
  // Reminding needs a client on the case as well as the right to write filings. Whether a given
  // filing is still worth a reminder is tested per row with isAwaited.
  const mayRemind = Boolean(pack.detail.clientId) && may('filings.write');
  return (
    <RecordList<Filing>
      source={pack.filings ?? []}
      rowKey={(filing) => filing.filingId}
      search={false}
      empty={
        <EmptyTab pack={pack} tab="filings">
          {lang('No filings recorded yet', 'Bado hakuna mawasilisho')}
        </EmptyTab>
      }
      columns={[
        textColumn(lang('Filing', 'Wasilisho'), (filing) => shownName(filing.title), {
          strong: true,
          detail: (filing) => dotted(filingTypes.label(filing.type), shownName(filing.notes)),
        }),
        dateColumn(lang('Due', 'Mwisho'), (filing) => filing.dueAt),
        dateColumn(lang('Filed', 'Limewasilishwa'), (filing) => filing.filedAt),
        dateColumn(lang('Served', 'Limekabidhiwa'), (filing) => filing.servedAt),
        badgeColumn(WORDS.status(), filingState),
      ]}
      rowActions={(filing) => [
        may('filings.write') &&
          !filing.filedAt && {
            label: lang('Mark as filed', 'Weka kuwa limewasilishwa'),
            // The result of forDialog may be undefined, and then no dialog opens. The outer void
            // drops the dialog's own result, so run settles once the dialog has been opened.
            run: async () => void (await forDialog(import('./paper-forms.tsx')))?.openFiledForm(pack, filing),
          },
        may('filings.write') && {
          label: WORDS.edit(),
          run: async () => void (await forDialog(import('./paper-forms.tsx')))?.openFilingChanges(pack, filing),
        },
        mayRemind && isAwaited(filing) && remindAction('filing_deadline_reminder', filing.filingId),
      ]}
    />
  );
}

/**
 * Maps a document to what AttachmentList shows for a row. Parts of the detail line that may be
 * missing, such as the uploader or the portal mark, are handed to dotted as they are.
 */
function describeDocument(paper: CaseDocument) {
  const { documentId, category, createdAt, uploadedByName, notes, clientVisible } = paper;
  // Wrapped in a function so that building the row sends nothing; the request starts when the
  // publish action calls it. That action is offered just for documents the client can't see yet.
  const publish = () =>
    firm.call('POST /attorneys/documents/:documentId/publish', { params: { documentId }, body: {} });
  // A paper with a fileName gets no elsewhere. One without a file always gets a string there, its
  // link or a blank, so the two kinds can be told apart.
  return {
    key: documentId,
    name: shownName(paper.title),
    fileName: paper.fileName,
    elsewhere: paper.fileName ? undefined : (paper.externalUrl ?? ''),
    size: paper.sizeBytes,
    detail: dotted(
      documentCategories.label(category),
      formatCalendarDate(createdAt),
      uploadedByName,
      shownName(notes),
      clientVisible && onPortal(),
    ),
    actions: [!clientVisible && may('documents.write') && publishAction(publish)],
  };
}

export function DocumentsTab({ source }: { source: Loadable<MatterPack | undefined> }) {
  // A pack that is undefined or has no documents gives an empty list. The bytes of a document are
  // fetched when read is called for it, not with the list. Without the right to delete case
  // papers, remove is false instead of a function.
  return (
    <AttachmentList
      source={partOf(source, (pack) => pack?.documents ?? [])}
      describe={describeDocument}
      read={async ({ documentId }) =>
        storedBytes(await firm.call('GET /attorneys/documents/:documentId/file', { params: { documentId } }))
      }
      remove={
        mayDeleteCasePapers() &&
        (({ documentId }) => firm.call('DELETE /attorneys/documents/:documentId', { params: { documentId } }))
      }
      words={{
        title: lang('Documents', 'Nyaraka'),
        empty: lang('No documents on this case yet.', 'Bado hakuna nyaraka kwenye shauri hili.'),
        question: deleteFileQuestion,
      }}
    />
  );
}
