/*
 * Takes in answers to the platforms' lead forms and turns them into leads in the CRM. An answer is
 * stored first and waits; a later pull creates its lead and writes the lead's id back. That id is
 * the only sign that an answer has been dealt with.
 */
import { type AdsLead, platformLabel } from '#contract/ads-manager/account.ts';
import { now } from '#contract/clock.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import { leads as crmLeads } from '#server/crm/lead-routes.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { logActivity } from './activity-log.ts';
import { accounts, adsCollection, type Connection, type Owned } from './records.ts';
import { LEAD_FORM } from './sandbox-platforms.ts';
import { type AdsContext, inScope } from './scope.ts';

type Response = AdsLead & Owned & { responseId: string; connectionId: string; fullName: string; phone: string };

/** A response is the platform's alone until a pull gives it its lead in the CRM. */
const responses = adsCollection<Response, 'responseId'>('lead form response', 'responseId');

export function sendLeadForm(
  context: TenantContext,
  { connectionId, platform, clientId }: Connection,
  fullName: string,
  phone: string,
): void {
  // The connection may have no account, in which case the answer is stored without one.
  const adAccountId = accounts.findBy(context, { connectionId })?.adAccountId;
  const createdTime = now().toISOString();
  // The form's own fields are spread first, so the values named below win over them.
  responses.insert(context, {
    ...LEAD_FORM,
    connectionId,
    platform,
    clientId,
    adAccountId,
    fullName,
    phone,
    createdTime,
  });
}

export const syncedLeads = (context: AdsContext) =>
  inScope(context, responses.list(context)).filter(({ crmLeadId }) => crmLeadId);

export function pullLeads(context: AdsContext, { connectionId, platform }: Connection) {
  // Only answers without a lead are taken, so pulling twice makes no second lead for the same
  // answer.
  const fresh = inScope(context, responses.list(context, { connectionId })).filter(({ crmLeadId }) => !crmLeadId);
  for (const { responseId, fullName, phone } of fresh) {
    // A number that cannot be normalised is kept as typed, not lost.
    const { leadId } = crmLeads.insert(context, {
      fullName,
      phoneNumber: normalizePhone(phone) || phone,
      source: `${platform}_ads`,
      status: 'lead',
      leadNumber: nextNumber(context, 'LEAD-AD-'),
    });
    // Written straight after each insert, which supplies the id.
    responses.update(context, responseId, { crmLeadId: leadId });
  }
  logActivity(context, 'Leads pulled', { name: `${platformLabel(platform)}: ${fresh.length}`, platform });
  return { created: fresh.length, pushedToCrm: fresh.length };
}
