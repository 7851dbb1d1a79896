/*
 * Runs the firm's document shop for visitors who are not signed in. Each request first settles
 * which firm it is for, and the records are then read in that firm's context. A purchase opens a
 * job awaiting payment, a checkout is opened for it, and the payment comes back through
 * claimCheckouts, which books the sale. Until then the job shows only filler text and cannot be
 * downloaded. Later requests about a job need its id and the buyer's e-mail address.
 */
import { randomBytes } from 'node:crypto';
import * as v from 'valibot';
import { normalizePhoneDigits, type PublicJob } from '#contract/attorneys/shop/shop.ts';
import { emailAddress, optionalText, shortText } from '#contract/field-shapes.ts';
import { GATEWAY_KEYS } from '#contract/payments/gateways.ts';
import { checkoutSessions, claimCheckouts, openCheckout, sandboxAddress } from '#server/payments/checkout-sessions.ts';
import { isGatewayReady } from '#server/payments/gateway-credentials-area.ts';
import { defineArea } from '#server/platform/area.ts';
import { companies } from '#server/platform/company/members.ts';
import { forTenant, type Services, type TenantContext } from '#server/platform/context.ts';
import { say } from '#server/platform/language.ts';
import { refuse } from '#server/platform/refuse.ts';
import { servePublic } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { firmSettings } from '../firm-records.ts';
import { siteOf, sites, websiteOf } from '../website/site-records.ts';
import {
  bookSale,
  catalogueOf,
  docJobs,
  jobFileReply,
  jobInput,
  openJob,
  passagesOf,
  type StoredJob,
} from './shop-records.ts';

/**
 * Serves both to check where a checkout may return and to build the address it returns to.
 */
const SHOP_PATH = '/attorneys/public/';

/**
 * Turns an id from a request into a firm's context. An empty or unknown id is refused as a missing
 * shop, so callers can rely on the firm being there.
 */
function firmOf(services: Services, tenantId = ''): TenantContext {
  const tenant = forTenant(services, tenantId);
  return tenantId && companies.find(tenant, tenantId) ? tenant : refuseAsMissing('shop');
}

function findShop(services: Services, { slug, tenantId, domain = '' }: Partial<Record<string, string>>) {
  // Searches the sites of all firms, since the firm is not known yet at this point.
  const by = (match: { slug: string } | { customDomain: string }) => sites.acrossTenants(services, match)[0]?.tenantId;
  const host = domain.toLowerCase();
  // Takes the first label of a host name, so 'kilimo.example.com' gives 'kilimo'. The name must
  // end in a letter, which leaves out numeric addresses such as 127.0.0.1.
  const [, subHost] = /^([^.]+)\..*[a-z]$/u.exec(host) ?? [];
  const hosted = () => (host && by({ customDomain: host })) || (subHost && by({ slug: subHost })) || undefined;
  // A slug decides alone: if it matches no site the request is refused, even when a tenantId came
  // with it. Otherwise the tenantId goes first, then the firm's own domain, then the subdomain.
  const tenant = firmOf(services, slug ? by({ slug: slug.toLowerCase() }) : tenantId || hosted());
  const site = siteOf(tenant);
  const templates = catalogueOf(tenant);
  // A firm with templates but no site still has a shop. Only one with neither is refused.
  if (!site && templates.length === 0) refuseAsMissing('shop');
  const { firmName: title, tagline, taglineSw, whatsapp, phone } = websiteOf(tenant, site);
  const { legalInquiryWhatsapp } = firmSettings.read(tenant);
  const shown = { slug: site?.slug, status: site?.status, tenantId: tenant.tenantId, legalInquiryWhatsapp };
  return { site: { ...shown, branding: { title, tagline }, website: { taglineSw, whatsapp, phone } }, templates };
}

/** A request opens to whoever has both its id and its e-mail address. */
function boughtJob(
  services: Services,
  jobId: string,
  { tenantId, email = '' }: { tenantId?: string; email?: string | undefined },
) {
  const tenant = firmOf(services, tenantId);
  const job = docJobs.find(tenant, jobId);
  // Only jobs bought in the shop can be reached here. A wrong id, another mode and a wrong address
  // get the same refusal, so the reply does not tell whether the job exists. A missing address is
  // compared as empty text.
  const isOwn = job?.mode === 'diy_download' && job.submitterEmail?.toLowerCase() === email.trim().toLowerCase();
  return isOwn ? { tenant, job } : refuseAsMissing('document request');
}

/**
 * The locked statuses are the ones listed, so a status added later counts as unlocked unless it is
 * put here too.
 */
const isUnlocked = ({ status }: StoredJob) => !['awaiting_payment', 'cancelled'].includes(status);

/** A blur can be undone, so the preview has the document's shape and none of its words. */
function publicJob(job: StoredJob): PublicJob {
  // At most 14 passages are shown, paid or not. The filler is 27 characters long and is repeated
  // to cover the text: 100 characters need 4 repeats, which make 108.
  const blocks = passagesOf(job)
    .slice(0, 14)
    .map(({ text, isHeading }) => ({
      kind: isHeading ? ('h' as const) : ('p' as const),
      text: isUnlocked(job) ? text : 'lorem ipsum dolor sit amet '.repeat(Math.ceil(text.length / 27)),
    }));
  return {
    jobId: job.jobId,
    status: job.status,
    unlocked: isUnlocked(job),
    priceTzs: job.priceTzs,
    preview: { blurDoc: { title: job.templateName, blocks } },
  };
}

/**
 * Adds to the usual job input what a sale without a login needs: the firm, an address that later
 * opens the job, and a phone for the payment.
 */
const purchaseInput = v.object({
  ...jobInput.entries,
  tenantId: v.string(),
  submitterEmail: emailAddress,
  submitterPhone: shortText,
});

function purchase(services: Services, { tenantId, ...order }: v.InferOutput<typeof purchaseInput>): PublicJob {
  const tenant = firmOf(services, tenantId);
  // Looked up in this firm's own catalogue, so a template id from elsewhere is refused.
  const template =
    catalogueOf(tenant).find(({ templateId }) => templateId === order.templateId) ?? refuseAsMissing('document');
  if (!order.disclaimerAck)
    refuse(400, 'disclaimer_required', ['Acknowledge the disclaimer first.', 'Kubali kanusho kwanza.']);
  const submitterPhone = normalizePhoneDigits(order.submitterPhone, template.jurisdiction);
  if (!submitterPhone)
    refuse(400, 'invalid_phone', ['Enter a valid mobile number.', 'Weka namba sahihi ya simu ya mkononi.']);
  // Sixteen random bytes make 32 hex characters, so ids cannot be counted through. The id, the
  // cleaned phone and the mode are set after the order is spread, and a request cannot replace
  // them.
  const jobId = `djob_${randomBytes(16).toString('hex')}`;
  return publicJob(openJob(tenant, { ...order, jobId, submitterPhone, mode: 'diy_download' }));
}

function checkoutAddress(tenant: TenantContext, job: StoredJob, redirectUrl: string): string {
  // URL.parse gives null for an address it cannot read, and that fails the path check as well.
  const back = URL.parse(redirectUrl);
  if (back?.pathname !== SHOP_PATH)
    refuse(400, 'invalid_redirect', ['A checkout returns only to the shop.', 'Malipo hurudi kwenye duka pekee.']);
  if (job.status !== 'awaiting_payment')
    refuse(409, 'invalid_status', ['This request needs no payment.', 'Ombi hili halihitaji malipo.']);
  // Asking again while a checkout is pending returns the same one, so a buyer who reloads does not
  // open a second payment.
  const waiting = checkoutSessions.find(tenant, job.checkoutSessionId);
  if (waiting?.status === 'pending') return sandboxAddress(waiting.sessionId);

  // The order of GATEWAY_KEYS decides when several gateways are ready.
  const provider = GATEWAY_KEYS.find((key) => isGatewayReady(tenant, key));
  if (!provider)
    refuse(409, 'gateway_not_configured', [
      'This firm takes no online payments yet. Please contact it.',
      'Kampuni hii bado haipokei malipo mtandaoni. Tafadhali wasiliana nayo.',
    ]);
  // The amount comes from the stored job and not from the request. Of the redirect address only
  // the query is kept: a path of '/attorneys/public/' with '?job=1' returns to just that, without
  // the host that was sent.
  const { sessionId } = openCheckout(tenant, {
    provider,
    amount: job.priceTzs,
    description: job.templateName,
    payerName: job.submitterName,
    payerPhone: job.submitterPhone,
    returnPath: SHOP_PATH + back.search,
  });
  // claimCheckouts finds the job by this id. If it were not stored, a payment would arrive and
  // match no job.
  docJobs.update(tenant, job.jobId, { checkoutSessionId: sessionId });
  return sandboxAddress(sessionId);
}

claimCheckouts((context, { sessionId, gatewayReference }) => {
  // Returning false leaves a checkout that belongs to no job here, or whose job is past payment,
  // unclaimed. The status test also keeps a job that has moved on from being booked again.
  const job = docJobs.findBy(context, { checkoutSessionId: sessionId });
  // Whoever was paying while the request was cancelled gets what they paid for.
  if (!job || !['awaiting_payment', 'cancelled'].includes(job.status)) return false;
  bookSale(context, job, 'mobile_money', gatewayReference);
  return true;
});

const buyer = v.object({ tenantId: v.string(), email: optionalText });

export const publicShopArea = defineArea({
  modules: [],
  routes: [
    servePublic('GET /attorneys/public/site', (context) => findShop(context, context.query)),
    servePublic('GET /attorneys/public/doc-templates', (context) => ({
      templates: catalogueOf(firmOf(context, context.query.tenantId)),
    })),
    servePublic('POST /attorneys/public/doc-jobs', { body: purchaseInput }, (context) =>
      purchase(context, context.body),
    ),
    servePublic('GET /attorneys/public/doc-jobs/:jobId', (context) =>
      publicJob(boughtJob(context, context.params.jobId, context.query).job),
    ),
    servePublic(
      'POST /attorneys/public/doc-jobs/:jobId/checkout',
      { body: v.object({ ...buyer.entries, redirectUrl: v.string() }) },
      (context) => {
        const { tenant, job } = boughtJob(context, context.params.jobId, context.body);
        return { job: publicJob(job), checkoutUrl: checkoutAddress(tenant, job, context.body.redirectUrl) };
      },
    ),
    servePublic('POST /attorneys/public/doc-jobs/:jobId/whatsapp-handoff', { body: buyer }, (context) => {
      const { tenant, job } = boughtJob(context, context.params.jobId, context.body);
      // The inquiry number of the settings goes before the website's. If neither gives a usable
      // number the reply has no whatsappUrl, and the job is returned all the same.
      const number = normalizePhoneDigits(firmSettings.read(tenant).legalInquiryWhatsapp || websiteOf(tenant).whatsapp);
      const text = say([
        `Hello, I am ${job.submitterName}. I would like the document “${job.templateName}”.`,
        `Habari, mimi ni ${job.submitterName}. Ningependa kupata waraka “${job.templateName}”.`,
      ]);
      return {
        job: publicJob(job),
        whatsappUrl: number ? `https://wa.me/${number}?text=${encodeURIComponent(text)}` : undefined,
      };
    }),
    servePublic('GET /attorneys/public/doc-jobs/:jobId/download', (context) => {
      const { tenant, job } = boughtJob(context, context.params.jobId, context.query);
      // Ownership was checked above, but a buyer who has not paid also passes that, so the status
      // is tested before the file is made.
      if (!isUnlocked(job)) refuse(402, 'payment_required', ['Pay for the document first.', 'Lipia waraka kwanza.']);
      return jobFileReply(tenant, job, context.query.format);
    }),
  ],
});
