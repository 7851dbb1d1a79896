import { fieldsOf } from '#contract/fields.ts';
import { memberDisplayName } from '#contract/team/team-member.ts';
import { lang } from '#core/language.ts';
import { follow } from '#core/requests/changes.ts';
import { rowsOf } from '#core/requests/list-reply.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId, memberName } from '#core/session/session-store.ts';
import { teamMembers } from '#features/team/team-members.ts';
import type { Option } from '#ui/form/options/options.ts';
import { looksLikeBackendId } from '../labels/human-label.ts';

interface Person {
  userId?: string | undefined;
  employeeId?: string | undefined;
  fullName?: string | undefined;
  name?: string | undefined;
  email?: string | undefined;
}

const nameOf = ({ fullName, name, email }: Person) =>
  [fullName || name, email].map((text) => text?.trim()).find((text) => text && !looksLikeBackendId(text)) ?? '';

/** A member without HR access is refused its list, and then chooses among the staff alone. */
async function hrPeople(): Promise<Person[]> {
  const reply = await companyData.call('GET /hr-payroll/employees');
  if (!reply.ok) return [];
  // Some servers answer the list one level down.
  const { data = reply.data }: { data?: typeof reply.data } = fieldsOf(reply.data);
  return rowsOf(data, 'employees');
}

function teamOf(people: readonly Person[]) {
  const names = new Map<string | undefined, string>();
  const assignable = new Map<string, Option>();
  for (const person of people) {
    const { userId, employeeId, email } = person;
    for (const id of [userId, employeeId]) if (id) names.set(id, nameOf(person) || (names.get(id) ?? ''));
    if (userId && !assignable.has(userId)) assignable.set(userId, { value: userId, label: nameOf(person), sub: email });
  }
  return { names, assignable: [...assignable.values()] };
}

/** Whom work can be given to: the staff, then the employees who can sign in. Any of their ids gives a name. */
export const firmTeam = follow(
  createResource(async () => {
    const [staff, employees] = await Promise.all([teamMembers.reload(), hrPeople()]);
    return mapResult(staff, (members) =>
      teamOf([...members.map((member) => ({ ...member, fullName: memberDisplayName(member) })), ...employees]),
    );
  }),
  '/auth/team',
);

export function teamMemberName(userId: string | undefined): string {
  if (!userId) return '';
  const known = firmTeam.data?.names.get(userId);
  if (known !== undefined) return known;
  if (userId === actingUserId()) return memberName();
  return looksLikeBackendId(userId) ? '' : userId;
}

/** For a place that must show someone. */
export function personLabel(userId: string | undefined): string {
  return teamMemberName(userId) || lang('Team member', 'Mwanatimu');
}
