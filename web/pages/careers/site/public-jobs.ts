/*
 * Holds the careers site's calls to the public job endpoints: listing, reading one job and
 * applying. They share one module data object and the same JSON `Accept` header.
 */
import type { JobApplication } from '#contract/recruiting/application.ts';
import type { PublicJob } from '#contract/recruiting/public-job.ts';
import type { QueryOf } from '#contract/requests.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { mapResult, type Result } from '#core/requests/request.ts';

const publicData = createModuleData();
const transport = { headers: { Accept: 'application/json' } };

export function listJobs(query: QueryOf<'GET /public/jobs'> = {}): Promise<Result<PublicJob[]>> {
  return publicData.rows('GET /public/jobs', 'jobs?', { query, ...transport });
}

/** The job with its form inside, whichever of its two shapes the reply has. */
export async function getJob(slug: string): Promise<Result<PublicJob>> {
  const result = await publicData.call('GET /public/jobs/:slug', { params: { slug }, ...transport });
  // A form beside the job wins over one inside it. Without a `job` key the reply itself is taken
  // as the job, so an empty reply has no title and shows as not found.
  return mapResult(result, ({ job, ...reply }) => (job ? { ...job, form: reply.form ?? job.form } : reply));
}

export function applyToJob(slug: string, application: JobApplication) {
  return publicData.call('POST /public/jobs/:slug/apply', { params: { slug }, body: application, ...transport });
}
