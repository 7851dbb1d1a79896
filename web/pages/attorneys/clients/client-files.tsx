/*
 * Lists a client's files with actions to read, delete and show or hide them on the client portal.
 * The list mixes documents with files attached to tasks, and the kind field tells them apart. It
 * decides which route read and remove call, since a task file's id belongs to a task entry and not
 * to a document. The shared attachment list receives these functions and does the drawing.
 */
import type { ClientFile } from '#contract/attorneys/client-requests.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { AttachmentList } from '#widgets/attachment-list.tsx';
import { may } from '../access.ts';
import { firm } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { shownName } from '../labels/human-label.ts';
import { deleteFileQuestion, mayDeleteCasePapers, storedBytes } from '../stored-files.ts';
import { firmTasks } from '../tasks/task-data.ts';

/**
 * Says where a file belongs. The task test comes first, so a task file that also has a case id is
 * still shown under its task.
 */
function whereLabel({ kind, taskId, matterId, matterNo, matterTitle }: ClientFile): string {
  const named = (place: string, name = '') => (name ? `${place}: ${name}` : place);
  // The title is looked up in the task list as it stands, without loading it. If the task isn't
  // found there, the label is just "Task" with no colon.
  if (kind === 'task_file')
    return named(lang('Task', 'Kazi'), firmTasks.data?.find((task) => task.taskId === taskId)?.title);
  if (matterId) return named(lang('Case', 'Shauri'), dotted(matterNo, shownName(matterTitle)));
  return lang('Client file', 'Faili la mteja');
}

/**
 * Works for documents alone, because the id is used as a document id in the route. describe offers
 * it only for that kind.
 */
function portalSwitch({ id: documentId, clientVisible }: ClientFile): Action {
  return {
    label: clientVisible
      ? lang('Hide from portal', 'Ficha kwenye portal')
      : lang('Show on portal', 'Onyesha kwenye portal'),
    run: () =>
      runRequest({
        // Sends the opposite of the visibility the file had when the menu was built, so a hidden
        // file is shown and a shown one hidden.
        request: () =>
          firm.call('PATCH /attorneys/documents/:documentId', {
            params: { documentId },
            body: { clientVisible: !clientVisible },
          }),
        success: clientVisible
          ? lang('Hidden from the client portal', 'Limefichwa kwenye portal ya mteja')
          : lang(
              'The client can now see this file on their portal',
              'Mteja sasa anaweza kuona faili hili kwenye portal yake',
            ),
        failure: firmFailure(),
      }),
  };
}

/**
 * A size of 0 is passed on as undefined. A file that can't be downloaded gets its outside address,
 * or an empty string if it has none, which keeps it distinct from a downloadable file, where the
 * value is undefined. A document filed in a case is marked as kept when the user may not delete
 * case papers.
 */
function describe(file: ClientFile) {
  return {
    key: file.id,
    name: shownName(file.title) || file.fileName || '—',
    fileName: file.fileName,
    size: file.sizeBytes || undefined,
    detail: dotted(whereLabel(file), file.createdAt && formatCalendarDate(file.createdAt), file.uploadedByName),
    badge: file.clientVisible
      ? ({ label: lang('On portal', 'Kwenye portal'), tone: 'success' } as const)
      : { label: lang('Firm only', 'Kampuni pekee') },
    elsewhere: file.downloadable ? undefined : (file.externalUrl ?? ''),
    isKept: file.kind === 'document' && Boolean(file.matterId) && !mayDeleteCasePapers(),
    actions: [may('documents.write') && file.kind === 'document' && portalSwitch(file)],
  };
}

async function read({ id, kind }: ClientFile) {
  return storedBytes(
    kind === 'task_file'
      ? await firm.call('GET /attorneys/task-entries/:entryId/file', { params: { entryId: id } })
      : await firm.call('GET /attorneys/documents/:documentId/file', { params: { documentId: id } }),
  );
}

/**
 * For a task file, the request deletes the task entry that the id names.
 */
function remove({ id, kind }: ClientFile) {
  return kind === 'task_file'
    ? firm.call('DELETE /attorneys/task-entries/:entryId', { params: { entryId: id } })
    : firm.call('DELETE /attorneys/documents/:documentId', { params: { documentId: id } });
}

/** The client's own papers, with those of their cases and tasks. */
export function ClientFiles({ clientId }: { clientId: string }) {
  // Loads its own list, apart from the client profile, so the pane needs only the client id.
  const files = firm.useList('GET /attorneys/clients/:clientId/files', 'files?', { params: { clientId } });
  return (
    <AttachmentList
      source={files}
      describe={describe}
      read={read}
      remove={may('documents.write') && remove}
      words={{
        title: lang('Files', 'Faili'),
        empty: lang(
          'No files for this client yet. Upload papers here even when they belong to no task or case.',
          'Bado hakuna mafaili ya mteja huyu. Pakia nyaraka hapa hata kama si za kazi au shauri lolote.',
        ),
        question: deleteFileQuestion,
        deleted: lang('File deleted', 'Faili limefutwa'),
      }}
    />
  );
}
