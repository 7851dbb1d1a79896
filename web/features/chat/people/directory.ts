/*
 * Builds the chat's list of colleagues from two sources, the employee records and the team
 * members. Each source has its own converter to the common `ChatMember` shape, `mergeDirectory`
 * joins the results by e-mail, and `loadTeamDirectoryIntoState` fetches both lists and appends the
 * newcomers to the shared `members` signal. Entries already in that signal are left as they are.
 */
import type { Employee } from '#contract/hr-payroll/employee.ts';
import type { TeamMember } from '#contract/team/team-member.ts';
import { lang } from '#core/language.ts';
import { rowsOf } from '#core/requests/list-reply.ts';
import { companyData } from '#core/session/company-data.ts';
import { roleName } from '#features/team/role-keys.ts';
import { teamMembers } from '#features/team/team-members.ts';
import { type ChatMember, members, selfUserId } from '../chat-state.ts';

type Listed<Row> = Partial<Row> & { id?: string; name?: string; title?: string };

export const unnamedTeammate = () => lang('Teammate', 'Mwenzako');

function fromEmployee(employee: Listed<Employee>): ChatMember {
  return {
    id: `u-${employee.employeeId || employee.id}`,
    name: employee.fullName || employee.name || unnamedTeammate(),
    role: employee.jobTitle || employee.department || '',
    email: employee.email?.toLowerCase() ?? '',
    presence: 'offline',
    source: 'hr',
  };
}

/**
 * The e-mail is the last resort for the id, so a member without a user id can still be told from
 * the others.
 */
function fromTeamMember(member: Listed<TeamMember>): ChatMember {
  return {
    id: `u-${member.userId || member.id || member.email}`,
    name: member.name || member.fullName || member.email || unnamedTeammate(),
    role: roleName(member.role ?? '') || member.title || '',
    email: member.email?.toLowerCase() ?? '',
    presence: 'offline',
    source: 'auth',
  };
}

/** An employee and a team member with one e-mail address become one entry, under the employee's id. */
export function mergeDirectory(employees: Listed<Employee>[], team: Listed<TeamMember>[]): ChatMember[] {
  // Someone without an e-mail is keyed by id, so two people with no address are not taken for one.
  const keyOf = ({ email, id }: ChatMember) => email || id;
  const merged = new Map(employees.map(fromEmployee).map((entry) => [keyOf(entry), entry]));
  for (const member of team.map(fromTeamMember)) {
    // The employee's entry wins and the member fills only an empty role. Employee `u-7` without a
    // role and member `u-3` with one, both at the same address, give `u-7` with the member's role.
    const entry = merged.get(keyOf(member)) ?? member;
    merged.set(keyOf(member), { ...entry, role: entry.role || member.role });
  }
  return [...merged.values()];
}

/** Adds whoever is new. A plain member may not read the employees, so either list may fail. False when both did. */
export async function loadTeamDirectoryIntoState(): Promise<boolean> {
  const [employees, team] = await Promise.all([
    companyData.call('GET /hr-payroll/employees', { query: { limit: 200 } }),
    teamMembers.reload({ quietly: true }),
  ]);
  // The check on `email` keeps two empty addresses from counting as a match.
  const isKnown = ({ id, email }: ChatMember) =>
    id === `u-${selfUserId()}` || members.value.some((known) => known.id === id || (email && known.email === email));
  const listed = mergeDirectory(employees.ok ? rowsOf(employees.data, 'employees') : [], team.ok ? team.data : []);
  const added = listed.filter((entry) => !isKnown(entry));
  if (added.length > 0) members.value = [...members.value, ...added];
  return employees.ok || team.ok;
}
