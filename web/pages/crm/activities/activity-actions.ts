/*
 * Sends changes of CRM activities to the server. Completion is shown in the shared activities list
 * first and saved afterwards, while deletion asks for confirmation and does not touch that list
 * itself.
 */
import { lang } from '#core/language.ts';
import { crmData } from '#features/crm-data.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { refusedAs } from '../crm-words.ts';
import { activities } from '../records.ts';

export async function toggleActivityComplete(activityId: string, completed: boolean): Promise<void> {
  // Both fields change together because the feed treats either one as proof of completion: a
  // status left at 'completed' would keep an unticked activity done.
  const body = { completed, status: completed ? 'completed' : 'pending' } as const;
  activities.update((all) =>
    all.map((activity) => (activity.activityId === activityId ? { ...activity, ...body } : activity)),
  );
  const isSaved = await runRequest({
    request: () => crmData.call('PUT /crm/activities/:activityId', { params: { activityId }, body, bare: true }),
    success: completed
      ? lang('Activity completed', 'Shughuli imekamilika')
      : lang('Activity reopened', 'Shughuli imefunguliwa tena'),
    failure: refusedAs(lang('Failed to update', 'Imeshindwa kusasisha')),
  });
  // The list already shows the new state, so after a failed save it has to be invalidated or it
  // would keep a change the server did not take.
  if (!isSaved) activities.invalidate();
}

export function deleteActivity(activityId: string): Promise<boolean> {
  return runRequest({
    confirm: { message: lang('Delete this activity?', 'Futa shughuli hii?'), danger: true },
    request: () => crmData.call('DELETE /crm/activities/:activityId', { params: { activityId }, bare: true }),
    success: lang('Activity deleted', 'Shughuli imefutwa'),
    failure: refusedAs(lang('Failed to delete activity', 'Imeshindwa kufuta shughuli')),
  });
}
