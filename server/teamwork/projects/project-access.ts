import { normalKey } from '#contract/auth/role-access.ts';
import {
  type ProjectFlags,
  type ProjectPermission,
  type ProjectRole,
  projectRoles,
} from '#contract/teamwork/project-roles.ts';
import type { Project } from '#contract/teamwork/project.ts';
import { checkCosts } from '#server/ledger/cost-checks.ts';
import { defineStoredRoles } from '#server/platform/company/module-roles.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { refuseAsMissing, type Stored } from '#server/platform/store/collection.ts';
import { projects, projectSettings } from './project-records.ts';

const customRolesOf = (context: TenantContext) => projectSettings.read(context).customRoles ?? [];

defineStoredRoles(projectRoles, { customRoles: customRolesOf });

/** On a project that it is confined away from, a role counts as suspended. */
function asOn(projectId: string | undefined, roles: ProjectRole[]): ProjectRole[] {
  return roles.map((role) =>
    projectId && role.projects?.includes(projectId) === false ? { ...role, active: false } : role,
  );
}

/** What a right's work begins with. A budget that cannot be read would be saved over with blanks. */
const READS_FIRST: Partial<Record<ProjectPermission, ProjectPermission>> = {
  set_budget: 'view_cost',
  certify: 'view_claims',
  record_measurement: 'view_diary',
};

/** What the member may do on one project, or without an id on any of theirs. */
export function projectRights(context: MemberContext): (projectId?: string) => ProjectPermission[] {
  const customRoles = customRolesOf(context);
  return (projectId) => {
    const held = projectRoles.permissionsOf({
      roles: context.member.roles,
      customRoles: asOn(projectId, customRoles),
    });
    return [...held, ...held.flatMap((permission) => READS_FIRST[permission] ?? [])];
  };
}

export function requireRight(context: MemberContext, permission: ProjectPermission, projectId?: string): void {
  if (projectRights(context)(projectId).includes(permission)) return;
  refuse(403, 'permission_denied', ['Your role does not allow this.', 'Jukumu lako haliruhusu hili.'], { permission });
}

/** A project that is closed to the member does not exist for them. */
export function openProject(
  context: MemberContext,
  projectId: string,
  permission?: ProjectPermission,
): Stored<Project> {
  const project = projects.get(context, projectId);
  if (!projectRights(context)(projectId).includes('view_projects')) refuseAsMissing('project');
  if (permission) requireRight(context, permission, projectId);
  return project;
}

/** The highest limit among the member's approving roles; 0 when one of them has none. */
export function approvalLimit(context: MemberContext, projectId?: string): number {
  const { roles } = context.member;
  const held = asOn(projectId, customRolesOf(context)).filter(({ key }) =>
    roles.map(normalKey).includes(normalKey(key)),
  );
  const limits = held
    .filter(({ active, permissions }) => active !== false && permissions?.includes('approve_variation'))
    .map(({ approvalLimitTzs = 0 }) => approvalLimitTzs);
  const approvesByBuiltInRole = projectRoles.permissionsOf({ roles }).includes('approve_variation');
  return approvesByBuiltInRole || limits.includes(0) ? 0 : Math.max(0, ...limits);
}

export function flagsOf(context: MemberContext): ProjectFlags {
  const held = new Set(projectRights(context)());
  return {
    setBudget: held.has('set_budget'),
    viewCost: held.has('view_cost'),
    recordMeasurement: held.has('record_measurement'),
    certify: held.has('certify'),
    approveVariation: held.has('approve_variation'),
    approvalLimitTzs: approvalLimit(context),
    viewClaims: held.has('view_claims'),
    manageProjects: held.has('manage_projects'),
    editPlan: held.has('edit_plan'),
    tagCost: held.has('tag_cost'),
    manageResources: held.has('manage_resources'),
    priceWork: held.has('set_budget'),
  };
}

/** Asked of each cost that a person records. */
export function requireProjectOnCost(context: TenantContext, projectId: string | null | undefined): void {
  if (projectId || !projectSettings.read(context).requireProjectOnCost || projects.count(context) === 0) return;
  refuse(400, 'project_required', [
    'Every cost must carry a project. Choose the one that this belongs to.',
    'Kila gharama lazima iwe na mradi. Chagua mradi wa gharama hii.',
  ]);
}

checkCosts(requireProjectOnCost);
