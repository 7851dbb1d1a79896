import type { Member } from '#contract/company/member.ts';

/** A member as the team list gives them. */
export interface TeamMember extends Member {
  /** The primary role. */
  role: string;
  createdAt?: string;
  firstName?: string;
  lastName?: string;
  employeeId?: string;
}

export type MemberScope = Pick<
  Member,
  'accessAllBranches' | 'branchIds' | 'primaryBranchId' | 'accessAllWarehouses' | 'warehouseIds' | 'primaryWarehouseId'
>;

/** What a member may do. A key that is absent leaves the stored value alone. */
export interface MemberAccess extends MemberScope, Pick<Member, 'posMayDiscount' | 'posRequiresApproval'> {
  role?: string;
  moduleAccess?: string[];
  /** Empty for no landing app. */
  primaryModule?: string;
  /** Replaces the specialty roles and keeps the primary one. */
  manufacturingRoles?: string[];
}

export interface Invitation {
  token: string;
  fullName: string;
  email: string;
  phone?: string;
  role: string;
  expiresAt: string;
}

/** What the invited person is shown. */
export interface InvitationOffer extends Pick<Invitation, 'fullName' | 'email'> {
  companyName: string;
}

export interface SignInMethods {
  loginEmails: { email: string; confirmed: boolean }[];
  googleLinks: { googleSub: string; email: string }[];
  hasPassword: boolean;
}

/** Where an app publishes its own roles: business roles for the role list, or specialty roles beside it. */
export interface TeamRoleSource {
  /** Below `/api`. */
  path: string;
  slot: 'primary' | 'specialty';
  labelEn?: string;
  labelSw?: string;
  hintEn?: string;
  hintSw?: string;
}

export interface ModuleEntry {
  moduleKey: string;
  enabled: boolean;
  displayName?: string;
  teamRoles?: TeamRoleSource;
}

export interface CatalogRole {
  key: string;
  label?: string;
  description?: string;
  /** Made by the company. */
  custom?: boolean;
  /** Kept for the members who hold it, and no longer offered. */
  legacy?: boolean;
}

export interface RoleCatalogReply {
  active?: boolean;
  modes?: { id: string; labelEn: string; labelSw?: string; roles: CatalogRole[] }[];
}

export function memberDisplayName({ fullName, firstName, lastName, email }: Partial<TeamMember>): string {
  return fullName || [firstName, lastName].filter(Boolean).join(' ') || email || '';
}

/** The primary role first. */
export function memberRoles({ roles, role = '' }: Partial<TeamMember>): string[] {
  return (roles?.length ? roles : [role]).filter(Boolean);
}
