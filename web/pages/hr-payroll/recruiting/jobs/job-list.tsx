/*
 * Draws the jobs section of recruiting as a searchable grid of cards, or as the detail of one job
 * when the address names it. The address holds the selection: a card click passes the job id to
 * goToSection, and the view reads `job` back from addressQuery and looks it up among the loaded
 * requisitions. Cards take their applicant count from the candidate list, so a card depends on two
 * lists that may arrive at different times.
 */
import { signal } from '@preact/signals';
import { Briefcase } from 'lucide-preact';
import { formatDayFirst } from '#contract/calendar-day.ts';
import type { ServedJob } from '#contract/recruiting/job-requests.ts';
import { holdsTyped } from '#contract/search-text.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { EMPLOYMENT_TYPES } from '#features/job-posting/job-terms.ts';
import { addressQuery } from '#shell/links/page-address.ts';
import { goToSection } from '#shell/sections/section-navigation.ts';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { orDash } from '#ui/present.ts';
import { Row, Toolbar } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { candidates, findJob, jobNumber, recruitingRecords, requisitions } from '../recruiting-records.ts';
import { JobBadges, JobDetail } from './job-detail.tsx';
import { openNewRequisition } from './job-dialogs.tsx';
import { newJobAction } from './new-job-action.ts';
import '../record-cards.css';

/**
 * Held at module level, so the typed text is still there after opening a job and coming back.
 */
const jobsSearch = signal('');

function applicantText({ requisitionId }: ServedJob): string {
  // Stays undefined until the candidates have data, which keeps "not known yet" apart from a true
  // count of 0.
  const count = candidates.data?.filter((candidate) => candidate.requisitionId === requisitionId).length;
  return count === 1
    ? lang('1 applicant', 'Mwombaji 1')
    : lang(`${orDash(count)} applicants`, `Waombaji ${orDash(count)}`);
}

function JobCard({ job }: { job: ServedJob }) {
  return (
    <button type="button" class="card hiring-card" onClick={() => goToSection('rec-jobs', { job: job.requisitionId })}>
      <Row justify="between">
        <small class="muted">{jobNumber(job)}</small>
        <JobBadges job={job} />
      </Row>
      <div>
        <h2>{job.title}</h2>
        <p class="muted">
          {orDash(EMPLOYMENT_TYPES.label(job.employmentType))} · {orDash(job.location)}
        </p>
      </div>
      <Row justify="between" class="hiring-card-foot">
        <strong>{applicantText(job)}</strong>
        <span>
          {lang('Openings ', 'Nafasi ')}
          {job.hiredCount ?? 0}/{job.openings ?? 1}
        </span>
        <span class="muted">{lang('Added ', 'Tangu ') + orDash(formatDayFirst(job.createdAt))}</span>
      </Row>
    </button>
  );
}

function JobCards({ jobs }: { jobs: ServedJob[] }) {
  // Reading the signal during render subscribes this component, so typing filters the cards again.
  const searched = jobsSearch.value.trim().toLowerCase();
  const shown = jobs.filter(({ title, location }) => [title, location].some((text) => holdsTyped(text, searched)));
  // The message depends on whether any jobs exist, not on the search text, so an empty list asks
  // for a first job even while something is typed.
  if (shown.length === 0) {
    return (
      <EmptyState icon={Briefcase}>
        {jobs.length > 0
          ? lang('No jobs match your search.', 'Hakuna kazi inayolingana na utafutaji wako.')
          : lang(
              'No jobs yet. Create your first job to start recruiting.',
              'Bado hakuna kazi. Unda kazi yako ya kwanza ili uanze kuajiri.',
            )}
      </EmptyState>
    );
  }
  return (
    <div class="hiring-cards">
      {shown.map((job) => (
        <JobCard key={job.requisitionId} job={job} />
      ))}
    </div>
  );
}

export function View() {
  useFresh(recruitingRecords);
  // An id that is not among the loaded requisitions finds nothing, and the list is shown in place
  // of the detail.
  const openJob = findJob(addressQuery.value.get('job') ?? '');
  if (openJob) return <JobDetail key={openJob.requisitionId} job={openJob} />;

  return (
    <Screen
      id="rec-view-jobs"
      title={lang('Jobs', 'Kazi')}
      mainAction={newJobAction()}
      moreActions={[{ label: lang('New Requisition', 'Ombi Jipya la Ajira'), run: openNewRequisition }]}
    >
      <Toolbar>
        <SearchBox
          placeholder={lang('Search jobs…', 'Tafuta kazi…')}
          value={jobsSearch.value}
          onInput={(text) => (jobsSearch.value = text)}
        />
      </Toolbar>
      <Loaded resource={requisitions}>{(jobs) => <JobCards jobs={jobs} />}</Loaded>
    </Screen>
  );
}
