/*
 * Copies an assigned filing task into Teamwork and tells the user how that went. The copy points
 * back to its origin through `sourceModule`, `sourceEntityType` and `sourceEntityId`. Two lookups
 * over the loaded lists, for the assignee's name and the task's filing, also serve the task
 * dialogs.
 */
import { dueDayOf, type Filing, filingIdOf, type FilingTask } from '#contract/filing-pro/filing.ts';
import { lang } from '#core/language.ts';
import { handOn } from '#core/requests/hand-on.ts';
import { isNetworkFailure } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { teamMembers } from '#features/team/team-members.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { filingData, filings } from '../filings/filing-data.ts';
import { priorityOf } from './task-actions.ts';

/**
 * Uses `||`, so an empty name is passed over like a missing one: full name, then first name, then
 * e-mail. An unknown user gives an empty string.
 */
export function assigneeName(userId: string | undefined): string {
  const member = teamMembers.data?.find((person) => person.userId === userId);
  return member?.fullName || member?.firstName || member?.email || '';
}

export const filingOfTask = ({ filingId }: FilingTask) =>
  filings.data?.find((filing) => filingIdOf(filing) === filingId);

/** Gives the assignee a task of their own in Teamwork. The filing task stands whatever comes of it. */
export async function mirrorInTeamwork(task: FilingTask, filing: Filing | undefined, userId: string) {
  // The task's own assignee wins over `userId`, which matters only when the task names nobody.
  // With neither there is no one to receive a copy, so nothing is sent.
  const assignedToUserId = task.assignedToUserId || userId;
  if (!assignedToUserId) return;
  const title = task.title || 'Filing Task';
  const label = filing?.filingType || filing?.type || filing?.filingSystem || 'Filing';
  // The request must carry the headers that `handOn` supplies. `dueDate` is left out of the body
  // altogether when the task has no due day.
  const result = await handOn((headers) =>
    filingData.call('POST /teamwork/tasks', {
      headers,
      body: {
        title,
        description: `${task.description || title} (Filing: ${label})`,
        status: 'pending',
        priority: priorityOf(task),
        assignedToUserId,
        assignedToName: assigneeName(assignedToUserId),
        createdByUserId: actingUserId(),
        sourceModule: 'filing-pro',
        sourceEntityType: 'filing-task',
        sourceEntityId: task.taskId,
        ...(dueDayOf(task) && { dueDate: task.dueDate }),
      },
    }),
  );
  // Whatever the outcome, it ends in a toast and not in an error for the caller. An unreachable
  // server is told apart from a refusal, whose wording makes clear that the filing task itself was
  // kept.
  if (result.ok) toast(lang('Task synced to Teamwork', 'Kazi imepelekwa kwenye Kazi za Timu'));
  else if (isNetworkFailure(result))
    toast(lang('Teamwork sync error', 'Hitilafu ya kutuma kwenye Kazi za Timu'), 'error');
  else
    toast(
      lang(
        'Teamwork sync failed — task saved locally',
        'Imeshindwa kutuma kwenye Kazi za Timu — kazi imehifadhiwa hapa',
      ),
      'warning',
    );
}
