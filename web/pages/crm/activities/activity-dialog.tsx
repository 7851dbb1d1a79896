/*
 * Provides the form that logs a new activity or edits an existing one. For an existing record
 * valuesOf fills the form and saveActivity sends it back; without a record the form starts blank
 * and its fields go to logActivity. editActivity starts from an id and needs the shared activities
 * list to find the record.
 */
import { calendarDay } from '#contract/calendar-day.ts';
import type { Activity } from '#contract/crm/pipeline-requests.ts';
import { lang } from '#core/language.ts';
import { crmData, logActivity, textOfActivity, typeOfActivity } from '#features/crm-data.ts';
import { ActivityInputs, BLANK_ACTIVITY } from '#features/lead-view/activity-fields.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { LeadField } from '../contacts/lead-field.tsx';
import { activities } from '../records.ts';

/**
 * Type and text come through the same readers the feed uses, so the form opens with what the list
 * showed.
 */
function valuesOf(activity: Activity): typeof BLANK_ACTIVITY {
  return {
    leadId: activity.leadId ?? '',
    activityType: typeOfActivity(activity),
    summary: textOfActivity(activity),
    note: activity.note ?? '',
    nextFollowUpAt: calendarDay(activity.nextFollowUpAt),
  };
}

/**
 * An edit is copied into description and type only where the record already fills them. With a
 * description of 'Call' and a new summary of 'Visit', both go out as 'Visit'; otherwise the old
 * description would still be displayed.
 */
function saveActivity(activity: Activity, fields: typeof BLANK_ACTIVITY) {
  // Where a record has a description or a `type`, those are shown.
  const body = {
    ...fields,
    ...(activity.description && { description: fields.summary }),
    ...(activity.type && { type: fields.activityType }),
  };
  return crmData.call('PUT /crm/activities/:activityId', { params: activity, body, bare: true });
}

export function openActivityForm(activity?: Activity) {
  return openFormDialog({
    title: activity ? lang('Edit activity', 'Hariri shughuli') : lang('Log activity', 'Andika shughuli'),
    initial: activity ? valuesOf(activity) : BLANK_ACTIVITY,
    record: editedRecord(activities, 'activityId', activity, valuesOf),
    submit: (fields) => (activity ? saveActivity(activity, fields) : logActivity(fields)),
    success: lang('Activity saved', 'Shughuli imehifadhiwa'),
    // An activity whose leadId is 'system' gets no lead picker, since the picker is required. A
    // new activity has no leadId yet and does get one.
    body: ({ fields }) => (
      <>
        {activity?.leadId !== 'system' && <LeadField required field={fields.leadId} />}
        <ActivityInputs fields={fields} />
      </>
    ),
  });
}

/**
 * No form opens when the list could not be loaded or does not hold the id.
 */
export async function editActivity(activityId: string): Promise<void> {
  const all = await forDialog(activities.load());
  const activity = all?.ok && all.data.find((candidate) => candidate.activityId === activityId);
  if (activity) await openActivityForm(activity);
}
