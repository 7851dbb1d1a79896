/*
 * Ties general tasks to the clients and cases of a law firm and keeps a work log for each task. A
 * task has one link, which is replaced on change, and a list of entries for notes, statuses and
 * files. Routes that name a task or an entry go through reachableTask before they read or write,
 * so access to an entry follows from access to its task. A file that is posted to a task linked to
 * a case is also filed among the documents of that case.
 */
import * as v from 'valibot';
import { documentUploadInput } from '#contract/attorneys/case-records.ts';
import { firmRoles } from '#contract/attorneys/practice-roles.ts';
import type { WorkFile } from '#contract/attorneys/task-requests.ts';
import { optionalLongText, requiredLongText, shortText } from '#contract/field-shapes.ts';
import { taskStatus } from '#contract/teamwork/task.ts';
import { defineArea } from '#server/platform/area.ts';
import { can, requirePermission } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { readStoredFile, removeFile, storeFile } from '#server/platform/files.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { reachableTask } from '#server/teamwork/task-access.ts';
import { getMatter } from '../case-access.ts';
import { storeUpload } from '../cases/documents-area.ts';
import { fileBytes } from '../file-bytes.ts';
import { clients, FIRM_AREA } from '../firm-records.ts';
import { taskEntries, taskLinks, visibleTaskLinks } from './task-records.ts';

const linkInput = v.object({ clientId: shortText, matterId: shortText });

/**
 * These are the kinds a member may post directly. File entries come from postFile, and the
 * “created” entry is made up when the log is read. A status posted here is stored as a line in the
 * log.
 */
const entryInput = v.variant('kind', [
  v.object({ kind: v.literal('note'), text: requiredLongText }),
  v.object({ kind: v.literal('status'), status: taskStatus }),
]);

/**
 * Only these fields are taken from an upload; the title, category and visibility of the case copy
 * are set in postFile.
 */
const fileInput = v.object({
  ...v.pick(documentUploadInput, ['fileName', 'contentType', 'fileData']).entries,
  note: optionalLongText,
});

type OneTask = MemberContext & { params: { taskId: string } };

const namedTask = (context: OneTask) => reachableTask(context, context.params.taskId);

/**
 * Making this stamp also checks that the task can be reached, so a handler that spreads it needs
 * no check of its own. The actor comes from the signed-in member, not from the body.
 */
const byMember = (context: OneTask) => ({
  taskId: namedTask(context).taskId,
  actorUserId: context.userId,
  actorName: context.member.fullName,
});

function linkTask(context: OneTask, { clientId, matterId }: v.InferOutput<typeof linkInput>) {
  const { taskId } = namedTask(context);
  // An empty matterId means no case, and the link may then name a client alone.
  const matter = matterId ? getMatter(context, matterId) : undefined;
  // The client of the case wins over the one that was sent: for a case of client A, a request that
  // names client B stores A. The sent client is used only when the case gives none, and is looked
  // up first.
  const link = {
    taskId,
    matterId,
    clientId: matter?.clientId || (clientId && clients.get(context, clientId).clientId),
  };
  // Looking for a stored link first keeps it to one link for each task.
  const stored = taskLinks.findBy(context, { taskId });
  return stored ? taskLinks.update(context, stored.id, link) : taskLinks.insert(context, link);
}

function workFileOf(context: OneTask): WorkFile {
  const { taskId, createdAt, createdByUserId } = namedTask(context);
  // This entry is not stored. It borrows the taskId as its entryId and opens the log with the
  // creation of the task.
  const created = { entryId: taskId, kind: 'created', actorUserId: createdByUserId, createdAt };
  return {
    link: taskLinks.findBy(context, { taskId }) ?? null,
    entries: [created, ...taskEntries.list(context, { taskId })],
  };
}

function postFile(context: OneTask, { note, ...upload }: v.InferOutput<typeof fileInput>) {
  // Comes first so that nothing is stored for a task that the member cannot reach.
  const entry = byMember(context);
  const { fileName } = upload;
  const bytes = fileBytes(upload.fileData);
  const stored = storeFile(context, { name: fileName, bytes });

  // The case is read from the stored link, so the sender cannot choose where the copy is filed. A
  // task with no case keeps its file in the log alone.
  const matterId = taskLinks.findBy(context, { taskId: entry.taskId })?.matterId;
  const filed = matterId
    ? storeUpload(context, {
        ...upload,
        matterId,
        title: fileName,
        category: 'other',
        clientVisible: false,
        notes: note,
        uploadedByName: entry.actorName,
      })
    : undefined;
  // The type and size are those that storage reports, not those the sender claimed.
  const file = { fileName, contentType: stored.type, storedName: stored.fileName, sizeBytes: stored.size };
  return taskEntries.insert(context, { ...entry, kind: 'file', text: note, file, documentId: filed?.documentId });
}

function namedEntry(context: MemberContext & { params: { entryId: string } }) {
  const entry = taskEntries.get(context, context.params.entryId);
  // Called for its refusal alone; the task itself is not needed.
  reachableTask(context, entry.taskId);
  return entry;
}

export const firmTasksArea = defineArea({
  ...FIRM_AREA,
  routes: [
    serve('GET /attorneys/task-links', (context) => ({ links: visibleTaskLinks(context, context.query.clientId) })),
    serve('PUT /attorneys/task-links/:taskId', { body: linkInput }, (context) => linkTask(context, context.body)),
    serve('GET /attorneys/tasks/:taskId/workfile', workFileOf),
    serve('POST /attorneys/tasks/:taskId/files', { body: fileInput }, (context) =>
      reply(201, postFile(context, context.body)),
    ),
    serve('POST /attorneys/tasks/:taskId/entries', { body: entryInput }, (context) =>
      reply(201, taskEntries.insert(context, { ...context.body, ...byMember(context) })),
    ),

    serve('GET /attorneys/task-entries/:entryId/file', (context) => {
      const file = namedEntry(context).file ?? refuseAsMissing('file');
      const fileData = Buffer.from(readStoredFile(context, file.storedName)).toString('base64');
      return { fileName: file.fileName, contentType: file.contentType, fileData };
    }),

    serve('DELETE /attorneys/task-entries/:entryId', (context) => {
      // Members may delete their own entries. For those of others, documents.write is enough if
      // the entry has a file; otherwise matters.write is required.
      const { entryId, actorUserId, file } = namedEntry(context);
      const managesFiles = file && can(context, firmRoles.right('documents.write'));
      if (actorUserId !== context.userId && !managesFiles) requirePermission(context, firmRoles.right('matters.write'));
      // Only the file of the log goes. The copy in the case, known by documentId, is left in
      // place.
      if (file) removeFile(context, file.storedName);
      taskEntries.remove(context, entryId);
      return { ok: true };
    }),
  ],
});
