import * as v from 'valibot';
import { SHORTEST_PASSWORD } from '#contract/auth/registration.ts';
import { MODULE_KEYS } from '#contract/company/module-keys.ts';
import { isAdminRole } from '#contract/company/role-modules.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import { forgetPassword, setPassword } from '#server/auth/passwords.ts';
import { endSessions, endSessionsOf } from '#server/auth/sessions.ts';
import { recordAudit } from '#server/platform/audit.ts';
import { addMember, members } from '#server/platform/company/members.ts';
import { holdsModule } from '#server/platform/company/rights.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import {
  accessEntries,
  asTeamMember,
  fullName,
  grantedAccess,
  type Newcomer,
  newcomer,
  requireAnotherAdministrator,
  requireUnusedEmail,
} from './member-access.ts';
import { forgetSignInMethods } from './sign-in-methods.ts';

function audit(context: TenantContext, action: string, member: { userId: string; fullName: string }): void {
  recordAudit(context, { entityType: 'member', entityId: member.userId, action, summary: member.fullName });
}

export function admitMember(context: TenantContext, person: Newcomer, password: string) {
  if (password.length < SHORTEST_PASSWORD) {
    refuse(400, 'team_member_password_too_short', [
      'Password must be at least 8 characters.',
      'Nenosiri lazima liwe na angalau herufi 8.',
    ]);
  }
  requireUnusedEmail(context, person.email);
  const contact = { fullName: person.fullName, email: person.email, phone: person.phone };
  const member = addMember(context, { ...contact, ...grantedAccess(context, person) });
  setPassword(context, member.userId, password);
  audit(context, 'created', member);
  return member;
}

const createBody = v.object({ ...newcomer.entries, password: v.pipe(v.string(), v.maxLength(1024)) });
const updateBody = v.object({ ...accessEntries, fullName: v.optional(fullName) });

export const memberRoutes = [
  // Every module names people from this list, so whoever opens one may read it.
  serve('GET /auth/team/members', (context) => {
    const known = holdsModule(context, MODULE_KEYS) ? members.list(context) : [context.member];
    return { members: known.map(asTeamMember) };
  }),

  serve('POST /auth/team/members', { admin: true, body: createBody }, (context) =>
    reply(201, { member: asTeamMember(admitMember(context, context.body, context.body.password)) }),
  ),

  serve('PUT /auth/team/members/:userId', { admin: true, body: updateBody }, (context) => {
    const { body } = context;
    const member = members.get(context, context.params.userId);
    const access = grantedAccess(context, body, member);
    if (!access.roles.some(isAdminRole)) requireAnotherAdministrator(context, member);
    const contact = { fullName: body.fullName ?? member.fullName, phone: body.phone ?? member.phone };
    const changed = members.update(context, member.userId, { ...contact, ...access });
    if (normalizePhone(changed.phone) !== normalizePhone(member.phone))
      endSessionsOf(context, member.userId, member.phone);
    audit(context, 'updated', changed);
    return { member: asTeamMember(changed) };
  }),

  serve('DELETE /auth/team/members/:userId', { admin: true }, (context) => {
    const member = members.get(context, context.params.userId);
    requireAnotherAdministrator(context, member);
    audit(context, 'deleted', member);
    endSessions(context, member.userId);
    forgetPassword(context, member.userId);
    forgetSignInMethods(context, member.userId);
    members.remove(context, member.userId);
    return { ok: true };
  }),
];
