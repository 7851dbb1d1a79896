import { lang } from '#core/language.ts';
import { rowsOf } from '#core/list-reply.ts';
import { mapResult } from '#core/request.ts';
import { createResource } from '#core/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { teamMembers } from '#features/team/team-members.ts';
import type { Option } from '#ui/form/options.ts';
import type { Teammate } from './local-task.ts';

const folded = (text = '') => text.trim().toLowerCase();

/** HR's employees. A team member with the same e-mail, or else the same name, lends a missing phone. */
export const team = createResource<Teammate[]>(async () => {
  const [employees, members] = await Promise.all([
    companyData.call('GET /hr-payroll/employees', { query: { limit: 200 } }),
    teamMembers.load(),
  ]);
  const phones = new Map<string, string>();
  for (const { email, fullName, phone } of members.ok ? members.data : []) {
    if (phone?.trim()) for (const key of [email, fullName].map(folded).filter(Boolean)) phones.set(key, phone.trim());
  }
  return mapResult(employees, (reply) =>
    rowsOf(reply, 'employees', 'items', 'data').map(
      ({ employeeId, userId, fullName, email, phone, jobTitle, department }) => ({
        id: employeeId,
        userId,
        name: fullName || 'Teammate',
        phone: phone || phones.get(folded(email)) || phones.get(folded(fullName)) || '',
        role: jobTitle || department || '',
      }),
    ),
  );
});

export function findTeammate(id: string): Teammate | undefined {
  return team.data?.find((teammate) => teammate.id === id || teammate.userId === id);
}

/** The id under which the member's own tasks stand. */
export const myAssigneeId = () => findTeammate(actingUserId())?.id ?? actingUserId();

export function teammateOptions(): Option[] {
  return (team.data ?? []).map(({ id, name, role }) => ({ value: id, label: name, sub: role }));
}

export function assigneeOptions(): Option[] {
  const me = myAssigneeId();
  return [{ value: me, label: lang('Me', 'Mimi') }, ...teammateOptions().filter(({ value }) => value !== me)];
}
