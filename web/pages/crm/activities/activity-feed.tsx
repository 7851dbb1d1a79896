/*
 * Lists the CRM activities, with the number still open and the SMS balance above them. The records
 * come from the shared activities resource, and the names in the lead column are looked up in the
 * separate leads resource. What isDone decides drives the checkbox, the text style and, through
 * isToDo, the open count, so one tick passed to toggleActivityComplete affects all three.
 */
import { ListTodo } from 'lucide-preact';
import type { Activity } from '#contract/crm/pipeline-requests.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { activityTypes, textOfActivity, typeOfActivity } from '#features/crm-data.ts';
import { isSendLog } from '#features/lead-view/lead-services.ts';
import { SmsBalanceCard } from '#features/sms-credits/credits-view.tsx';
import { smsBalance } from '#features/sms-credits/sms-balance.ts';
import { WORDS } from '#ui/common-words.ts';
import { KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { CRM_WORDS } from '../crm-words.ts';
import { openEditActivityModal, openNewActivityModal } from '../openers.ts';
import { activities, leads } from '../records.ts';
import { sendMenu } from '../sending/send-menu.ts';
import { deleteActivity, toggleActivityComplete } from './activity-actions.ts';
import './activity-feed.css';

/**
 * Either field is enough: a record with status 'completed' is done even if its completed flag is
 * absent or false. Code that reopens an activity therefore has to change both.
 */
const isDone = ({ completed, status }: Activity) => completed === true || status === 'completed';
/**
 * A send log counts as open work only if it has a follow-up date, as the sending itself leaves
 * nothing to do. Without a date, an unfinished send log is skipped while any other unfinished
 * activity is counted.
 */
const isToDo = (activity: Activity) => !isDone(activity) && Boolean(activity.nextFollowUpAt || !isSendLog(activity));

/**
 * The change handler passes on the checkbox state after the click, so the same call completes an
 * open activity and reopens a finished one. The box itself is drawn from the record, which is why
 * the action updates the list before the server has answered.
 */
function titleCell(activity: Activity) {
  const label = lang('Mark complete', 'Weka kuwa imekamilika');
  const text = textOfActivity(activity) || '—';
  return (
    <div class="activity-title">
      <input
        type="checkbox"
        title={label}
        aria-label={label}
        checked={isDone(activity)}
        onChange={({ currentTarget }) => void toggleActivityComplete(activity.activityId, currentTarget.checked)}
      />
      <span class={isDone(activity) ? 'activity-completed' : undefined}>
        <strong>{activityTypes.look(typeOfActivity(activity)).label}</strong> — {text}
      </span>
    </div>
  );
}

export function View() {
  useFresh(activities);
  useFresh(smsBalance);
  // The map spares each row a search through the leads. Until the leads have loaded it is built
  // from undefined and is simply empty, so the activities can be shown at once with the lead names
  // blank.
  const leadNames = new Map(leads.data?.map(({ leadId, fullName }) => [leadId, fullName]));
  return (
    <Screen
      id="tab-activities"
      title={lang('Activities', 'Shughuli')}
      mainAction={{ label: lang('Log Activity', 'Andika Shughuli'), run: openNewActivityModal }}
      moreActions={[sendMenu()]}
    >
      <KpiStrip>
        <LoadedKpi
          resource={activities}
          icon={ListTodo}
          tone="warning"
          label={lang('Still open', 'Bado wazi')}
          figures={(all) => ({ value: all.filter(isToDo).length })}
        />
        <SmsBalanceCard id="crmActivitiesSmsBalanceCard" />
      </KpiStrip>
      <RecordList<Activity>
        source={activities}
        rowKey={(activity) => activity.activityId}
        failed={lang('Could not load activities.', 'Imeshindwa kupakia shughuli.')}
        empty={lang(
          'No activities yet. Log your first activity.',
          'Bado hakuna shughuli. Andika shughuli yako ya kwanza.',
        )}
        filters={[
          {
            label: WORDS.type(),
            all: lang('All types', 'Aina zote'),
            options: activityTypes.options(),
            value: typeOfActivity,
          },
        ]}
        columns={[
          { header: lang('Activity', 'Shughuli'), value: textOfActivity, cell: titleCell },
          textColumn(CRM_WORDS.lead(), ({ leadId = '' }) => leadNames.get(leadId)),
          dateColumn(WORDS.date(), (activity) => activity.createdAt),
          dateColumn(lang('Follow-up', 'Ufuatiliaji'), (activity) => activity.nextFollowUpAt),
        ]}
        rowActions={({ activityId }) => [
          { label: WORDS.edit(), run: () => openEditActivityModal(activityId) },
          { label: WORDS.delete(), danger: true, run: () => deleteActivity(activityId) },
        ]}
      />
    </Screen>
  );
}
