import { CUSTOMER_PORTAL } from '#contract/accounting/portal-link.ts';
import { type FirmClient, notificationRule, type ProgressLink } from '#contract/attorneys/firm.ts';
import { firmRoles } from '#contract/attorneys/practice-roles.ts';
import { DAY_MS, HOUR_MS } from '#contract/durations.ts';
import { recordAudit } from '#server/platform/audit.ts';
import { can } from '#server/platform/company/rights.ts';
import { issueToken } from '#server/platform/company/tokens.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { firmSettings } from '../firm-records.ts';
import { messageClient } from '../message-client.ts';

const LINK = { kind: 'customer-portal-link', lifetimeMs: 3 * DAY_MS, details: { subject: 'attorneys-client' } };

export function mayLogInAsClient(context: MemberContext): boolean {
  const isPartner = context.member.roles.some((role) => role === 'attorneys_partner' || role === 'partner');
  return isPartner || can(context, firmRoles.right('settings.write'));
}

/** A token with which a member looks at the portal as the client sees it. */
export function staffViewToken(context: MemberContext, { clientId, displayName }: FirmClient): string {
  const details = { ...LINK.details, authMode: 'staff_impersonation', userId: context.userId };
  recordAudit(context, { entityType: 'client', entityId: clientId, action: 'portal opened as', summary: displayName });
  return issueToken(context, clientId, { ...LINK, details, lifetimeMs: HOUR_MS }).token;
}

/** Makes a client's one-time link and sends it by the firm's channels for invitations. */
export function sendProgressLink(
  context: MemberContext & { request: Request },
  client: FirmClient,
): { magicLinkUrl: string; progressLink: ProgressLink } {
  if (!client.phone && !client.email) refuse(400, 'portal_contact_required', 'Add the client’s phone or email first.');
  const { token } = issueToken(context, client.clientId, LINK);
  const magicLinkUrl = new URL(`${CUSTOMER_PORTAL}?token=${token}`, context.request.url).href;

  const rule = notificationRule(firmSettings.read(context), 'portal_invite');
  if (!rule.enabled) return { magicLinkUrl, progressLink: { reason: 'notifications_disabled' } };
  const channels = messageClient(context, client, rule.channels, {
    subject: 'Follow your case',
    text: `Dear ${client.displayName}, follow the progress of your case here: ${magicLinkUrl}`,
  });
  return { magicLinkUrl, progressLink: { channels } };
}
