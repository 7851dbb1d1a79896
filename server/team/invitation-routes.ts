import { randomBytes } from 'node:crypto';
import * as v from 'valibot';
import { DAY_MS } from '#contract/durations.ts';
import type { Invitation } from '#contract/team/team-member.ts';
import { newPassword } from '#server/auth/passwords.ts';
import { openSession } from '#server/auth/sessions.ts';
import { companyOf } from '#server/platform/company/members.ts';
import { hashOf } from '#server/platform/company/tokens.ts';
import { forTenant, type Services } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve, servePublic } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { fullName, grantedAccess, type Newcomer, newcomer, requireUnusedEmail } from './member-access.ts';
import { admitMember } from './member-routes.ts';

const LIFETIME_MS = 7 * DAY_MS;

interface InvitationRecord extends Newcomer {
  tokenHash: string;
  /** Kept, because the link can be copied again for as long as it is pending. */
  sealedToken: string;
  expiresAt: string;
}

const invitations = defineCollection<InvitationRecord, 'tokenHash'>({
  name: 'invitations',
  module: 'tenant',
  noun: 'invitation',
  idField: 'tokenHash',
  indexes: ['tokenHash'],
  inBackups: false,
});

function describe({ secrets }: Services, record: InvitationRecord): Invitation {
  const { email, phone, role = 'cashier', expiresAt } = record;
  return { token: secrets.open(record.sealedToken), fullName: record.fullName, email, phone, role, expiresAt };
}

function pendingInvitation(services: Services, token: string) {
  const [invitation] = invitations.acrossTenants(services, { tokenHash: hashOf(token) });
  if (!invitation)
    refuse(404, 'invite_not_found', [
      'This invitation was withdrawn or has already been used.',
      'Mwaliko huu umeondolewa au umeshatumika.',
    ]);
  if (Date.parse(invitation.expiresAt) <= Date.now())
    refuse(410, 'invite_expired', ['This invitation has expired.', 'Muda wa mwaliko huu umeisha.']);
  return { invitation, company: forTenant(services, invitation.tenantId) };
}

const byToken = v.object({ token: v.string() });
const acceptance = v.object({ ...byToken.entries, fullName, password: newPassword });

export const invitationRoutes = [
  serve('GET /auth/team/invites', { admin: true }, (context) => ({
    invites: invitations.list(context).map((record) => describe(context, record)),
  })),

  serve('POST /auth/team/invite', { admin: true, body: newcomer }, (context) => {
    const { body } = context;
    requireUnusedEmail(context, body.email);
    // A wrong scope is refused now, while the administrator can still mend it.
    grantedAccess(context, body);
    for (const earlier of invitations.list(context, { email: body.email }))
      invitations.remove(context, earlier.tokenHash);

    const token = randomBytes(24).toString('base64url');
    const record = invitations.insert(context, {
      ...body,
      tokenHash: hashOf(token),
      sealedToken: context.secrets.seal(token),
      expiresAt: new Date(Date.now() + LIFETIME_MS).toISOString(),
    });
    return reply(201, { invite: describe(context, record) });
  }),

  serve('POST /auth/team/invite/revoke', { admin: true, body: byToken }, (context) => {
    invitations.remove(context, hashOf(context.body.token));
    return { ok: true };
  }),

  servePublic('POST /auth/team/invite/preview', { body: byToken }, (context) => {
    const { invitation, company } = pendingInvitation(context, context.body.token);
    return { companyName: companyOf(company).displayName, fullName: invitation.fullName, email: invitation.email };
  }),

  servePublic('POST /auth/team/invite/accept', { body: acceptance }, (context) => {
    const { invitation, company } = pendingInvitation(context, context.body.token);
    const member = admitMember(company, { ...invitation, fullName: context.body.fullName }, context.body.password);
    invitations.remove(company, invitation.tokenHash);
    // The link was handed over by the administrator, so it proves nothing about the address.
    return reply(201, openSession(company, member, context.request));
  }),
];
