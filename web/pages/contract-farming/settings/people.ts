import type { FarmWorker, StaffMember } from '#contract/farming/labour/labour-records.ts';
import {
  FARMING_ROLE_KEYS,
  type FarmingRole,
  leadingPlatformRole,
  mapPlatformRole,
  memberKey,
} from '#contract/farming/roles.ts';
import { memberDisplayName, type TeamMember } from '#contract/team/team-member.ts';

export interface Person {
  /** What the role assignment is stored under. */
  key: string;
  name: string;
  contact: string;
  source: 'Team member' | 'HR employee' | 'Permanent worker';
  platformRole: string;
}

const ROLES_BY_WORD: [RegExp, FarmingRole][] = [
  [/account|finance/, 'accountant'],
  [/manager|supervisor/, 'farm_manager'],
  [/field|officer|agronom|extension/, 'field_officer'],
  [/executive|director/, 'executive'],
  [/worker/, 'farm_worker'],
];

/** A member whose platform role is no farming role holds no right until one is saved. */
export function holdsNoRole({ source, platformRole }: Pick<Person, 'platformRole' | 'source'>): boolean {
  return source === 'Team member' && !FARMING_ROLE_KEYS.some((role) => role === mapPlatformRole(platformRole));
}

/** The role that suits a person to whom none was assigned. */
export function roleFromPlatform({ platformRole, source }: Pick<Person, 'platformRole' | 'source'>): FarmingRole {
  const mapped = mapPlatformRole(platformRole);
  return (
    FARMING_ROLE_KEYS.find((role) => role === mapped) ??
    ROLES_BY_WORD.find(([words]) => words.test(mapped))?.[1] ??
    (source === 'Permanent worker' ? 'farm_worker' : 'field_officer')
  );
}

/** An employee who signs in is listed once, as a member, since that is whom a role can empower. */
export function peopleOf(
  members: readonly TeamMember[],
  employees: readonly StaffMember[],
  workers: readonly FarmWorker[],
): Person[] {
  const signedIn = new Set(members.flatMap(({ employeeId }) => employeeId ?? []));
  const idOf = (employee: StaffMember) => employee.employeeId ?? employee.id ?? '';
  return [
    ...members.map((member): Person => ({
      key: memberKey(member.userId),
      name: memberDisplayName(member),
      contact: member.email || (member.phone ?? ''),
      source: 'Team member',
      platformRole: leadingPlatformRole(member),
    })),
    ...employees
      .filter((employee) => !signedIn.has(idOf(employee)))
      .map((employee): Person => ({
        key: `hr:${idOf(employee)}`,
        name: employee.fullName ?? employee.name ?? '',
        contact: employee.phone ?? '',
        source: 'HR employee',
        platformRole: employee.role ?? employee.position ?? '',
      })),
    ...workers.map((worker): Person => ({
      key: `worker:${worker.workerId}`,
      name: worker.fullName ?? '',
      contact: worker.phoneNumber ?? '',
      source: 'Permanent worker',
      platformRole: '',
    })),
  ];
}
