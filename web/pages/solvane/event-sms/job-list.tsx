/*
 * Lists an event's SMS jobs with their progress and status, and offers to send or cancel those
 * still waiting. `statusOf` turns the stored job into the status that is shown, which can differ
 * from the stored one; the row actions go by the stored status. Both actions ask first and then
 * post to the job's own path.
 */
import { SIMULATED_JOB } from '#contract/solvane/sms-job.ts';
import type { ListedJob } from '#contract/solvane/sms-requests.ts';
import { lang } from '#core/language.ts';
import { saveOnce } from '#core/saves/save.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { eventData, signed } from '../event-data.ts';
import type { InEvent } from '../frame/event-view.tsx';
import { EVENT_WORDS } from '../words.ts';
import { confirmSend, isPartlySent, sendWithProgress, smsAudiences } from './sms-data.ts';
import { bodyColumn } from './template-lists.tsx';

/**
 * `partly` and `simulated` are made by `statusOf` from other fields of the job; the other keys are
 * matched with `job.status` directly.
 */
const jobStatuses = vocabulary({
  scheduled: ['Waiting', 'Inasubiri', 'info'],
  sent: ['Sent', 'Imetumwa', 'success'],
  failed: ['Failed', 'Imeshindwa', 'danger'],
  cancelled: ['Cancelled', 'Imeghairiwa', 'neutral'],
  partly: ['Partly sent', 'Imetumwa kwa baadhi', 'warning'],
  simulated: ['Not sent', 'Haikutumwa', 'warning'],
});

/**
 * The marker in `errorMessage` is tested first, since it overrules the stored status: a job stored
 * as "sent" that carries it shows "Not sent".
 */
function statusOf(job: ListedJob): string | undefined {
  if (job.errorMessage === SIMULATED_JOB) return 'simulated';
  return isPartlySent(job) ? 'partly' : job.status;
}

function waitingActions({ eventId }: { eventId: string }, job: ListedJob) {
  const params = { eventId, jobId: job.id };
  // `confirmSend` must come first; when it is declined, neither the progress display nor the
  // request starts. The body holds only the signature, because the server already has the job's
  // text and audience.
  const sendNow = async () =>
    (await confirmSend(params, job)) &&
    sendWithProgress(
      () =>
        saveOnce(() =>
          eventData.call('POST /solvane/events/:eventId/sms/jobs/:jobId/execute', { params, body: signed({}) }),
        ),
      {
        title: lang('Sending scheduled SMS…', 'Inatuma SMS zilizopangwa…'),
        sub: lang('Connecting and delivering messages…', 'Inaunganisha na kutoa ujumbe…'),
      },
    );
  // Here the question is part of `runRequest`, so no separate confirmation is needed. The message
  // on success reuses the status label that the row will carry.
  const cancel = () =>
    runRequest({
      confirm: lang('Cancel scheduled SMS?', 'Ghairi SMS iliyopangwa?'),
      request: () =>
        eventData.call('POST /solvane/events/:eventId/sms/jobs/:jobId/cancel', { params, body: signed({}) }),
      success: jobStatuses.label('cancelled'),
    });
  return [
    { label: lang('Send now', 'Tuma sasa'), run: sendNow },
    { label: WORDS.cancel(), danger: true, run: cancel },
  ];
}

/**
 * Actions are given only to jobs stored as `scheduled`. An unknown recipient count leaves the
 * "Sent" cell blank, whereas a known count of 12 without a sent count reads 0/12. The simulated
 * marker is kept out of the detail text, as the badge already tells it.
 */
export function JobList({ workspace: { params }, jobs }: InEvent & { jobs: ListedJob[] }) {
  return (
    <RecordList<ListedJob>
      heading={<h2>{lang('Sent and scheduled', 'Zilizotumwa na zilizopangwa')}</h2>}
      source={jobs}
      rowKey={(job) => job.id}
      search={false}
      pageSize={10}
      columns={[
        textColumn(lang('Audience', 'Wapokeaji'), (job) => smsAudiences.label(job.audience), { strong: true }),
        bodyColumn(),
        textColumn(EVENT_WORDS.time(), (job) => formatDateTime(job.scheduledAt ?? job.createdAt), {
          nowrap: true,
          phone: 'double',
        }),
        textColumn(
          lang('Sent', 'Imetumwa'),
          (job) => (job.recipientCount === undefined ? '' : `${job.sentCount ?? 0}/${job.recipientCount}`),
          { detail: ({ errorMessage }) => (errorMessage === SIMULATED_JOB ? '' : errorMessage), phone: 'double' },
        ),
        badgeColumn(WORDS.status(), (job) => jobStatuses.look(statusOf(job))),
      ]}
      empty={lang('No SMS has been sent for this event yet.', 'Bado hakuna SMS iliyotumwa kwa tukio hili.')}
      rowActions={(job) => (job.status === 'scheduled' ? waitingActions(params, job) : [])}
    />
  );
}
