/*
 * Gives employees a login for the portal, lets HR look at the portal through that login, and sends
 * the invitation to it. The login and invite routes both go through withPortalLogin, which reuses
 * a linked login, takes over an existing one with the same e-mail address, or adds a new member.
 * The employee record holds the link in userId, and a login should belong to one record at a time,
 * so a takeover clears the old link before it sets the new one. Checks that can refuse come before
 * the writes that depend on them.
 */
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { defineArea } from '#server/platform/area.ts';
import { recordAudit } from '#server/platform/audit.ts';
import { addMember, members } from '#server/platform/company/members.ts';
import { requireAdmin } from '#server/platform/company/rights.ts';
import { issueToken } from '#server/platform/company/tokens.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { tasks } from '#server/teamwork/tasks.ts';
import { HR_AREA } from '../hr-access.ts';
import { PORTAL_INVITE } from '../notifications/hr-notifications.ts';
import { notify, portalLink, requireSwitchedOn } from '../notifications/send-notification.ts';
import { employees } from '../people/employees.ts';
import { followContact, followStatus } from './login-address.ts';

/** Whatever else the employee's login may open stays closed to the one who looks. */
const VIEW_AS = {
  lifetimeMs: 15 * 60 * 1000,
  readOnly: true,
  paths: ['/api/hr-payroll/me', '/api/teamwork/tasks', '/api/attorneys/me/', '/api/tenants/settings'],
};

/**
 * Missing and empty addresses are both refused. The address is put in lower case because
 * followContact stores login addresses that way, and the lookup by e-mail has to match them.
 */
function requireEmail({ email }: Employee): string {
  return (
    email?.toLowerCase() ||
    refuse(400, 'employee_email_required', ['Add the employee email first', 'Kwanza weka barua pepe ya mfanyakazi'])
  );
}

/**
 * Can be called again without harm: with a login already linked it merely brings the contact
 * details up to date and returns, with no new member and no audit entry.
 */
function withPortalLogin(context: MemberContext, employee: Employee): Employee {
  if (members.find(context, employee.userId)) {
    followContact(context, employee);
    return employee;
  }
  const email = requireEmail(employee);
  const existing = members.findBy(context, { email });
  if (existing) {
    // The holder is always another record: had this employee been linked to the same login, the
    // first check would have returned already.
    const holder = employees.findBy(context, { userId: existing.userId });
    if (holder?.email) {
      const name = `${holder.fullName} (${holder.employeeNumber})`;
      refuse(409, 'login_taken', [
        `This e-mail address is the login of ${name}. If that is an old record of the same person, empty the e-mail address there first.`,
        `Barua pepe hii ni ya akaunti ya ${name}. Kama hiyo ni rekodi ya zamani ya mtu huyohuyo, futa kwanza barua pepe iliyopo hapo.`,
      ]);
    }
    // A linked login can be looked through, so only an administrator may link one that already exists.
    requireAdmin(context.member);
    // It had more than HR gave it, and so has kept its address when that was emptied on the old record.
    if (holder) employees.update(context, holder.employeeId, { userId: undefined });
  }
  // A new member gets the employee role and nothing more, while an existing login keeps the roles
  // it has.
  const { userId } = existing ?? addMember(context, { fullName: employee.fullName, email, roles: ['employee'] });
  recordAudit(context, {
    entityType: 'employee',
    entityId: employee.employeeId,
    action: 'portal login created',
    summary: employee.fullName,
  });
  // What they were given before is listed under the login from now on.
  for (const { taskId } of tasks.list(context, { assignedToUserId: employee.employeeId })) {
    tasks.update(context, taskId, { assignedToUserId: userId });
  }
  // Somebody already dismissed gets a login that is closed down from the start. The new userId is
  // passed along by hand because the stored record receives it only on the next line.
  if (employee.status === 'terminated') followStatus(context, { ...employee, userId });
  return employees.update(context, employee.employeeId, { userId });
}

export const portalAccessArea = defineArea({
  ...HR_AREA,
  routes: [
    serve('POST /hr-payroll/employees/:employeeId/portal-login', (context) =>
      withPortalLogin(context, employees.get(context, context.params.employeeId)),
    ),

    serve('POST /hr-payroll/employees/:employeeId/portal-session', (context) => {
      const { employeeId, userId } = employees.get(context, context.params.employeeId);
      const login =
        members.find(context, userId) ??
        refuse(409, 'portal_login_required', [
          'Create a portal login for this employee first',
          'Kwanza mtengenezee mfanyakazi huyu akaunti ya portal',
        ]);
      // Written before the token is issued, so no view of the portal opens without its audit
      // entry.
      recordAudit(context, { entityType: 'employee', entityId: employeeId, action: 'portal viewed' });
      // The token acts as the employee's login for 15 minutes (15 * 60 * 1000 = 900,000 ms), while
      // openedBy keeps who is really looking.
      return issueToken(context, login.userId, { ...VIEW_AS, openedBy: context.userId });
    }),

    serve('POST /hr-payroll/employees/:employeeId/portal-invite', (context) => {
      const employee = employees.get(context, context.params.employeeId);
      // Called for its refusal alone. withPortalLogin does not ask for an address when a login is
      // already linked, yet the invitation needs one. This check and the next come first, so an
      // invitation refused here leaves no new login behind.
      requireEmail(employee);
      requireSwitchedOn(context, PORTAL_INVITE);
      const values = { employee_name: employee.fullName, portal_link: portalLink(context) };
      // withPortalLogin is evaluated before notify is called, so the login exists by the time the
      // invitation goes out.
      return notify(context, PORTAL_INVITE, withPortalLogin(context, employee), values);
    }),
  ],
});
