/*
 * Lists the reminders of a case and builds the menu action that sends one at once. ReminderLog
 * filters the pack's jobs, and each job becomes a row through eventLabel for its title, detailOf
 * for the line below and the status words for its badge. Jobs carry just the id of what they
 * concern, so titles are looked up in the same pack. The filings and proceedings tables use
 * remindAction for their rows.
 */
import type { ClientReminder, MatterPack } from '#contract/attorneys/case-records.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { firm } from '../../firm-data.ts';
import { firmFailure } from '../../firm-failures.ts';
import { shownName } from '../../labels/human-label.ts';
import { proceedingTitle } from '../../labels/own-terms.ts';
import { channels, firmVocabulary, reminderOffsets } from '../../labels/terms.ts';
import type { TabProps } from '../case-actions.tsx';

const statuses = firmVocabulary({
  pending: ['Planned', 'Kimepangwa', 'info'],
  sending: ['Sending', 'Kinatumwa', 'info'],
  sent: ['Sent', 'Kimetumwa', 'success'],
  skipped: ['Not sent', 'Hakikutumwa', 'warning'],
  cancelled: ['Cancelled', 'Kimeghairiwa'],
});

/**
 * The first cell may hold several codes parted by spaces that share one wording. The first row
 * with a match wins, so a code belongs in one row only.
 */
const REASONS: [codes: string, english: string, swahili: string][] = [
  ['rescheduled proceeding_moved deadline_moved', 'date moved', 'tarehe imesogezwa'],
  ['trashed', 'moved to Trash', 'kimefutwa'],
  ['status_held', 'proceeding held', 'kikao kimefanyika'],
  ['status_adjourned', 'adjourned', 'kimeahirishwa'],
  ['status_vacated', 'vacated', 'kikao kimefutwa'],
  ['filed already_filed', 'filed', 'limewasilishwa'],
  ['case_closed', 'case closed', 'shauri limefungwa'],
  ['no_contact', 'client has no phone or email', 'mteja hana simu wala barua pepe'],
  ['no_channel', 'no channel switched on', 'hakuna njia iliyowashwa'],
  ['duplicate', 'already sent', 'kilishatumwa'],
  ['notify_failed notify_error', 'delivery failed', 'hakikufika'],
  ['proceeding_not_upcoming deadline_not_upcoming', 'no longer upcoming', 'tarehe imepita'],
];

function reasonLabel(reason = '') {
  // Splitting makes the match a whole code, not a piece of one: "already_filed" finds the row
  // worded "filed", while "already" finds nothing. A missing or unknown reason gives undefined,
  // and no label.
  const row = REASONS.find(([codes]) => codes.split(' ').includes(reason));
  return row && lang(row[1], row[2]);
}

/**
 * Names what a reminder is about. Any kind other than the two tested here is looked up among the
 * hearings.
 */
function eventLabel({ kind, entityId }: ClientReminder, { filings, hearings }: MatterPack): string {
  if (kind === 'compliance_reminder') return lang('Compliance date', 'Tarehe ya uzingatiaji');
  if (kind === 'filing_deadline_reminder') {
    const title = shownName(filings?.find(({ filingId }) => filingId === entityId)?.title);
    // The brackets keep the colon tied to the title. A filing called Reply gives "Filing deadline:
    // Reply"; a filing that isn't in the pack should not leave a colon hanging.
    return lang('Filing deadline', 'Mwisho wa kuwasilisha') + (title && `: ${title}`);
  }
  const hearing = hearings?.find(({ hearingId }) => hearingId === entityId);
  // A hearing that isn't in the pack gets the general word. The lookup uses the pack's full list,
  // without the deletedAt filter of the proceedings table.
  return hearing ? proceedingTitle(hearing) : lang('Proceeding', 'Kikao');
}

function detailOf(job: ClientReminder): string {
  // Results of actual sending come before the planned channels. With two results of which the
  // second failed, the text is the first label, then the second followed by ✕. An empty results
  // list counts as none, so the planned channels are shown.
  const sentBy = job.results?.length
    ? job.results.map(({ channel, ok }) => channels.label(channel) + (ok ? '' : ' ✕'))
    : job.channels?.map((channel) => channels.label(channel));
  // A sent job shows when it went out, provided sentAt is there; in any other case the planned
  // sendAt is shown. A job sent by hand says so instead of naming its offset.
  return dotted(
    formatDateTime((job.status === 'sent' && job.sentAt) || job.sendAt),
    job.manual ? lang('Sent by hand', 'Kimetumwa kwa mkono') : reminderOffsets.label(job.offsetKey),
    sentBy?.join(', '),
    reasonLabel(job.reason),
  );
}

/**
 * Checks nothing itself: the tables offer it after testing the user's right, the client on the
 * case and that the date is still ahead. The kind and the id must belong together, a hearing's id
 * with hearing_reminder or a filing's with filing_deadline_reminder.
 */
export function remindAction(kind: string, entityId: string): Action {
  return {
    label: lang('Remind client now', 'Mkumbushe mteja sasa'),
    run: () =>
      runRequest({
        request: () => firm.call('POST /attorneys/reminders/send-now', { body: { kind, entityId }, sends: true }),
        success: lang('Reminder sent to the client', 'Mteja amekumbushwa'),
        failure: firmFailure(),
      }),
  };
}

export function ReminderLog({ pack }: TabProps) {
  const hasClient = Boolean(pack.detail.clientId);
  // Without a client nothing is listed, even if the pack holds jobs, so the empty text asking for
  // a client is what appears. Appointment reminders are left out in either case.
  const jobs = pack.reminders?.filter(({ kind }) => hasClient && kind !== 'appointment_reminder') ?? [];
  const empty = hasClient
    ? lang(
        'No reminders yet. They are planned automatically for proceedings, filing deadlines and compliance dates.',
        'Bado hakuna vikumbusho. Hupangwa vyenyewe kwa vikao, mwisho wa kuwasilisha na tarehe za uzingatiaji.',
      )
    : lang(
        'Link a client to this case to remind them of its dates.',
        'Unganisha mteja na shauri hili ili akumbushwe tarehe zake.',
      );
  return (
    <Card title={lang('Client reminders', 'Vikumbusho vya mteja')}>
      <ShortList most={40} empty={empty}>
        {jobs.map((job) => {
          // Both the wording and the colour of the badge come from the statuses table above, so a
          // status is changed there and not here.
          const { label, tone } = statuses.look(job.status);
          return (
            <Item title={eventLabel(job, pack)} detail={detailOf(job)} trailing={<Badge tone={tone}>{label}</Badge>} />
          );
        })}
      </ShortList>
    </Card>
  );
}
