/*
 * Lays out one job: header, terms, figures, description, application section and similar jobs.
 * `JobView` creates the application draft and shares it with the panel, so the apply buttons can
 * disappear once the draft reports `sent`. The deadline decides whether the panel is drawn at all
 * or a closed notice takes its place.
 */
import { ArrowLeft, CalendarClock } from 'lucide-preact';
import { useMemo, useRef } from 'preact/hooks';
import type { PublicJob } from '#contract/recruiting/public-job.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { JobDescription } from '#features/job-posting/job-description.tsx';
import { Button } from '#ui/actions/button.tsx';
import { classNames } from '#ui/class-names.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { daysUntil, fmtNumber, timeAgo } from '../site/job-formats.ts';
import { JobMark, JobPills, jobTerms } from '../site/job-pieces.tsx';
import { boardLink } from '../site/site-links.ts';
import { createApplicationDraft } from './application-draft.ts';
import { ApplicationPanel } from './application-panel.tsx';
import { ShareRow } from './share-row.tsx';
import { SimilarJobs } from './similar-jobs.tsx';
import './job-view.css';

/**
 * An exclusive limit: 0 to 6 days left is urgent, 7 is not.
 */
const URGENT_WITHIN_DAYS = 7;

function JobHeader({ job }: { job: PublicJob }) {
  return (
    <div class="job-header">
      <div class="careers-width">
        <a class="job-back" href={boardLink()}>
          <ArrowLeft size={16} aria-hidden="true" /> {lang('All jobs', 'Kazi zote')}
        </a>
        <div class="job-title">
          <JobMark job={job} />
          <div>
            <h1>{job.title}</h1>
            <p class="muted">{dotted(job.tenantName, timeAgo(job.publishedAt))}</p>
          </div>
        </div>
        <JobPills job={job} />
      </div>
    </div>
  );
}

/**
 * Openings are left out when missing or zero, while applicants and views are shown regardless,
 * with a missing count printed as 0.
 */
function StatBand({ job: { openings = 0, applicantCount, viewsCount } }: { job: PublicJob }) {
  const stat = (label: string, count: number | undefined, className?: string) => (
    <div class={className}>
      <dt>{label}</dt>
      <dd>{fmtNumber(count)}</dd>
    </div>
  );
  return (
    <dl class="stat-band careers-panel">
      {openings >= 1 && stat(lang('Openings', 'Nafasi'), openings, 'is-highlighted')}
      {stat(lang('Applicants', 'Waombaji'), applicantCount)}
      {stat(lang('Views', 'Watazamaji'), viewsCount)}
    </dl>
  );
}

/**
 * The first filled field wins. Both the printed date and the closed check go through here, so they
 * cannot disagree about which date counts.
 */
const deadlineOf = (job: PublicJob) => job.deadline || job.applicationDeadline || job.closeDate;

function Deadline({ job }: { job: PublicJob }) {
  const deadline = deadlineOf(job);
  const days = daysUntil(deadline);
  // Null means there is no usable date, and the whole line is dropped. Zero is a real value, the
  // deadline being today, so a plain falsy test would be wrong here.
  if (days === null) return null;
  // The lower bound keeps a deadline that has already passed from being marked as urgent.
  return (
    <p class={classNames('job-term', days >= 0 && days < URGENT_WITHIN_DAYS && 'is-urgent')}>
      <CalendarClock size={16} aria-hidden="true" />
      {lang('Apply by', 'Mwisho wa maombi')} {formatCalendarDate(deadline)}
    </p>
  );
}

/**
 * The draft is tied to `publicSlug`: another job gets a fresh draft, while a new object for the
 * same job keeps the current one. It lives here, above the panel, because the buttons read its
 * progress too.
 */
export function JobView({ job }: { job: PublicJob }) {
  // The same job read again, in another language for instance, leaves what was typed.
  const draft = useMemo(() => createApplicationDraft(job), [job.publicSlug]);
  const application = useRef<HTMLElement>(null);
  // A job without a deadline counts as 0 and stays open. The last day itself is also 0, so
  // applying works through that day and closes at -1.
  const isClosed = (daysUntil(deadlineOf(job)) ?? 0) < 0;
  // Built once and placed twice, in the side card and in the bar below the description. When the
  // job is closed or the application is sent this is `false`, which draws nothing in either place.
  // A click only scrolls to the form; it submits nothing.
  const applyButton = !isClosed && draft.progress.value.step !== 'sent' && (
    <Button
      variant="primary"
      size="large"
      fullWidth
      onClick={() => application.current?.scrollIntoView({ behavior: 'smooth' })}
    >
      {lang('Apply now', 'Omba sasa')}
    </Button>
  );

  return (
    <div id="detailRoot">
      <JobHeader job={job} />
      <div class="job-columns careers-width">
        <aside id="applyAside" class="apply-card job-panel careers-panel">
          <Deadline job={job} />
          {applyButton}
          {jobTerms(job).map(({ icon: Icon, text }) => (
            <p class="job-term">
              <Icon size={16} aria-hidden="true" />
              {text}
            </p>
          ))}
        </aside>
        <div class="job-main">
          <StatBand job={job} />
          <article class="job-panel careers-panel">
            {job.featuredImageUrl && <img class="job-cover" src={job.featuredImageUrl} alt="" />}
            <JobDescription job={job} />
            <ShareRow job={job} />
          </article>
          {/* Sticky, so that it rides along the description and comes to rest above the form. */}
          <div id="mobileApplyBar" class="apply-bar">
            {applyButton}
          </div>
          <section ref={application} id="applySection">
            {isClosed ? (
              <Notice tone="info">
                {lang('Applications for this job have closed.', 'Muda wa kuomba kazi hii umekwisha.')}
              </Notice>
            ) : (
              <ApplicationPanel draft={draft} title={job.title ?? ''} />
            )}
          </section>
        </div>
      </div>
      <SimilarJobs job={job} />
    </div>
  );
}
