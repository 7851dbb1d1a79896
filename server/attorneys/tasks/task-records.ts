/*
 * Stores the links and log entries of tasks and carries the walls around cases over to the tasks
 * linked to them. Loading this module registers that rule with hideTasks.
 */
import type { TaskEntry, TaskLink } from '#contract/attorneys/task-requests.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { hideTasks } from '#server/teamwork/task-access.ts';
import { tasks } from '#server/teamwork/tasks.ts';
import { inSight, walledCases } from '../case-access.ts';
import { defineFirmRecords, type WithId } from '../firm-records.ts';

interface StoredEntry extends TaskEntry {
  taskId: string;
  file?: { fileName: string; contentType: string; storedName: string; sizeBytes: number };
  /** The copy among the documents of the task's case. */
  documentId?: string | undefined;
}

export const taskLinks = defineFirmRecords<WithId<TaskLink>, 'id'>('task link', 'id', 'taskId', 'clientId');
export const taskEntries = defineFirmRecords<StoredEntry, 'entryId'>('task entry', 'entryId', 'taskId');

/**
 * A link whose task can no longer be found is left out, as is one that inSight turns down for this
 * viewer.
 */
export function visibleTaskLinks(context: TenantContext, clientId?: string): TaskLink[] {
  return taskLinks
    .list(context, { clientId })
    .filter(inSight(context))
    .filter(({ taskId }) => tasks.find(context, taskId));
}

// Worked out anew for each context: every task linked to a walled case is named as hidden.
hideTasks((context) =>
  walledCases(context)
    .flatMap((matterId) => taskLinks.list(context, { matterId }))
    .map(({ taskId }) => taskId),
);
