import type { PublicJob } from '#contract/recruiting/public-job.ts';

const SIMILAR_JOBS = 4;

function decoded(segment: string): string {
  try {
    return decodeURIComponent(segment);
  } catch {
    return segment;
  }
}

/** From `job.html?slug=…`, from the short `/jobs/…`, or from the last segment of any other address. */
export function getSlug({ search, pathname }: Pick<URL, 'search' | 'pathname'>): string {
  const shortLink = /\/jobs\/([^/]+)/.exec(pathname)?.[1];
  const lastSegment = pathname.split('/').findLast(Boolean) ?? '';
  return (
    new URLSearchParams(search).get('slug') ||
    (shortLink && decoded(shortLink)) ||
    (lastSegment === 'job.html' ? '' : lastSegment)
  );
}

/** The same department at any company first, then the same company, then whatever else is open. */
export function similarJobs(job: PublicJob, all: readonly PublicJob[]): PublicJob[] {
  const others = all.filter(({ publicSlug }) => publicSlug && publicSlug !== job.publicSlug);
  const sameDepartment = others.filter(({ department }) => department && department === job.department);
  const sameCompany = others.filter(({ tenantId }) => tenantId === job.tenantId);
  return [...new Set([...sameDepartment, ...sameCompany, ...others])].slice(0, SIMILAR_JOBS);
}
