import { signal } from '@preact/signals';
import { leaveFrom } from '#contract/hr-payroll/leave.ts';
import type { IssuedPayslip } from '#contract/hr-payroll/payroll-run.ts';
import type { LeaveReply, SelfLeave, SelfProfile, SelfReply } from '#contract/hr-payroll/self-service.ts';
import type { ListedTask } from '#contract/teamwork/task.ts';
import { rowsOf } from '#core/requests/list-reply.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { mapResult, succeed, type Result } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { actor, companyName, tenantId } from '#core/session/session-store.ts';
import type { Employer } from '../payslip-model.ts';
import { employeeFrom } from '../people.ts';

/** The token says whose records these are, so no request names a company. */
export const selfService = createModuleData();

/** The token that this tab was handed, in place of a signed-in member's. */
export const ownToken = signal<string | null>(null);

export function profileOf(reply: SelfReply): SelfProfile {
  const own = reply.employee ?? reply;
  return {
    employee: employeeFrom({
      ...own,
      employeeNumber: own.employeeNumber || own.employeeNo,
      fullName: own.fullName || own.displayName,
    }),
    managerName: reply.managerName ?? own.managerName,
    companyName: reply.companyName ?? reply.tenantName ?? own.companyName,
    tenantId: own.tenantId ?? reply.tenantId,
    userId: own.userId ?? own.portalUserId ?? reply.userId,
    readOnly: reply.readOnly,
  };
}

/** Nothing left is 0 days, not the year's whole allowance. */
export function leaveOf(reply: LeaveReply): SelfLeave {
  const held = reply.balance ?? reply;
  return {
    leaveRequests: reply.leaveRequests?.map(leaveFrom),
    balance: {
      remainingAnnual: held.remainingAnnual ?? held.annual ?? reply.annualBalance,
      remainingSick: held.remainingSick ?? held.sick,
      usedAnnual: held.usedAnnual,
    },
  };
}

export const profile = createResource(async () => mapResult(await selfService.call('GET /hr-payroll/me'), profileOf));

/** What each tab of the portal is drawn from. */
export interface PanelProps {
  me: SelfProfile;
}

/** The server says whether a token may write: this tab's own token can also be the employee's. */
export const isReadOnly = (me: SelfProfile) => me.readOnly ?? Boolean(ownToken.value);

export function employerOf(me: SelfProfile): Employer {
  return {
    tenantId: me.tenantId ?? tenantId(),
    companyName: me.companyName ?? companyName(),
    authToken: ownToken.value ?? undefined,
  };
}

/** Never the signed-in member's id in a view-as tab: those would be HR's own tasks under the employee's name. */
export function userIdOf({ userId }: SelfProfile): string | undefined {
  return ownToken.value ? userId : actor.value?.userId;
}

export const loadPayslips = async () =>
  mapResult(await selfService.call('GET /hr-payroll/me/payslips'), ({ payslips, items = [] }) =>
    (payslips ?? items).map(({ payslip = {}, ...issued }): IssuedPayslip => ({ ...issued, payslip })),
  );
export const loadLeave = async () => mapResult(await selfService.call('GET /hr-payroll/me/leave'), leaveOf);

const withTaskId = ({ id = '', ...task }: ListedTask & { id?: string }): ListedTask => ({
  ...task,
  taskId: task.taskId || id,
});

export async function loadTasks(me: SelfProfile): Promise<Result<ListedTask[]>> {
  const assignedToUserId = userIdOf(me);
  const employer = employerOf(me).tenantId;
  if (!assignedToUserId || !employer) return succeed([]);
  const tasks = await selfService.call('GET /teamwork/tasks', { query: { tenantId: employer, assignedToUserId } });
  return mapResult(tasks, (reply) => rowsOf(reply, 'tasks', 'items', 'data').map(withTaskId));
}
