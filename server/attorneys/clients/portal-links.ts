/*
 * Issues the tokens and links that open the client portal, for a whole client record or for a
 * single case. An invitation starts from a case: if its client is on record, the link goes out
 * over the firm's notification channels, and otherwise it is returned to the caller. One
 * ethical-wall test guards both changing a client's contacts and opening the portal as that
 * client, because either gives sight of all their cases. The code after each refusal relies on
 * `refuse` not returning.
 */
import { CUSTOMER_PORTAL } from '#contract/accounting/portal-link.ts';
import type { PortalInviteReply } from '#contract/attorneys/case-requests.ts';
import { type FirmClient, notificationRule, type ProgressLink } from '#contract/attorneys/firm.ts';
import type { Matter } from '#contract/attorneys/matter.ts';
import { firmRoles } from '#contract/attorneys/practice-roles.ts';
import { inBoth } from '#contract/both-languages.ts';
import { DAY_MS, HOUR_MS } from '#contract/durations.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import { addresseeOf } from '#server/accounting/parties/link-addressee.ts';
import { recordAudit } from '#server/platform/audit.ts';
import { can } from '#server/platform/company/rights.ts';
import { issueToken } from '#server/platform/company/tokens.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { publicLink } from '#server/platform/http/own-hosts.ts';
import { refuse } from '#server/platform/refuse.ts';
import { inSight } from '../case-access.ts';
import { clients, firmSettings, matters } from '../firm-records.ts';
import { messageClient } from '../message-client.ts';

/**
 * Defaults for the tokens issued here. Callers spread this first and then override: staff viewing
 * shortens the three days to one hour, and `linkFor` replaces `details` as a whole.
 */
const LINK = { kind: 'customer-portal-link', lifetimeMs: 3 * DAY_MS, details: { subject: 'attorneys-client' } };

type Contact = Pick<FirmClient, 'phone' | 'email'>;

/**
 * Weighs roles and rights alone and takes no client, so it says nothing about ethical walls.
 * `staffViewToken` tests those for the client in question.
 */
export function mayLogInAsClient(context: MemberContext): boolean {
  const isPartner = context.member.roles.some((role) => role === 'attorneys_partner' || role === 'partner');
  return isPartner || can(context, firmRoles.right('settings.write'));
}

/**
 * One hidden case is enough to make this false. A client with no cases passes, since `every` is
 * true of an empty list.
 */
const seesAllOf = (context: MemberContext, clientId: string) =>
  matters.list(context, { clientId }).every(inSight(context));

/** Whoever has the client's phone or mailbox signs in as the client, and sees all of the client's cases. */
export function requireSameContact(context: MemberContext, clientId: string, changed: Contact): void {
  const client = clients.get(context, clientId);
  // A field left out of the change falls back to the recorded value and so counts as kept. An
  // empty email does not fall back, so clearing a recorded one is a change.
  const { phone = client.phone, email = client.email } = changed;
  // Phones are compared in normalized form, so respelling the same number is no change. Emails are
  // compared letter for letter, with a missing one equal to an empty one.
  const isKept = normalizePhone(phone) === normalizePhone(client.phone) && (email ?? '') === (client.email ?? '');
  if (isKept || seesAllOf(context, clientId)) return;
  refuse(403, 'client_behind_wall', [
    'An ethical wall keeps part of this client’s work from you, so a colleague must change their phone and email.',
    'Kizuizi cha taarifa kinakuzuia kuona sehemu ya kazi ya mteja huyu, hivyo mwenzako ndiye abadilishe simu na barua pepe.',
  ]);
}

/** A token with which a member looks at the portal as the client sees it. */
export function staffViewToken(context: MemberContext, { clientId, displayName }: FirmClient): string {
  if (!seesAllOf(context, clientId))
    refuse(403, 'client_behind_wall', [
      'You cannot log in as this client: an ethical wall keeps their work from you.',
      'Huwezi kuingia kama mteja huyu: kizuizi cha taarifa kinakuzuia kuona kazi yake.',
    ]);
  // The audit entry comes before the token, so a failure to record it leaves no token issued.
  recordAudit(context, { entityType: 'client', entityId: clientId, action: 'portal opened as', summary: displayName });
  return issueToken(context, clientId, { ...LINK, openedBy: context.userId, lifetimeMs: HOUR_MS }).token;
}

type Inviting = MemberContext & { request: Request };

function requireContact({ phone, email }: Contact): void {
  if (!phone && !email)
    refuse(400, 'portal_contact_required', ['Add a phone or an email first.', 'Ongeza simu au barua pepe kwanza.']);
}

/**
 * `subjectId` and `details.subject` must agree: a client's id goes with `attorneys-client`, a
 * case's id with `attorneys-matter`. As `details` replaces the default, a caller that adds to it
 * must spread `LINK.details` again or lose the subject.
 */
function linkFor(context: Inviting, subjectId: string, details: Record<string, string>): string {
  const { token } = issueToken(context, subjectId, { ...LINK, details });
  return publicLink(`${CUSTOMER_PORTAL}?token=${token}`, context.request);
}

/** Sends a client their one-time link by the firm's channels for invitations. */
export function sendProgressLink(context: Inviting, client: FirmClient): ProgressLink {
  requireContact(client);
  const rule = notificationRule(firmSettings.read(context), 'portal_invite');
  // Returning before `linkFor` means that no token is issued when the firm has switched
  // invitations off. A client without contacts has been refused by then, whatever the setting.
  if (!rule.enabled) return { reason: 'notifications_disabled' };
  const link = linkFor(context, client.clientId, { ...LINK.details, addressee: addresseeOf(client) });
  const text = inBoth([
    `Dear ${client.displayName}, follow the progress of your case here: ${link}`,
    `Ndugu ${client.displayName}, fuatilia maendeleo ya shauri lako hapa: ${link}`,
  ]);
  return {
    channels: messageClient(context, client, rule.channels, {
      subject: inBoth(['Follow your case', 'Fuatilia shauri lako']),
      text,
    }),
  };
}

/** A case's client is sent their link, at the contacts on their record and nowhere else. Where it has none, a link to that case alone comes back to be handed over. */
export function inviteToPortal(context: Inviting, matter: Matter, typed: Contact): PortalInviteReply {
  const client = clients.find(context, matter.clientId);
  if (!client) {
    // The typed contact must be present, yet nothing is sent to it. When the client is on record
    // it is not read at all.
    requireContact(typed);
    return { portalInvite: { magicLinkUrl: linkFor(context, matter.matterId, { subject: 'attorneys-matter' }) } };
  }
  if (!client.portalEnabled)
    refuse(409, 'portal_not_enabled', [
      'Client portal is not enabled for this customer.',
      'Portal ya mteja haijawashwa kwa mteja huyu.',
    ]);
  return { progressLink: sendProgressLink(context, client) };
}
