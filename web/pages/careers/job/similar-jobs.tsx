/*
 * Reads the public job list and links to a few other jobs below the one on the page. Choosing,
 * ordering and limiting them is left to `similarJobs`, which also leaves out the current job.
 */
import type { PublicJob } from '#contract/recruiting/public-job.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { useResource } from '#core/requests/resource.ts';
import { JobMark } from '../site/job-pieces.tsx';
import { listJobs } from '../site/public-jobs.ts';
import { jobLink } from '../site/site-links.ts';
import { similarJobs } from './job-rules.ts';

/** An extra: when the list cannot be read, the page simply goes without it. */
export function SimilarJobs({ job }: { job: PublicJob }) {
  // While there is no data the list counts as empty, so loading needs no branch of its own.
  const similar = similarJobs(job, useResource(() => listJobs()).data ?? []);
  // Leaves out the whole section, since a heading with no cards under it would mislead.
  if (similar.length === 0) return null;
  return (
    <section id="relatedMount" class="similar-jobs careers-width">
      <h2>{lang('Similar roles', 'Kazi zinazofanana')}</h2>
      <div class="job-card-grid">
        {similar.map((other) => (
          <a key={other.publicSlug} class="job-link-card careers-panel" href={jobLink(other.publicSlug)}>
            <JobMark job={other} cover />
            <div>
              <h3>{other.title}</h3>
              <p class="muted">{dotted(other.tenantName, other.location)}</p>
            </div>
          </a>
        ))}
      </div>
    </section>
  );
}
