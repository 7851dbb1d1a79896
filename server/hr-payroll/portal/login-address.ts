import type { Employee } from '#contract/hr-payroll/employee.ts';
import { reachedAt } from '#server/accounting/parties/party-books.ts';
import { forgetPassword } from '#server/auth/passwords.ts';
import { endSessions } from '#server/auth/sessions.ts';
import { members } from '#server/platform/company/members.ts';
import { revokeToken, tokenGrants } from '#server/platform/company/tokens.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { forgetSignInMethods } from '#server/team/sign-in-methods.ts';

/** What a session of the portal keeps of the code that opened it: the phone or e-mail that received it. */
export const sentTo = (contact = '') => ({ codeSentTo: contact });

/**
 * Whoever an employee's wrong phone or e-mail belongs to is out once it is corrected. A login that opens the portal
 * alone goes over to the new address; any other is the administrator's to change.
 */
export function followContact(context: TenantContext, employee: Employee): void {
  const login = members.find(context, employee.userId);
  if (!login) return;
  for (const grant of tokenGrants.list(context, { subjectId: login.userId })) {
    const contact = grant.details?.codeSentTo;
    if (contact && !reachedAt(contact, employee.email, employee.phone)) revokeToken(context, grant);
  }
  const email = employee.email?.trim().toLowerCase() ?? '';
  const isForPortalOnly = login.roles.every((role) => role === 'employee') && !login.moduleAccess?.length;
  if (!isForPortalOnly || email === login.email) return;

  endSessions(context, login.userId);
  forgetPassword(context, login.userId);
  forgetSignInMethods(context, login.userId);
  members.update(context, login.userId, { email: members.findBy(context, { email }) ? '' : email });
}
