import type { SessionCheck, SessionReply } from '#contract/auth/session.ts';
import type { Member } from '#contract/company/member.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import { companyOf } from '#server/platform/company/members.ts';
import { issueToken, revokeToken, SESSION, tokenGrants } from '#server/platform/company/tokens.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { normalIdentifier } from './memberships.ts';

/** Requests already on their way, and the member's other tabs, still carry the old token. */
const GRACE_MS = 2 * MINUTE_MS;

export function describeSession(context: TenantContext, member: Member): Required<SessionCheck> {
  const tenant = companyOf(context);
  const scope = { accessAllBranches: true, accessAllWarehouses: true };
  return { actor: { ...scope, ...member, tenantId: tenant.tenantId, companyName: tenant.displayName }, tenant };
}

/** `provedIdentifier` is the address or number that received the code: it also opens the person's other companies. */
export function openSession(
  context: TenantContext,
  member: Member,
  request: Request,
  provedIdentifier = '',
): SessionReply {
  const details = { userAgent: request.headers.get('user-agent') ?? '', provedIdentifier };
  const { token, expiresAt } = issueToken(context, member.userId, { details });
  return { token, session: { expiresAt }, ...describeSession(context, member) };
}

/** The new token has the limits of the old one. */
export function renewSession(context: MemberContext): SessionReply {
  const { tokenHash, readOnly, paths, details, expiresAt: oldExpiry } = context.grant;
  const graceEnd = Math.min(Date.parse(oldExpiry), Date.now() + GRACE_MS);
  tokenGrants.update(context, tokenHash, { expiresAt: new Date(graceEnd).toISOString() });

  const { token, expiresAt } = issueToken(context, context.userId, { readOnly, paths, details });
  return { token, session: { expiresAt }, ...describeSession(context, context.member) };
}

/** Signs a member out on every device, and out of whatever portals they opened as someone else. */
export function endSessions(context: TenantContext, userId: string): void {
  const own = tokenGrants.list(context, { subjectId: userId, kind: SESSION });
  for (const grant of [...own, ...tokenGrants.list(context, { openedBy: userId })]) revokeToken(context, grant);
}

/** Signs a member out where a code to this address or number, which is theirs no more, had let them in. */
export function endSessionsOf(context: MemberContext, userId: string, identifier = ''): void {
  const lost = normalIdentifier(identifier);
  for (const grant of tokenGrants.list(context, { subjectId: userId, kind: SESSION })) {
    const isOwn = grant.tokenHash === context.grant.tokenHash;
    if (lost && !isOwn && grant.details?.provedIdentifier === lost) revokeToken(context, grant);
  }
}
