/*
 * Lets a signed-in person list their companies and move to another without a new code. Both routes
 * start from the identifier kept in the token's grant and look up the memberships that it has
 * elsewhere. Switching opens a new session in the chosen company and hands the identifier on, and
 * the old session is left as it was.
 */
import * as v from 'valibot';
import type { MemberCompany } from '#contract/auth/company-switch.ts';
import { companyOf } from '#server/platform/company/members.ts';
import { forTenant, type MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { membershipsOf } from './memberships.ts';
import { openSession } from './sessions.ts';

/**
 * Only the address or number that was proved at sign-in counts. The one on the member's record proves nothing:
 * anybody can register under a stranger's address, and an administrator can edit their own.
 */
export function otherMemberships(context: MemberContext) {
  const proved = context.grant.details?.provedIdentifier ?? '';
  return membershipsOf(context, proved).filter((member) => member.tenantId !== context.tenantId);
}

const listCompanies = serve('GET /auth/session/companies', (context) => {
  // The present company is put in by hand, since the lookup leaves it out. The set drops a company
  // found twice, as by a record's address and a confirmed further one.
  const tenantIds = new Set([context, ...otherMemberships(context)].map(({ tenantId }) => tenantId));
  const companies = [...tenantIds].map((tenantId): MemberCompany => {
    const { displayName, productLine } = companyOf(forTenant(context, tenantId));
    const productHint = productLine === 'solvane' ? 'Solvane' : undefined;
    return { tenantId, displayName, productHint, current: tenantId === context.tenantId };
  });
  return { companies: companies.toSorted((first, second) => first.displayName.localeCompare(second.displayName)) };
});

const switchCompany = serve(
  'POST /auth/session/switch',
  { body: v.object({ targetTenantId: v.string() }) },
  (context) => {
    // The target is sought among the person's own memberships, so an unknown company and a
    // stranger's get the same 403.
    const member =
      otherMemberships(context).find(({ tenantId }) => tenantId === context.body.targetTenantId) ??
      refuse(403, 'not_a_member', ['You are not a member of that company.', 'Wewe si mwanatimu wa kampuni hiyo.']);
    // Without this the new session could not switch on, or back again.
    const proved = context.grant.details?.provedIdentifier;
    return openSession(forTenant(context, member.tenantId), member, context.request, proved);
  },
);

export const companySwitchRoutes = [listCompanies, switchCompany];
