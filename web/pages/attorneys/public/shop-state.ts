import { signal } from '@preact/signals';
import type { DocTemplate, PublicJob } from '#contract/attorneys/shop/shop.ts';
import type { PublicSite } from '#contract/attorneys/website/site.ts';
import { applyLang, language } from '#core/language.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { readForTab, readStored, writeForTab } from '#core/storage/storage.ts';

export interface Shop {
  site: PublicSite & { legalInquiryWhatsapp?: string | undefined };
  templates: DocTemplate[];
  tenantId: string;
}

export const shopApi = createModuleData({ changes: { '/attorneys/public': [] } });

const linked = (key: string) => new URLSearchParams(location.search).get(key) ?? '';

export const chosenSlug = signal(linked('doc').toLowerCase());
export const purchase = signal<{ job: PublicJob; email: string }>();

/** The document last ordered in this tab, which its buyer may have left for the catalogue. */
export const ordered = signal<{ job: PublicJob; email: string; slug: string }>();
const ORDERED_KEY = 'diyOrdered';

/** A link with `buy=1` goes on to checkout once its request is found. */
export const buyIntent = signal(linked('buy') === '1');

/** A reload shows the same, without a new step in the history. */
function keepInAddress(values: Record<string, string>): void {
  const address = new URL(location.href);
  for (const [key, value] of Object.entries(values)) {
    if (value) address.searchParams.set(key, value);
    else address.searchParams.delete(key);
  }
  history.replaceState(null, '', address);
}

export function followLanguage(): void {
  const asked = [linked('lang').toLowerCase(), readStored('diyLang'), navigator.language.slice(0, 2)];
  applyLang(asked.find((choice) => choice === 'sw' || choice === 'en') ?? 'en');
  language.subscribe((choice) => keepInAddress({ lang: choice }));
}

export const slugOf = ({ slug, templateId }: DocTemplate) => (slug ?? templateId).toLowerCase();

export function selectTemplate(template?: DocTemplate): void {
  // Back leads to the document that is being left.
  if (purchase.value) history.pushState(null, '', location.href);
  chosenSlug.value = template ? slugOf(template) : '';
  purchase.value = undefined;
  keepInAddress({ doc: chosenSlug.value, job: '', email: '', buy: '' });
  scrollTo(0, 0);
}

export function keepPurchase(job: PublicJob, email: string): void {
  purchase.value = { job, email };
  ordered.value = { job, email, slug: chosenSlug.value };
  writeForTab(ORDERED_KEY, JSON.stringify({ jobId: job.jobId, slug: chosenSlug.value }));
  writeForTab(`diyJobEmail:${job.jobId}`, email);
  keepInAddress({ job: job.jobId, buy: '' });
}

export function returnToOrdered(): void {
  if (!ordered.value) return;
  const { job, email, slug } = ordered.value;
  chosenSlug.value = slug;
  keepInAddress({ doc: slug });
  keepPurchase(job, email);
  scrollTo(0, 0);
}

/** A failure is silent: the visitor still has the catalogue. */
async function refetchJob(tenantId: string): Promise<void> {
  const last: { jobId?: string; slug?: string } = JSON.parse(readForTab(ORDERED_KEY) ?? '{}');
  const jobId = linked('job') || last.jobId;
  const email = linked('email') || readForTab(`diyJobEmail:${jobId}`);
  if (!jobId || !email) return;
  const found = await shopApi.call('GET /attorneys/public/doc-jobs/:jobId', {
    params: { jobId },
    query: { tenantId, email },
  });
  if (!found.ok) return;
  if (linked('job')) keepPurchase(found.data, email);
  else ordered.value = { job: found.data, email, slug: last.slug ?? '' };
}

export function followHistory(): void {
  addEventListener('popstate', () => {
    chosenSlug.value = linked('doc').toLowerCase();
    const { job, email } = ordered.value ?? {};
    purchase.value = job && email && job.jobId === linked('job') ? { job, email } : undefined;
  });
}

async function findShop(): Promise<Result<Shop>> {
  const [slug, linkedTenant] = [linked('slug'), linked('tenantId')];
  const byHost = linkedTenant ? { tenantId: linkedTenant } : { domain: location.hostname };
  const found = await shopApi.call('GET /attorneys/public/site', { query: slug ? { slug } : byHost });
  const { site = {}, templates = [] } = found.ok ? found.data : {};
  const tenantId = linkedTenant || site.tenantId || '';
  const isWhole = templates.length > 0 && templates.every(({ interviewSchema }) => interviewSchema);
  if (isWhole || !tenantId) return mapResult(found, () => ({ site, templates, tenantId }));
  const full = await shopApi.rows('GET /attorneys/public/doc-templates', 'templates?', { query: { tenantId } });
  if (!full.ok && templates.length > 0) return succeed({ site, templates, tenantId });
  return mapResult(full, (all) => ({ site, templates: all, tenantId }));
}

export const shop = createResource(async () => {
  const found = await findShop();
  if (found.ok) await refetchJob(found.data.tenantId);
  return found;
});
