export type FarmingPermission =
  | 'activity.create'
  | 'activity.edit_unpaid'
  | 'activity.submit_paid_change'
  | 'activity.approve_paid_change_accounting'
  | 'activity.approve_paid_change_owner'
  | 'activity.delete'
  | 'worklog.create'
  | 'worklog.edit_logged'
  | 'worklog.approve'
  | 'worklog.delete'
  | 'payment.request'
  | 'payment.approve'
  | 'settlement.post'
  | 'worker.delete'
  | 'settings.manage'
  | 'audit.view_all';

export interface RoleDefinition {
  label: string;
  permissions: FarmingPermission[];
  dataAccess: string;
}

export const FARMING_ROLE_KEYS = [
  'farm_worker',
  'field_officer',
  'farm_manager',
  'accountant',
  'owner_admin',
  'executive',
] as const;
export type FarmingRole = (typeof FARMING_ROLE_KEYS)[number];

const ROLES: Record<FarmingRole, RoleDefinition> = {
  farm_worker: {
    label: 'Worker',
    permissions: ['activity.create', 'worklog.create', 'payment.request'],
    dataAccess: 'own_records',
  },
  field_officer: {
    label: 'Field officer',
    permissions: [
      'activity.create',
      'activity.edit_unpaid',
      'worklog.create',
      'worklog.edit_logged',
      'payment.request',
    ],
    dataAccess: 'assigned_farms',
  },
  farm_manager: {
    label: 'Farm manager',
    permissions: [
      'activity.create',
      'activity.edit_unpaid',
      'activity.submit_paid_change',
      'worklog.create',
      'worklog.edit_logged',
      'worklog.approve',
      'payment.request',
      'worker.delete',
    ],
    dataAccess: 'farm_operations',
  },
  accountant: {
    label: 'Accountant',
    permissions: [
      'activity.approve_paid_change_accounting',
      'worklog.approve',
      'settlement.post',
      'payment.approve',
      'worker.delete',
    ],
    dataAccess: 'financial_records',
  },
  owner_admin: {
    label: 'Owner/Admin',
    permissions: [
      'activity.approve_paid_change_owner',
      'activity.delete',
      'worklog.delete',
      'worker.delete',
      'settings.manage',
      'audit.view_all',
    ],
    dataAccess: 'all_records',
  },
  executive: { label: 'Executive', permissions: ['audit.view_all'], dataAccess: 'read_only_summary' },
};

export type PolicyFlag = 'requirePaidActivityDualApproval' | 'allowWorkerActivityCreate' | 'allowWorkerPaymentRequest';

/** Kept in the company's farm document, so that its roles are the company's own and not a table of the code. */
export interface FarmingSecurity extends Record<PolicyFlag, boolean> {
  /** By person key. */
  memberRoles: Record<string, string>;
  roles: Record<string, RoleDefinition>;
}

export function defaultSecurity(): FarmingSecurity {
  return {
    requirePaidActivityDualApproval: true,
    allowWorkerActivityCreate: true,
    allowWorkerPaymentRequest: true,
    memberRoles: {},
    roles: structuredClone(ROLES),
  };
}

/** A stored member replaces its default whole. */
export function securityOf(stored: Partial<FarmingSecurity> | null | undefined): FarmingSecurity {
  return { ...defaultSecurity(), ...stored };
}

/** Highest first: of several platform roles, the first one named here counts. */
const PLATFORM_TIERS: [FarmingRole, platformRoles: string][] = [
  ['owner_admin', 'super_admin owner company_admin owner_admin admin tenant_admin director mf_director ceo mf_ceo'],
  ['accountant', 'accountant cpa finance finance_manager settlement_reviewer'],
  ['farm_manager', 'farm_manager farming_manager operations_manager manager supervisor'],
  ['field_officer', 'agronomist field_officer extension_officer staff'],
  ['executive', 'executive board'],
  ['field_officer', 'hr_manager cashier sales_ops'],
  ['farm_worker', 'worker kibarua farm_worker'],
];

const BY_PLATFORM_ROLE = new Map(
  PLATFORM_TIERS.flatMap(([role, names]) => names.split(' ').map((name) => [name, role] as const)),
);

/** A platform role that no tier names comes back as it is, and holds no permission. */
export function mapPlatformRole(platformRole: string): string {
  const name = platformRole.toLowerCase().replaceAll(/\s+/g, '_');
  return BY_PLATFORM_ROLE.get(name) ?? name;
}

export interface FarmingMember {
  userId?: string | undefined;
  fullName?: string | undefined;
  roles?: readonly string[] | undefined;
  /** One of these names the only role of a member without a list. */
  role?: string | undefined;
  roleKey?: string | undefined;
  userRole?: string | undefined;
}

export function leadingPlatformRole({ roles = [], role, roleKey, userRole }: FarmingMember): string {
  const known = [...BY_PLATFORM_ROLE.keys()].find((name) => roles.includes(name));
  return known || roles[0] || role || roleKey || userRole || '';
}

/** The role in which a member approves, and which the audit trail records. */
export function actingRole(member: FarmingMember): string {
  return mapPlatformRole(leadingPlatformRole(member)) || 'farm_worker';
}

export const memberKey = (userId: string) => `member:${userId}`;

/**
 * A role assigned in the settings decides. An administrator stays one, or nobody could take the assignment back. Of a
 * member without either, the platform role comes back, which holds no permission.
 */
export function permittedRole(security: FarmingSecurity, member: FarmingMember): string {
  const mapped = mapPlatformRole(leadingPlatformRole(member));
  return mapped === 'owner_admin' ? mapped : security.memberRoles[memberKey(member.userId ?? '')] || mapped;
}

/**
 * How much of the farms a member may change: all that the permissions do not keep back, only activities and work, or
 * nothing at all.
 */
export type FarmingReach = 'all' | 'work' | 'nothing';

export function reachOf(security: FarmingSecurity, member: FarmingMember): FarmingReach {
  const role = permittedRole(security, member);
  if (role === 'owner_admin') return 'all';
  if (role === 'farm_worker') return 'work';
  const permissions = security.roles[role]?.permissions ?? [];
  return permissions.some((word) => word !== 'audit.view_all') ? 'all' : 'nothing';
}

const WORKER_SWITCHES: Partial<Record<FarmingPermission, PolicyFlag>> = {
  'activity.create': 'allowWorkerActivityCreate',
  'payment.request': 'allowWorkerPaymentRequest',
};

/** The owner/admin may do everything but give the accountant's approval, whatever the role lists. */
export function holdsPermission(security: FarmingSecurity, member: FarmingMember, word: FarmingPermission): boolean {
  const role = permittedRole(security, member);
  if (role === 'owner_admin') return word !== 'activity.approve_paid_change_accounting';
  const workerSwitch = role === 'farm_worker' && WORKER_SWITCHES[word];
  if (workerSwitch && !security[workerSwitch]) return false;
  return security.roles[role]?.permissions?.includes(word) ?? false;
}
