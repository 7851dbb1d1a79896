import type { JobApplication } from '#contract/recruiting/application.ts';
import { PUBLIC_JOBS_PATH, type PublicJob } from '#contract/recruiting/public-job.ts';
import { api, mapResult, type Result } from '#core/request.ts';

const ACCEPT_JSON = { headers: { Accept: 'application/json' } };

const jobPath = (slug: string) => `${PUBLIC_JOBS_PATH}/${encodeURIComponent(slug)}`;

type JobQuery = Partial<Record<'q' | 'department' | 'location' | 'type' | 'tenant', string>>;

export async function listJobs(query: JobQuery = {}): Promise<Result<PublicJob[]>> {
  const result = await api.get<PublicJob[] | { jobs?: PublicJob[] }>(PUBLIC_JOBS_PATH, { ...ACCEPT_JSON, query });
  return mapResult(result, (reply) => (Array.isArray(reply) ? reply : (reply.jobs ?? [])));
}

/** The job with its form inside, whichever of its two shapes the reply has. */
export async function getJob(slug: string): Promise<Result<PublicJob>> {
  const result = await api.get<PublicJob & { job?: PublicJob }>(jobPath(slug), ACCEPT_JSON);
  return mapResult(result, ({ job, ...reply }) => (job ? { ...job, form: reply.form ?? job.form } : reply));
}

export function applyToJob(slug: string, application: JobApplication) {
  return api.post<{ message?: string }>(`${jobPath(slug)}/apply`, application, ACCEPT_JSON);
}
