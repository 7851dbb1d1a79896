import type { Employee } from '#contract/hr-payroll/employee.ts';
import { isPlainLogin } from '#contract/hr-payroll/portal-login.ts';
import { reachedAt } from '#server/accounting/parties/party-books.ts';
import { forgetPassword } from '#server/auth/passwords.ts';
import { endSessions } from '#server/auth/sessions.ts';
import { members } from '#server/platform/company/members.ts';
import { type Caller, modulesByRole } from '#server/platform/company/module-roles.ts';
import { revokeToken, tokenGrants } from '#server/platform/company/tokens.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { runsEvents } from '#server/solvane/records.ts';
import { forgetSignInMethods } from '#server/team/sign-in-methods.ts';
import { mayUseHosting } from '#server/web-hosting/hosting-grants.ts';

/** What a session of the portal keeps of the code that opened it: the phone or e-mail that received it. */
export const sentTo = (contact = '') => ({ codeSentTo: contact });

/**
 * Whether HR decides on a login. One that has anything beyond what every employee has, such as a ticked app or a role
 * that the hotel or the fleet gave it, is the administrators' alone: else HR could take it over by typing an address.
 */
function followsHr(login: Caller): boolean {
  if (!isPlainLogin(login.member)) return false;
  const hasOwnRole = modulesByRole(login).some((module) => module !== 'teamwork');
  return !hasOwnRole && !runsEvents(login) && !mayUseHosting(login);
}

/**
 * Whoever an employee's wrong phone or e-mail belongs to is out once it is corrected. A login that follows HR goes
 * over to the new address; any other is the administrator's to change.
 */
export function followContact(context: TenantContext, employee: Employee): void {
  const login = members.find(context, employee.userId);
  if (!login) return;
  for (const grant of tokenGrants.list(context, { subjectId: login.userId })) {
    const contact = grant.details?.codeSentTo;
    if (contact && !reachedAt(contact, employee.email, employee.phone)) revokeToken(context, grant);
  }
  const email = employee.email?.trim().toLowerCase() ?? '';
  if (email === login.email || !followsHr({ ...context, member: login })) return;

  endSessions(context, login.userId);
  forgetPassword(context, login.userId);
  forgetSignInMethods(context, login.userId);
  members.update(context, login.userId, { email: members.findBy(context, { email }) ? '' : email });
}

/** Whoever was dismissed keeps their payslips and their own tasks, and has the rest back when they return. */
export function followStatus(context: TenantContext, { userId, status }: Employee): void {
  const login = members.find(context, userId);
  if (!login || !['active', 'terminated'].includes(status) || !followsHr({ ...context, member: login })) return;
  members.update(context, login.userId, { moduleAccess: status === 'active' ? undefined : [] });
}
