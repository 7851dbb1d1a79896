/*
 * Loads the job named in the page address and shows it inside the careers frame. An address
 * without a slug and a 404 reply both become an empty job, which the page draws as not found.
 * Other failures stay failed results and are left to `Loaded`.
 */
import type { PublicJob } from '#contract/recruiting/public-job.ts';
import { lang } from '#core/language.ts';
import { succeed, type Result } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Skeleton } from '#ui/feedback/skeleton.tsx';
import { CareersFrame } from '../site/careers-frame.tsx';
import { getJob } from '../site/public-jobs.ts';
import { AllJobsLink } from './application-panel.tsx';
import { getSlug } from './job-rules.ts';
import { JobView } from './job-view.tsx';

/** A job without a title is one that was not found. Any other failure offers a retry instead. */
const currentJob = createResource(async (): Promise<Result<PublicJob>> => {
  const slug = getSlug(location);
  // An empty slug, as for `/careers/job.html`, skips the request and goes straight to the
  // not-found view.
  const result = slug ? await getJob(slug) : succeed({});
  if (result.ok) return result;
  console.error('[careers] job load failed', result.status);
  return result.status === 404 ? succeed({}) : result;
});

const notFound = () => lang('Job not found', 'Kazi haikupatikana');

function NotFound() {
  return (
    <EmptyState title={notFound()} action={<AllJobsLink />}>
      {lang('This role may have been filled or withdrawn.', 'Huenda nafasi hii imejazwa au imeondolewa.')}
    </EmptyState>
  );
}

export function JobPage() {
  // Undefined until data arrives, so the tab first shows the site name alone. After that it holds
  // the job's title or the not-found words.
  const heading = currentJob.data && (currentJob.data.title || notFound());
  const loading = (
    <div class="careers-width">
      <Skeleton lines={8} />
    </div>
  );
  return (
    <CareersFrame title={heading ? `${heading} · Vexla Careers` : 'Vexla Careers'}>
      <Loaded resource={currentJob} loading={loading}>
        {(job) => (job.title ? <JobView job={job} /> : <NotFound />)}
      </Loaded>
    </CareersFrame>
  );
}
