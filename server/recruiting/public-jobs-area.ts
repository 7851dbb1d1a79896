/*
 * Serves the careers board to the public: a filtered list of live jobs from all companies, one job
 * with its form, and the receipt of applications. A visitor belongs to no tenant, so jobs are
 * looked up across tenants, and company data is then read or written in a context made from the
 * job's own tenantId. List and detail share publicCard, so both show the same fields under the
 * same salary rule.
 */
import type { PublicJob } from '#contract/recruiting/public-job.ts';
import type { Requisition } from '#contract/recruiting/requisition.ts';
import { defineArea } from '#server/platform/area.ts';
import { companyOf } from '#server/platform/company/members.ts';
import { forTenant, type Services } from '#server/platform/context.ts';
import { reply, type RequestParts } from '#server/platform/route.ts';
import { servePublic } from '#server/platform/serve.ts';
import { refuseAsMissing, type Stored } from '#server/platform/store/collection.ts';
import { applicationInput, receiveApplication } from './receive-application.ts';
import { applicationForms, candidates, requisitions } from './records.ts';

/**
 * Both conditions must hold in all three routes, so a job put on hold leaves the list and also
 * stops opening and taking applications.
 */
const LIVE = { status: 'open', publicEnabled: true } as const;

/**
 * Taking the first match relies on slugs being unique across companies. An unknown slug and a job
 * that is no longer live end in the same refusal, so a visitor cannot tell one from the other.
 */
function liveJob(services: Services, publicSlug: string) {
  const job = requisitions.acrossTenants(services, { ...LIVE, publicSlug })[0] ?? refuseAsMissing('job');
  return { job, tenant: forTenant(services, job.tenantId) };
}

/** Names every public field, so that one added to the record later stays private. */
function publicCard(services: Services, job: Stored<Requisition>): PublicJob {
  const tenant = forTenant(services, job.tenantId);
  const company = companyOf(tenant);
  // Without showSalaryOnBoard the spread below adds nothing, so the card lacks all four salary
  // keys.
  const { salaryMin, salaryMax, salaryCurrency, salaryInterval } = job;
  return {
    publicSlug: job.publicSlug,
    title: job.title,
    tenantId: job.tenantId,
    tenantName: company.displayName,
    companyLogoUrl: company.logoUrl,
    featuredImageUrl: job.featuredImageUrl,
    department: job.department,
    location: job.location,
    workplaceType: job.workplaceType,
    employmentType: job.employmentType,
    ...(job.showSalaryOnBoard && { salaryMin, salaryMax, salaryCurrency, salaryInterval }),
    publishedAt: job.publishedAt,
    applicationDeadline: job.applicationDeadline,
    openings: job.openings,
    viewsCount: job.viewsCount ?? 0,
    applicantCount: candidates.count(tenant, { requisitionId: job.requisitionId }),
  };
}

/**
 * An absent or empty filter lets every job through. The free text q is sought in any letter case
 * across title, company, department and location, while the others need the exact value: q=arusha
 * finds a job in Arusha, location=arusha does not.
 */
function matches(job: PublicJob, { q = '', department, location, type, tenant }: RequestParts['query']): boolean {
  const equals = (wanted: string | undefined, value: string | undefined) => !wanted || wanted === value;
  return (
    [job.title, job.tenantName, job.department, job.location].join(' ').toLowerCase().includes(q.toLowerCase()) &&
    equals(tenant, job.tenantId) &&
    equals(department, job.department) &&
    equals(location, job.location) &&
    equals(type, job.employmentType)
  );
}

/**
 * The list is sorted newest first by comparing publishedAt as text; a job without one counts as
 * empty and comes last.
 */
export const publicJobsArea = defineArea({
  modules: [],
  routes: [
    // The embed reads this list from the companies' own sites.
    servePublic('GET /public/jobs', { anyOrigin: true }, (context) => ({
      jobs: requisitions
        .acrossTenants(context, LIVE)
        .map((job) => publicCard(context, job))
        .filter((job) => matches(job, context.query))
        .toSorted((first, second) => (second.publishedAt ?? '').localeCompare(first.publishedAt ?? '')),
    })),

    servePublic('GET /public/jobs/:slug', (context) => {
      const { job, tenant } = liveJob(context, context.params.slug);
      // Each opening counts as a view, and the card is built from the updated record: a stored 4
      // is shown as 5.
      const viewed = requisitions.update(tenant, job.requisitionId, { viewsCount: (job.viewsCount ?? 0) + 1 });
      // The list leaves these longer texts out. A form that cannot be found gives an empty field
      // list, not a refusal.
      const { descriptionHtml, requirements, benefits } = job;
      return {
        job: { ...publicCard(context, viewed), descriptionHtml, requirements, benefits },
        form: { fields: applicationForms.find(tenant, job.applyFormId)?.fields ?? [] },
      };
    }),

    servePublic('POST /public/jobs/:slug/apply', { body: applicationInput }, (context) => {
      // Looked up afresh, so a job closed while the visitor was filling in the form is refused
      // before anything is stored.
      const { job, tenant } = liveJob(context, context.params.slug);
      receiveApplication(tenant, job, context.body);
      return reply(201, { ok: true });
    }),
  ],
});
