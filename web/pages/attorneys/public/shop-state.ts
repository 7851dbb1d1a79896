/*
 * Keeps the state of the public shop and loads the firm, its templates and the visitor's orders.
 * Signals drive the page, the address lets a link or reload restore it, and tab storage remembers
 * orders left for the catalogue. selectTemplate, keepPurchase and returnToOrdered change signals
 * and address together, so a new transition should do the same. Loading goes the other way, from
 * address and storage back into the signals.
 */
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
  /**
   * May be '' when neither the link nor the site names a tenant.
   */
  tenantId: string;
}

export const shopApi = createModuleData({ changes: { '/attorneys/public': [] } });

/**
 * Reads the address anew at each call, so it sees what keepInAddress has written. An absent
 * parameter gives ''.
 */
const linked = (key: string) => new URLSearchParams(location.search).get(key) ?? '';

/**
 * Lowercased like slugOf, so `?doc=NDA` finds the slug `nda`.
 */
export const chosenSlug = signal(linked('doc').toLowerCase());
export const purchase = signal<{ job: PublicJob; email: string }>();

export interface Order {
  job: PublicJob;
  email: string;
  slug: string;
}

/** What was ordered in this tab, the latest first. Its buyer may have left it for the catalogue. */
export const ordered = signal<Order[]>([]);
const ORDERED_KEY = 'diyOrdered';

/** A link with `buy=1` goes on to checkout once its request is found. */
export const buyIntent = signal(linked('buy') === '1');

/** A reload shows the same, without a new step in the history. */
function keepInAddress(values: Record<string, string>): void {
  const address = new URL(location.href);
  for (const [key, value] of Object.entries(values)) {
    // An empty value removes the parameter: `{ job: '' }` clears `job` and leaves no bare `job=`
    // behind.
    if (value) address.searchParams.set(key, value);
    else address.searchParams.delete(key);
  }
  history.replaceState(null, '', address);
}

/**
 * The first of link, stored choice and browser language that is `sw` or `en` wins. A browser set
 * to `sw-TZ` is cut to `sw`; one set to `fr`, with nothing else given, ends at `en`.
 */
export function followLanguage(): void {
  const asked = [linked('lang').toLowerCase(), readStored('diyLang'), navigator.language.slice(0, 2)];
  applyLang(asked.find((choice) => choice === 'sw' || choice === 'en') ?? 'en');
  language.subscribe((choice) => keepInAddress({ lang: choice }));
}

export const slugOf = ({ slug, templateId }: DocTemplate) => (slug ?? templateId).toLowerCase();

/**
 * Called without a template, it leads back to the catalogue. `ordered` is left alone, so the
 * document being left can still be listed there.
 */
export function selectTemplate(template?: DocTemplate): void {
  // Back leads to the document that is being left.
  if (purchase.value) history.pushState(null, '', location.href);
  chosenSlug.value = template ? slugOf(template) : '';
  purchase.value = undefined;
  // Rewrites the history entry just pushed, so the one below it keeps its `job` for Back.
  keepInAddress({ doc: chosenSlug.value, job: '', email: '', buy: '' });
  scrollTo(0, 0);
}

/**
 * The `flat()` lets storage hold either a list or a single object, which is read as a list of one.
 */
const keptOrders = (): { jobId: string; slug: string }[] => [JSON.parse(readForTab(ORDERED_KEY) ?? '[]')].flat();

/**
 * Opens an order and records it as the latest. A job that is already known moves to the front
 * instead of appearing twice: keeping A when the list is B, A gives A, B. The slug comes from
 * `chosenSlug`, which must therefore be set before the call.
 */
export function keepPurchase(job: PublicJob, email: string): void {
  const slug = chosenSlug.value;
  purchase.value = { job, email };
  ordered.value = [{ job, email, slug }, ...ordered.value.filter((other) => other.job.jobId !== job.jobId)];
  // Built from storage and not from `ordered`, so an order that could not be fetched this time
  // stays remembered for the next load.
  const others = keptOrders().filter(({ jobId }) => jobId !== job.jobId);
  writeForTab(ORDERED_KEY, JSON.stringify([{ jobId: job.jobId, slug }, ...others]));
  writeForTab(`diyJobEmail:${job.jobId}`, email);
  keepInAddress({ job: job.jobId, buy: '' });
}

/**
 * The slug is set first because keepPurchase reads it; otherwise the order would be stored under
 * whichever template was chosen before.
 */
export function returnToOrdered({ job, email, slug }: Order): void {
  chosenSlug.value = slug;
  keepInAddress({ doc: slug });
  keepPurchase(job, email);
  scrollTo(0, 0);
}

/** A failure is silent: the visitor still has the catalogue. */
async function refetchJobs(tenantId: string): Promise<void> {
  const asked = linked('job');
  const others = keptOrders().filter(({ jobId }) => jobId !== asked);
  // The job in the address goes first, as the latest: with B in the link and A, B in storage, B, A
  // is asked for. Promise.all keeps that order whichever answer arrives first.
  const wanted = asked ? [{ jobId: asked, slug: chosenSlug.value }, ...others] : others;
  const found = await Promise.all(
    wanted.map(async ({ jobId, slug }): Promise<Order[]> => {
      // The email in the address counts only for the job named beside it; other jobs use the one
      // stored for them. Without an email the job is skipped.
      const email = (jobId === asked && linked('email')) || readForTab(`diyJobEmail:${jobId}`);
      if (!email) return [];
      const query = { tenantId, email };
      const job = await shopApi.call('GET /attorneys/public/doc-jobs/:jobId', { params: { jobId }, query });
      return job.ok ? [{ job: job.data, email, slug }] : [];
    }),
  );
  ordered.value = found.flat();
  const [latest] = ordered.value;
  // Only the job named in the address reopens. If its request failed, the first order found is
  // another one, and this check keeps that from opening in its place.
  if (latest && latest.job.jobId === asked) keepPurchase(latest.job, latest.email);
}

/**
 * On Back or Forward the address has already changed, so both signals are read from it. A job that
 * is not in `ordered` gives no purchase, and the page shows the template or the catalogue.
 */
export function followHistory(): void {
  addEventListener('popstate', () => {
    chosenSlug.value = linked('doc').toLowerCase();
    purchase.value = ordered.value.find(({ job }) => job.jobId === linked('job'));
  });
}

/**
 * A `slug` in the link identifies the firm first, then a `tenantId`, then the host name.
 */
async function findShop(): Promise<Result<Shop>> {
  const [slug, linkedTenant] = [linked('slug'), linked('tenantId')];
  const byHost = linkedTenant ? { tenantId: linkedTenant } : { domain: location.hostname };
  const found = await shopApi.call('GET /attorneys/public/site', { query: slug ? { slug } : byHost });
  // A failed request counts as an empty answer here, so a tenant named in the link can still have
  // its templates fetched below.
  const { site = {}, templates = [] } = found.ok ? found.data : {};
  const tenantId = linkedTenant || site.tenantId || '';
  // The first answer suffices only if it has templates and each carries its interview schema.
  // Otherwise the full list is fetched, which needs a tenant id.
  const isWhole = templates.length > 0 && templates.every(({ interviewSchema }) => interviewSchema);
  if (isWhole || !tenantId) return mapResult(found, () => ({ site, templates, tenantId }));
  const full = await shopApi.rows('GET /attorneys/public/doc-templates', 'templates?', { query: { tenantId } });
  // Templates without schemas are still better than a failure, so the shorter list is used when
  // the full one cannot be had.
  if (!full.ok && templates.length > 0) return succeed({ site, templates, tenantId });
  return mapResult(full, (all) => ({ site, templates: all, tenantId }));
}

/**
 * The orders are awaited before the shop is returned, so a purchase named in the address is
 * already open when the content first appears.
 */
export const shop = createResource(async () => {
  const found = await findShop();
  if (found.ok) await refetchJobs(found.data.tenantId);
  return found;
});
