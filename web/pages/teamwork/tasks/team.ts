/*
 * Builds the list of people who can be given a task, out of HR's employees and the team members
 * who can sign in. Both lists are loaded side by side, and `state` merges them into teammates
 * whenever either changes. A teammate keeps the employee's id and, where a login was matched, the
 * user id too, so lookups accept both. The option lists for forms are drawn from the merged
 * result.
 */
import { computed } from '@preact/signals';
import type { TeamMember } from '#contract/team/team-member.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { rowsOf } from '#core/requests/list-reply.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource, type ResourceState } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { randomUuid } from '#core/uuid.ts';
import { teamMembers } from '#features/team/team-members.ts';
import type { Option } from '#ui/form/options/options.ts';
import { employeeLogins } from './employee-logins.ts';
import type { Teammate } from './local-task.ts';

const folded = (text?: string | null) => text?.trim().toLowerCase() ?? '';

/** Servers differ in what they call an employee's id and name. */
type ListedEmployee = Partial<
  Record<'employeeId' | 'id' | '_id' | 'employeeNumber' | 'fullName' | 'name' | 'firstName', string | undefined> &
    Record<'userId' | 'email' | 'phone' | 'jobTitle' | 'department' | 'status', string | undefined>
>;

/**
 * With `||`, an empty name also passes on to the next field, which `??` would not do.
 */
const nameOf = ({ fullName, name, firstName }: ListedEmployee) => fullName || name || firstName;

function asTeammate(employee: ListedEmployee, phones: Map<string, string>, userId: string | undefined): Teammate {
  const { employeeId, id, _id: storedId, email, phone, jobTitle, department } = employee;
  const name = nameOf(employee);
  return {
    id: employeeId || id || storedId || randomUuid(),
    userId,
    name: name || 'Teammate',
    phone: phone || phones.get(folded(email)) || phones.get(folded(name)) || '',
    role: jobTitle || department || '',
    number: employee.employeeNumber ?? '',
    hasLeft: ['terminated', 'inactive'].includes(folded(employee.status)),
  };
}

const listedEmployees = createResource(async () =>
  mapResult(await companyData.call('GET /hr-payroll/employees', { query: { limit: 200 } }), (reply) =>
    rowsOf(reply, 'employees', 'items', 'data'),
  ),
);

function teammatesFrom(listed: ListedEmployee[], members: TeamMember[]): Teammate[] {
  const phones = new Map<string, string>();
  for (const { email, fullName, phone } of members) {
    // A phone is filed under both e-mail and name. Empty keys are dropped, or else an employee
    // without an e-mail would be lent the phone of a member who has none either.
    if (phone?.trim()) for (const key of [email, fullName].map(folded).filter(Boolean)) phones.set(key, phone.trim());
  }
  // `logins` is looked up by the employee object itself, so the copies made here must serve both
  // calls below; fresh copies would find no login.
  const employees = listed.map((employee) => ({ ...employee, fullName: nameOf(employee) }));
  const logins = employeeLogins(employees, members);
  return employees.map((employee) => asTeammate(employee, phones, logins.get(employee)));
}

const state = computed((): ResourceState<Teammate[]> => {
  const [listed, members] = [listedEmployees.state.value, teamMembers.state.value];
  // Employees decide the outcome: while they load or if they fail, so does the team. Members are
  // only waited for, and if they fail the team is built without them.
  if (listed.status !== 'loaded') return listed;
  if (members.status === 'loading') return members;
  return { status: 'loaded', data: teammatesFrom(listed.data, members.status === 'loaded' ? members.data : []) };
});

/** HR's employees. A team member with the same e-mail, or else the same name, lends a missing phone. */
export const team = {
  state,
  // Waits for both lists, but answers with the result of the employees alone.
  load: async () => (await Promise.all([listedEmployees.load(), teamMembers.load()]))[0],
  get data(): Teammate[] | undefined {
    return state.value.status === 'loaded' ? state.value.data : undefined;
  },
};

export function findTeammate(id: string): Teammate | undefined {
  return team.data?.find((teammate) => teammate.id === id || teammate.userId === id);
}

/** The id under which the member's own tasks stand. */
export const myAssigneeId = () => findTeammate(actingUserId())?.id ?? actingUserId();

/** Whoever has left is offered no more, unless chosen already. */
export function teammateOptions(held: readonly string[] = []): Option[] {
  return (team.data ?? [])
    .filter(({ id, hasLeft }) => !hasLeft || held.includes(id))
    .map(({ id, name, role, number }) => ({ value: id, label: name, sub: dotted(role, number) }));
}

/** Colleagues who sign in, but are not among HR's employees and so cannot be given a task. */
export function unlistedMembers(): TeamMember[] {
  // Before the employees are known, everybody would seem to be missing from them.
  if (!team.data) return [];
  return (teamMembers.data ?? []).filter(({ userId }) => userId !== actingUserId() && !findTeammate(userId));
}

export function assigneeOptions(held: readonly string[] = []): Option[] {
  const me = myAssigneeId();
  // The member comes first as "Me" and is taken out of the rest, so as not to be offered twice.
  // Without an employee record of their own, `me` is the user id.
  return [{ value: me, label: lang('Me', 'Mimi') }, ...teammateOptions(held).filter(({ value }) => value !== me)];
}
