/*
 * Gathers one list of a client's files from three places: documents of the client's cases,
 * documents tied to the client alone, and files added to tasks. Each source is brought to the same
 * shape, with a kind that tells them apart, and the lists are then merged by date.
 */
import type { ClientFile } from '#contract/attorneys/client-requests.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { visibleMatters, withCaseNames } from '../case-access.ts';
import { documents } from '../firm-records.ts';
import { taskEntries, visibleTaskLinks } from '../tasks/task-records.ts';

function documentFiles(context: TenantContext, clientId: string): ClientFile[] {
  const ofCases = visibleMatters(context, { clientId }).flatMap(({ matterId }) =>
    documents.list(context, { matterId }),
  );
  // Documents with a case are skipped, since those of visible cases are already listed above and
  // those of other cases must not slip in through the client.
  const ofClient = documents.list(context, { clientId }).filter(({ matterId }) => !matterId);
  // The stored name is taken out of the answer, and only whether there is one is told.
  return [...ofCases, ...ofClient].map(({ storedName, ...document }) => ({
    ...withCaseNames(context, document),
    id: document.documentId,
    kind: 'document',
    downloadable: Boolean(storedName),
  }));
}

/** A paper that went into its task's case is listed there, once. */
function taskFiles(context: TenantContext, clientId: string): ClientFile[] {
  return visibleTaskLinks(context, clientId)
    .flatMap(({ taskId }) => taskEntries.list(context, { taskId, kind: 'file' }))
    .filter(({ documentId }) => !documentId)
    .map(({ entryId, taskId, file, actorName, createdAt }) => ({
      id: entryId,
      kind: 'task_file',
      taskId,
      fileName: file?.fileName,
      sizeBytes: file?.sizeBytes,
      uploadedByName: actorName,
      createdAt,
      downloadable: true,
    }));
}

/** Newest first. */
export function filesOfClient(context: TenantContext, clientId: string): ClientFile[] {
  // Entries without a date sort to the end.
  return [...documentFiles(context, clientId), ...taskFiles(context, clientId)].sort(
    ({ createdAt: first = '' }, { createdAt: second = '' }) => second.localeCompare(first),
  );
}
