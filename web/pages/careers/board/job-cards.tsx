/*
 * Draws a job as a link to its own page, either as a plain card or as a larger featured one with a
 * cover and a badge. Both share the heading and the foot, and both take their numbers from
 * `cardFigures`, which leaves out those that say little.
 */
import type { PublicJob } from '#contract/recruiting/public-job.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { Badge } from '#ui/display/badge.tsx';
import { daysUntil, fmtNumber, isNew, timeAgo } from '../site/job-formats.ts';
import { JobMark, JobPills } from '../site/job-pieces.tsx';
import { jobLink } from '../site/site-links.ts';
import './job-cards.css';

/**
 * Counted in days and inclusive, so a deadline exactly seven days away still gets the badge.
 */
const CLOSING_WITHIN_DAYS = 7;

/**
 * Openings count from two, applicants and views from one. A job with 1 opening, 1 applicant and no
 * views yields only "1 applicant". The defaults cover missing numbers, so such a job simply has
 * fewer figures.
 */
function cardFigures({ openings = 0, applicantCount = 0, viewsCount = 0 }: PublicJob): string {
  const [applicants, views] = [fmtNumber(applicantCount), fmtNumber(viewsCount)];
  const figures = [
    openings > 1 && lang(`${openings} openings`, `Nafasi ${openings}`),
    applicantCount === 1 && lang('1 applicant', 'Mwombaji 1'),
    applicantCount > 1 && lang(`${applicants} applicants`, `Waombaji ${applicants}`),
    viewsCount > 0 && lang(`${views} ${viewsCount === 1 ? 'view' : 'views'}`, `Imetazamwa mara ${views}`),
  ];
  return dotted(...figures);
}

function Heading({ job }: { job: PublicJob }) {
  return (
    <div>
      <h3>{job.title}</h3>
      {job.tenantName && <p class="muted">{lang(`at ${job.tenantName}`, `katika ${job.tenantName}`)}</p>}
    </div>
  );
}

/**
 * The company cards use this foot too, with an empty note and their own action. The action is
 * plain text, because the whole card around it is already the link or button.
 */
export function CardFoot({ note, action = lang('View role', 'Tazama kazi') }: { note: string; action?: string }) {
  return (
    <div class="job-card-foot">
      <small class="muted">{note}</small>
      <span class="job-card-action">{action}</span>
    </div>
  );
}

export function JobCard({ job }: { job: PublicJob }) {
  return (
    <a class="job-card job-link-card careers-panel" href={jobLink(job.publicSlug)}>
      <JobMark job={job} cover />
      <div class="job-card-body">
        <Heading job={job} />
        <JobPills job={job} />
        <CardFoot note={dotted(timeAgo(job.publishedAt), cardFigures(job))} />
      </div>
    </a>
  );
}

function FeaturedBadge({ job }: { job: PublicJob }) {
  // New wins over closing soon, so a card carries one badge at most.
  if (isNew(job.publishedAt)) return <Badge tone="success">{lang('New', 'Mpya')}</Badge>;
  const days = daysUntil(job.applicationDeadline);
  // Days 0 to 7 pass, while 8, a past deadline such as -1, and null give no badge.
  if (days === null || days < 0 || days > CLOSING_WITHIN_DAYS) return null;
  return <Badge tone="warning">{lang('Closing soon', 'Inafungwa karibuni')}</Badge>;
}

/**
 * The foot shows the age only when there are no figures, whereas `JobCard` shows both. The picture
 * has an empty alt text because the title stands beside it.
 */
export function FeaturedCard({ job }: { job: PublicJob }) {
  return (
    <a class="featured-card job-link-card careers-panel" href={jobLink(job.publicSlug)}>
      <div class="featured-cover">
        {job.featuredImageUrl && <img class="featured-picture" src={job.featuredImageUrl} alt="" loading="lazy" />}
        <JobMark job={job} />
        <FeaturedBadge job={job} />
      </div>
      <div class="job-card-body">
        <Heading job={job} />
        <JobPills job={job} limit={3} />
        <CardFoot note={cardFigures(job) || timeAgo(job.publishedAt)} />
      </div>
    </a>
  );
}
