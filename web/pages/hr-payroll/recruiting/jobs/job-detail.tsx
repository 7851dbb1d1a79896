/*
 * Shows one job, with its candidates, its information and its activity on three tabs. Whether the
 * job is public is decided in one place, liveSlug, and that answer drives the Published badge, the
 * link to the public page and the wording of the posting action. Editing leaves this screen's
 * code: quick changes go to the dialog of editRequisition, the public posting to the job wizard.
 * Nothing here changes the job itself; the tab is the only state.
 */
import { ExternalLink, Globe, Pencil } from 'lucide-preact';
import { useState } from 'preact/hooks';
import { formatDayFirst } from '#contract/calendar-day.ts';
import type { ServedJob } from '#contract/recruiting/job-requests.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { openExternal } from '#core/outside-text/safe-url.ts';
import { htmlToText } from '#core/outside-text/sanitise.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { publicJobLink } from '#features/job-posting/careers-site.ts';
import { EMPLOYMENT_TYPES } from '#features/job-posting/job-terms.ts';
import { goToSection } from '#shell/sections/section-navigation.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Text } from '#ui/display/text.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { ActivityFeed } from '../activity-feed.tsx';
import { CandidateBoard } from '../candidates/candidate-board.tsx';
import { employeeName, jobNumber } from '../recruiting-records.ts';
import { JOB_STATUSES } from '../recruiting-terms.ts';
import { editRequisition } from './job-dialogs.tsx';
import { openJobWizard } from './new-job-action.ts';

/**
 * A job counts as public only when it is open, enabled for the public and has a slug. A closed job
 * with a slug gives undefined, so its page is not offered.
 */
const liveSlug = (job: ServedJob) => (job.status === 'open' && job.publicEnabled ? job.publicSlug : undefined);

export function JobBadges({ job }: { job: ServedJob }) {
  // A job without a status is shown as open, as the edit dialog also assumes. The tone falls back
  // to success for a status that has none of its own.
  const { label, tone = 'success' } = JOB_STATUSES.look(job.status || 'open');
  return (
    <Row gap="tight">
      {liveSlug(job) && <Badge icon={Globe}>{lang('Published', 'Imechapishwa')}</Badge>}
      <Badge tone={tone}>{label}</Badge>
    </Row>
  );
}

/** The quick dialogs and the wizard each have their own fields for pay and description; either is shown. */
function JobInformation({ job }: { job: ServedJob }) {
  // The plain description wins. The HTML one is reduced to text first, so its markup is never
  // rendered here.
  const description = job.description || htmlToText(job.descriptionHtml ?? '');
  // A missing or zero bound is dropped rather than printed. With a minimum of 500,000 and no
  // maximum, the list holds one amount and join adds no dash; with neither, the result is an empty
  // text. A typed salaryRange takes precedence over these amounts below.
  const amounts = [job.salaryMin, job.salaryMax].flatMap((pay) => (pay ? formatMoney(pay, job.salaryCurrency) : []));
  // The defaults apply to undefined only: a job with neither number reads "0 filled of 1".
  const { hiredCount: hired = 0, openings = 1 } = job;
  const facts = [
    {
      label: WORDS.description(),
      value: (
        <Text block tone={description ? undefined : 'neutral'}>
          {description || lang('No description', 'Hakuna maelezo')}
        </Text>
      ),
      wide: true,
    },
    { label: lang('Salary Range', 'Kiwango cha Mshahara'), value: job.salaryRange || amounts.join(' – ') },
    { label: lang('Employment Type', 'Aina ya Ajira'), value: EMPLOYMENT_TYPES.label(job.employmentType) },
    { label: lang('Location', 'Mahali'), value: job.location },
    { label: WORDS.department(), value: job.department },
    {
      label: lang('Openings', 'Nafasi'),
      value: lang(`${hired} filled of ${openings}`, `${hired} zimejazwa kati ya ${openings}`),
    },
    { label: lang('Hiring Manager', 'Meneja Mwajiri'), value: employeeName(job.hiringManagerUserId) },
    { label: lang('Created', 'Imeundwa'), value: formatDayFirst(job.createdAt) },
  ];
  const edit = (
    <Button icon={Pencil} onClick={() => editRequisition(job)}>
      {lang('Edit Job', 'Hariri Kazi')}
    </Button>
  );
  return (
    <Card footer={edit}>
      <Facts facts={facts} />
    </Card>
  );
}

/**
 * A component of its own because it calls a hook, which must not be called conditionally.
 * JobDetail mounts it only on the activity tab, so the resource is not used before that tab is
 * opened.
 */
function JobActivity({ requisitionId }: { requisitionId: string }) {
  const params = { requisitionId };
  return (
    <ActivityFeed source={hrData.useResource('GET /hr-payroll/requisitions/:requisitionId/activity', { params })} />
  );
}

export function JobDetail({ job }: { job: ServedJob }) {
  // Only the chosen tab's content is mounted, so local state inside a tab is lost when another one
  // is chosen.
  const [tab, setTab] = useState('candidates');
  const slug = liveSlug(job);
  // The first action exists only for a public job. The second is always there and opens the same
  // wizard; only its label changes, from "Publish job" to "Edit posting".
  const actions = [
    slug
      ? {
          label: lang('View public page', 'Tazama ukurasa wa umma'),
          icon: ExternalLink,
          run: () => openExternal(publicJobLink(slug)),
        }
      : undefined,
    {
      label: slug ? lang('Edit posting', 'Hariri tangazo') : lang('Publish job', 'Chapisha kazi'),
      icon: Globe,
      run: () => openJobWizard(job),
    },
  ];
  return (
    <Screen
      id="rec-view-jobs"
      title={job.title}
      description={dotted(jobNumber(job), job.department, job.location)}
      badge={<JobBadges job={job} />}
      moreActions={actions}
      onBack={() => goToSection('rec-jobs')}
    >
      <Tabs
        label={lang('Job', 'Kazi')}
        value={tab}
        onChange={setTab}
        options={[
          { value: 'candidates', label: lang('Candidates', 'Waombaji') },
          { value: 'information', label: lang('Information', 'Taarifa') },
          { value: 'activity', label: lang('Activity', 'Shughuli') },
        ]}
      />
      {tab === 'candidates' && <CandidateBoard requisitionId={job.requisitionId} />}
      {tab === 'information' && <JobInformation job={job} />}
      {tab === 'activity' && (
        <Card id="jd-activity">
          <JobActivity requisitionId={job.requisitionId} />
        </Card>
      )}
    </Screen>
  );
}
