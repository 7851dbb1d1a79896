/*
 * Serves the farming projects and what hangs on them: tasks, stage events, attached files and the
 * definitions of custom fields. Tasks, events and attachments are collections of their own, tied
 * to a project by projectId, and reading one project gathers them into one reply. Tasks can have a
 * parent and can wait for others through dependsOn. Creating or editing a task therefore goes
 * through requireSound, and removeTask repairs the references that a deleted task leaves behind.
 */
import type * as v from 'valibot';
import {
  type AgronomicEvent,
  attachmentInput,
  type CustomFieldDef,
  fieldDefInput,
  type ProjectAttachment,
  projectInput,
  stageInput,
  taskInput,
} from '#contract/farming/labour/projects.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { fileReply, removeFile, storeFile } from '#server/platform/files.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { keptRecords } from '../farming-rights.ts';
import { bytesOfDataUrl } from './data-url.ts';
import { farmCollection, farmProjects, listing } from './labour-collections.ts';

type TaskInput = v.InferOutput<typeof taskInput>;
type Task = TaskInput & { taskId: string; projectId: string };

const tasks = farmCollection<Task, 'taskId'>('project-tasks', 'task', 'taskId');
const events = farmCollection<AgronomicEvent & { projectId: string }, 'eventId'>('project-events', 'event', 'eventId');
const attachments = farmCollection<ProjectAttachment, 'attachmentId'>('attachments', 'attachment', 'attachmentId');
const fieldDefs = farmCollection<CustomFieldDef, 'fieldDefId'>('custom-fields', 'custom field', 'fieldDefId');

/**
 * Looks up by both ids, so a task of another project counts as missing. This keeps parents and
 * dependencies inside one project.
 */
function taskIn(context: TenantContext, projectId: string, taskId: string): Task {
  return tasks.findBy(context, { projectId, taskId }) ?? refuseAsMissing('task');
}

/**
 * A new task has no taskId to pass, as nothing can wait for it yet. An edit passes the stored
 * task, so that a loop back to it can be found.
 */
function requireSound(
  context: TenantContext,
  { projectId, taskId = '' }: { projectId: string; taskId?: string },
  input: TaskInput,
) {
  if (input.parentTaskId) taskIn(context, projectId, input.parentTaskId);
  const awaited = new Set(input.dependsOn);
  // The loop also visits ids added to the set while it runs, so it gathers what the task waits for
  // directly and through others. An id already present is not added again, so the loop ends. If B
  // waits for A and A is now to wait for B, the walk goes from B to A, and the check below finds A
  // itself.
  for (const id of awaited) for (const earlier of taskIn(context, projectId, id).dependsOn) awaited.add(earlier);
  if (awaited.has(taskId))
    refuse(400, 'circular_dependency', [
      'A task cannot wait for one that waits for it.',
      'Kazi haiwezi kusubiri nyingine inayoisubiri yenyewe.',
    ]);
  requireOrderedDates(input);
}

function requireOrderedDates({ plannedStartDate, plannedEndDate }: Pick<Task, 'plannedStartDate' | 'plannedEndDate'>) {
  // With one date missing there is nothing to compare, and a start and end on the same day pass.
  if (plannedStartDate && plannedEndDate && plannedEndDate < plannedStartDate) {
    refuse(400, 'invalid_period', ['The planned end is before the start.', 'Mwisho uliopangwa uko kabla ya mwanzo.']);
  }
}

/** Its sub-tasks move up a level, and nothing waits for it any longer. */
function removeTask(context: TenantContext, gone: Task): void {
  // Removed first, so that the list below no longer contains it.
  tasks.remove(context, gone.taskId);
  for (const { taskId, parentTaskId, dependsOn } of tasks.list(context, { projectId: gone.projectId })) {
    // If C sits under B and B under A, removing B puts C under A. An id left behind in dependsOn
    // would make taskIn refuse when a task that leads to it is next saved.
    tasks.update(context, taskId, {
      parentTaskId: parentTaskId === gone.taskId ? gone.parentTaskId : parentTaskId,
      dependsOn: dependsOn.filter((id) => id !== gone.taskId),
    });
  }
}

/** "Soil type" becomes `soil_type`, so it never meets the system's own keys, such as `_gpsSource`. */
function newFieldKey(context: TenantContext, entityType: string, label: string): string {
  // Runs of letters and digits are joined by underscores and the rest is dropped: "Plot no. (2)"
  // gives `plot_no_2`. A label with neither gives 'field'.
  const fieldKey =
    label
      .toLowerCase()
      .match(/[\p{L}\d]+/gu)
      ?.join('_') ?? 'field';
  // Keys are unique within one entity type, so two types may both have `soil_type`.
  if (fieldDefs.findBy(context, { entityType, fieldKey }))
    refuse(409, 'field_exists', ['That field already exists.', 'Sehemu hiyo tayari ipo.']);
  return fieldKey;
}

export const farmProjectsArea = defineArea({
  modules: ['contract_farming'],
  routes: keptRecords([
    serve('GET /contract-farming/projects', (context) => ({
      projects: farmProjects.list(context, { status: context.query.status }, listing(context.query, 'name', 'code')),
    })),
    serveCollection(farmProjects, {
      path: '/contract-farming/projects',
      listKey: 'projects',
      recordKey: 'project',
      omit: ['list', 'read', 'delete'],
      body: projectInput,
      afterSave: (_context, project) => requireOrderedDates(project),
    }),
    serve('GET /contract-farming/projects/:projectId', (context) => {
      const planned = tasks.list(context, context.params);
      return {
        project: farmProjects.get(context, context.params.projectId),
        tasks: planned,
        dependencies: planned.flatMap(({ taskId, dependsOn }) =>
          dependsOn.map((id) => ({ taskId, dependsOnTaskId: id })),
        ),
        agronomicEvents: events.list(context, context.params, { orderBy: 'eventDate', descending: true }),
        attachments: attachments.list(context, context.params),
      };
    }),
    serve('POST /contract-farming/projects/:projectId/advance-stage', { body: stageInput }, (context) => {
      // The project holds just its current stage; the event inserted next is what remains of each
      // change.
      const { projectId } = farmProjects.update(context, context.params.projectId, {
        currentStage: context.body.stage,
      });
      return { event: events.insert(context, { ...context.body, projectId }) };
    }),

    serve('POST /contract-farming/projects/:projectId/tasks', { body: taskInput }, (context) => {
      const { projectId } = farmProjects.get(context, context.params.projectId);
      requireSound(context, { projectId }, context.body);
      return { task: tasks.insert(context, { ...context.body, projectId }) };
    }),
    serve('PUT /contract-farming/projects/:projectId/tasks/:taskId', { body: taskInput }, (context) => {
      const task = taskIn(context, context.params.projectId, context.params.taskId);
      requireSound(context, task, context.body);
      // The stored parent wins over the one in the body. So an edit cannot put a task under its
      // own sub-task, a loop that requireSound does not look for.
      return { task: tasks.update(context, task.taskId, { ...context.body, parentTaskId: task.parentTaskId }) };
    }),
    serve('DELETE /contract-farming/projects/:projectId/tasks/:taskId', (context) => {
      removeTask(context, taskIn(context, context.params.projectId, context.params.taskId));
      return { ok: true };
    }),

    serve('POST /contract-farming/attachments', { body: attachmentInput }, (context) => {
      // The file's content is split off here, so that it does not end up in the attachment record.
      const { dataUrl, ...described } = context.body;
      farmProjects.get(context, described.projectId);
      const { fileName, size } = storeFile(context, { name: described.fileName, bytes: bytesOfDataUrl(dataUrl, 8) });
      // The stored file's name becomes the record's id, which is how the file and delete routes
      // get from the one to the other.
      return { attachment: attachments.insert(context, { ...described, attachmentId: fileName, size }) };
    }),
    serve('GET /contract-farming/attachments/:attachmentId/file', (context) =>
      fileReply(context, attachments.get(context, context.params.attachmentId).attachmentId),
    ),
    serve('DELETE /contract-farming/attachments/:attachmentId', (context) => {
      attachments.remove(context, context.params.attachmentId);
      removeFile(context, context.params.attachmentId);
      return { ok: true };
    }),

    serveCollection(fieldDefs, {
      path: '/contract-farming/custom-fields',
      listKey: 'defs',
      filters: ['entityType'],
      sort: (one, other) => one.createdAt.localeCompare(other.createdAt),
      omit: ['read', 'update'],
      body: fieldDefInput,
      // Updates are omitted above, so this runs on creation and a key stays as it was made, even
      // though it came from the label.
      prepare: (context, input) => ({ ...input, fieldKey: newFieldKey(context, input.entityType, input.fieldLabel) }),
    }),
  ]),
});
