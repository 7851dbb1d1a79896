/*
 * Lists the interviews and offers the steps that can follow a scheduled one. Rows come from the
 * interviews source, with candidate and job names already on them, while the interviewer's name is
 * looked up by employeeName. A click on a row opens the candidate, the main action opens the
 * scheduling dialog, and the row actions join the meeting or post a new status.
 */
import type { Interview } from '#contract/recruiting/interview.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { openExternal } from '#core/outside-text/safe-url.ts';
import { useFresh } from '#core/requests/resource.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, textColumn, type Column } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { openCandidateDrawer } from '../candidates/candidate-drawer.tsx';
import { employeeName, interviews, recruitingRecords, type ListedInterview } from '../recruiting-records.ts';
import { failed } from '../recruiting-terms.ts';
import { MEETING_MODES, openCreateInterview } from './interview-dialog.tsx';

const INTERVIEW_STATUSES = vocabulary<Interview['status']>({
  scheduled: ['Scheduled', 'Umepangwa', 'info'],
  completed: ['Completed', 'Umekamilika', 'success'],
  cancelled: ['Cancelled', 'Umeghairiwa', 'neutral'],
});

/**
 * A function rather than a constant, so that lang is asked again for the headings whenever View
 * renders.
 */
const columns = (): Column<ListedInterview>[] => [
  textColumn(lang('Candidate', 'Mwombaji'), (row) => row.candidateName, {
    strong: true,
    detail: (row) => row.requisitionTitle,
  }),
  dateColumn(lang('When', 'Lini'), (row) => row.scheduledAt, {
    withTime: true,
    detail: (row) => lang(counted(row.durationMinutes, 'minute'), `Dakika ${row.durationMinutes}`),
  }),
  textColumn(lang('Where', 'Wapi'), (row) => MEETING_MODES.label(row.mode), { detail: (row) => row.location }),
  textColumn(lang('Interviewer', 'Msaili'), (row) => employeeName(row.interviewerUserId)),
  badgeColumn(WORDS.status(), (row) => INTERVIEW_STATUSES.look(row.status)),
];

/**
 * Only a scheduled interview has actions. Completed and cancelled ones get an empty list, so from
 * this screen neither state can be left again.
 */
function rowActions(interview: Interview) {
  const { status, meetingLink } = interview;
  if (status !== 'scheduled') return [];
  // Cancelling passes a question to confirm; completing passes none. The whole interview serves as
  // params because it carries the interviewId that the path needs.
  const setStatus = (next: Interview['status'], confirm?: string) =>
    runRequest({
      confirm,
      request: () =>
        hrData.call('POST /hr-payroll/interviews/:interviewId/status', { params: interview, body: { status: next } }),
      failure: failed(),
    });
  // Boolean keeps the first entry a plain false when the link is missing or empty, rather than
  // letting an empty text into the list.
  return [
    Boolean(meetingLink) && { label: lang('Join', 'Jiunge'), run: () => openExternal(meetingLink) },
    { label: lang('Mark completed', 'Umekamilika'), run: () => setStatus('completed') },
    {
      label: WORDS.cancel(),
      danger: true,
      run: () =>
        setStatus(
          'cancelled',
          lang(
            'Cancel this interview? The candidate is not told: call or write to them.',
            'Ghairi usaili huu? Mwombaji hajulishwi: mpigie simu au mwandikie.',
          ),
        ),
    },
  ];
}

/**
 * The rows draw on more than the interviews, such as employee names, so the wider
 * recruitingRecords is what goes to useFresh.
 */
export function View() {
  useFresh(recruitingRecords);
  return (
    <Screen
      id="rec-view-interviews"
      title={lang('Interviews', 'Usaili')}
      mainAction={{ label: lang('Schedule Interview', 'Panga Usaili'), run: () => openCreateInterview() }}
    >
      <RecordList
        source={interviews}
        rowKey={(row) => row.interviewId}
        columns={columns()}
        onRowClick={(row) => openCandidateDrawer(row.candidateId)}
        rowActions={rowActions}
        empty={lang('No interviews yet.', 'Bado hakuna usaili.')}
      />
    </Screen>
  );
}
