/*
 * Shows a plan's meetings: the weekly schedules in a card, when there are some, and below it the
 * single meetings with the latest start first. A click on a row opens the edit dialog, while the
 * menus postpone, cancel, restore or remove. The dialogs are loaded when asked for and do their
 * own saving; pausing or deleting a schedule and removing a meeting are saved from here through
 * the plan's helpers. What a row shows is worked out at render from the stored record, the loaded
 * committees and the clock.
 */
import { formatDayFirst } from '#contract/calendar-day.ts';
import { inOrder } from '#contract/in-order.ts';
import { isLive, type Meeting, type MeetingSeries, type ReversalMode } from '#contract/solvane/meeting.ts';
import { dotted } from '#core/dotted.ts';
import { lang, language } from '#core/language.ts';
import { weekdayName } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { Menu } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge, type BadgeLook } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { committeeData, type Workspace } from '../event-data.ts';
import type { InEvent } from '../frame/event-view.tsx';
import type { InPlan } from '../preparations/plan-lists.tsx';
import { changePlan, savePlan, withoutRecord } from '../preparations/save-plan.ts';
import { EVENT_WORDS, groupNamer } from '../words.ts';
import type { Edited } from './meeting-values.ts';
import { cadenceLabel, formatMeetingWhen, meetingTypes } from './meeting-wording.ts';

const edit = async (edited: Edited) => (await forDialog(import('./meeting-dialog.tsx')))?.showMeeting(edited);
const reverse = async (meeting: Meeting, mode: ReversalMode) =>
  (await forDialog(import('./reversal-dialog.tsx')))?.showMeetingReversal(meeting, mode);

/**
 * Missing lists count as empty. Until the committees are loaded an id shows as '…', and an id that
 * matches none of them shows as itself instead of vanishing. With neither committees nor groups
 * the label says all guests, which is also whom meetingSmsJobs addresses in that case.
 */
function audienceLabel({ event }: Workspace, { committeeIds = [], guestGroups = [] }: Meeting): string {
  const committees = committeeData.data?.committees;
  const names = committeeIds.map((id) =>
    committees ? (committees.find((committee) => committee.id === id)?.name ?? id) : '…',
  );
  return [...names, ...guestGroups.map(groupNamer(event))].join(' + ') || lang('all guests', 'waalikwa wote');
}

function statusLook(meeting: Meeting): BadgeLook {
  if (meeting.status === 'cancelled') return { label: lang('Cancelled', 'Kimefutwa'), tone: 'neutral' };
  if (meeting.status === 'postponed') return { label: lang('Postponed', 'Kimeahirishwa'), tone: 'warning' };
  // Held is not stored but read off the clock: a meeting turns from Scheduled to Held once its
  // start has passed. A start that does not parse gives NaN, so the comparison is false and the
  // badge stays at Scheduled. The stored statuses are tested first, or a cancelled meeting would
  // show as Held once its time is over.
  return Date.parse(meeting.startsAt) < Date.now()
    ? { label: lang('Held', 'Kimefanyika'), tone: 'success' }
    : { label: lang('Scheduled', 'Kimepangwa'), tone: 'info' };
}

/**
 * The reversal dialog stores no noticeSentAt when the notice did not go out or was not wanted, so
 * a reversal without that time is one the guests were not told of. The mode itself is returned, so
 * that the same notice can be offered again.
 */
const untoldReversal = (meeting: Meeting) => (meeting.noticeSentAt ? undefined : meeting.lastReversal);

function MeetingStatus({ meeting }: { meeting: Meeting }) {
  const { label, tone } = statusLook(meeting);
  return (
    <Row gap="tight">
      <Badge tone={tone}>{label}</Badge>
      {untoldReversal(meeting) && <Badge tone="danger">{lang('NOT TOLD', 'HAWAJAAMBIWA')}</Badge>}
    </Row>
  );
}

function deleteMeeting(workspace: Workspace, meeting: Meeting): Promise<boolean> {
  return runRequest({
    confirm: lang(
      'Remove this meeting from the list? Nobody is told.',
      'Ondoa kikao hiki kwenye orodha? Hakuna atakayejulishwa.',
    ),
    // The SMS jobs are cancelled first because their ids are stored on the meeting: once it is
    // removed, a waiting reminder could no longer be found through it. A failure ends the request
    // and keeps the meeting for another try. Ids that could not be cancelled for another reason,
    // such as a job that has run, do not hold up the removal.
    async request() {
      const { failure } = await (await import('./meeting-messages.ts')).cancelOwnJobs(workspace, meeting);
      return failure ?? savePlan(workspace, ({ meetings }) => ({ meetings: withoutRecord(meetings, meeting.id) }));
    },
    success: EVENT_WORDS.saved(),
  });
}

function meetingActions(workspace: Workspace, meeting: Meeting) {
  const untold = untoldReversal(meeting);
  // Entries that do not apply stay in the array as false or undefined. An untold reversal is
  // reopened in its own mode, so that the dialog starts from the stored reason. Postponing starts
  // as postpone_date, and the dialog still lets the user switch to an open date or a cancellation.
  return [
    untold && { label: lang('Send the notice', 'Tuma taarifa'), run: () => reverse(meeting, untold) },
    isLive(meeting)
      ? { label: lang('Postpone', 'Ahirisha'), run: () => reverse(meeting, 'postpone_date') }
      : { label: WORDS.restore(), run: () => reverse(meeting, 'restore') },
    { label: WORDS.edit(), run: () => edit({ meeting }) },
    meeting.status !== 'cancelled' && {
      label: lang('Cancel the meeting', 'Futa kikao'),
      danger: true,
      run: () => reverse(meeting, 'cancel'),
    },
    { label: WORDS.remove(), danger: true, run: () => deleteMeeting(workspace, meeting) },
  ];
}

function SeriesRow({ workspace, series }: InEvent & { series: MeetingSeries }) {
  const { id, enabled, until } = series;
  // The new value comes from the row as it was drawn, not from the stored copy. Two quick clicks
  // on Pause therefore both write false, instead of the second one undoing the first.
  const toggle = () =>
    changePlan(workspace, ({ meetingSeries }) => ({
      meetingSeries: meetingSeries.map((stored) => (stored.id === id ? { ...stored, enabled: !enabled } : stored)),
    }));
  // Takes out the schedule alone; the plan's meetings are left as they are, as the question tells
  // the user.
  const deleteSeries = () =>
    changePlan(
      workspace,
      ({ meetingSeries }) => ({ meetingSeries: withoutRecord(meetingSeries, id) }),
      lang(
        'Delete this schedule? Meetings already created stay; no new ones will be minted automatically.',
        'Futa ratiba hii? Vikao vilivyotengenezwa vinaendelea; havitaundwa vipya kiotomatiki.',
      ),
    );
  return (
    <Item
      title={
        <>
          {meetingTypes.label(series.type)}{' '}
          <Badge tone={enabled ? 'info' : 'neutral'}>
            {enabled ? lang('WEEKLY', 'KILA WIKI') : lang('PAUSED', 'IMESIMAMA')}
          </Badge>
        </>
      }
      detail={dotted(
        cadenceLabel(series.intervalWeeks),
        `${weekdayName(series.weekday)} ${series.timeOfDay}`,
        series.location,
        until && `${lang('until', 'hadi')} ${formatDayFirst(until)}`,
      )}
      trailing={
        <>
          <Button size="small" onClick={toggle}>
            {enabled ? lang('Pause', 'Simamisha') : lang('Resume', 'Endelea')}
          </Button>
          <Menu actions={[{ label: WORDS.delete(), danger: true, run: deleteSeries }]} />
        </>
      }
      onClick={() => edit({ series })}
    />
  );
}

export function MeetingList({ workspace, plan }: InPlan) {
  // The arguments to inOrder are swapped to put the latest start on top. toSorted makes a new
  // array, so the plan's own order is not disturbed by drawing it.
  return (
    <>
      {plan.meetingSeries.length > 0 && (
        <Card flush>
          <ItemList>
            {plan.meetingSeries.map((series) => (
              <SeriesRow key={series.id} workspace={workspace} series={series} />
            ))}
          </ItemList>
        </Card>
      )}
      <RecordList<Meeting>
        source={plan.meetings.toSorted((one, other) => inOrder(other.startsAt, one.startsAt))}
        rowKey={(meeting) => meeting.id}
        search={false}
        empty={lang(
          'No meetings yet. Plan one, or a weekly schedule.',
          'Bado hakuna vikao. Panga kimoja, au ratiba ya kila wiki.',
        )}
        columns={[
          textColumn(lang('Meeting', 'Kikao'), (meeting) => `Kikao cha ${meeting.title}`, {
            strong: true,
            detail: (meeting) => audienceLabel(workspace, meeting),
          }),
          textColumn(WORDS.date(), (meeting) => formatMeetingWhen(meeting.startsAt, language.value), {
            phone: 'wide',
            detail: (meeting) => meeting.location,
          }),
          { header: WORDS.status(), phone: 'status', cell: (meeting) => <MeetingStatus meeting={meeting} /> },
        ]}
        onRowClick={(meeting) => edit({ meeting })}
        rowActions={(meeting) => meetingActions(workspace, meeting)}
      />
    </>
  );
}
