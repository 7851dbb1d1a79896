import { lending } from '#contract/microfinance/lending-roles.ts';
import type { TeamMember } from '#contract/team/team-member.ts';
import type { StaffProfile } from '#contract/tenants/settings.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { changeTenantSettings, settingText, tenantSettings } from '#core/tenant-settings.ts';
import { asWords } from '#features/microfinance/terms.ts';
import { PLATFORM_ROLES, platformRoleNames } from '#features/team/role-keys.ts';
import { withStaffProfile } from '#features/team/staff-profiles.ts';
import type { Option } from '#ui/form/options/options.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const staffStatuses = vocabulary({
  active: ['Active', 'Hai', 'success'],
  on_leave: ['On leave', 'Likizo', 'info'],
  inactive: ['Inactive', 'Hayupo kazini'],
});

/** An entry that holds only a signature says nothing of the branch, so the one of their invitation stands. */
export function profileOf({ userId, primaryBranchId }: Pick<TeamMember, 'userId' | 'primaryBranchId'>) {
  const profile = tenantSettings.data?.mfStaffProfiles?.find((one) => one.userId === userId);
  return {
    branchId: settingText(profile, 'branchId') || (profile?.status ? '' : (primaryBranchId ?? '')),
    approvalLimit: Number(profile?.approvalLimit) || 0,
    status: settingText(profile, 'status') || 'active',
  };
}

/** Starts from a fresh read, since the one list holds every member. A field given as `undefined` is removed. */
export function persistMfStaffProfile(change: StaffProfile): Promise<Result> {
  return changeTenantSettings((settings) => withStaffProfile(settings, change));
}

/** The team list names the primary role alone, or as the first of `roles`. */
export const roleOf = ({ role, roles }: TeamMember) => role || (roles ?? [])[0] || '';

export function roleOptions(): Option[] {
  return Object.entries(lending.roles).map(([value, { label, swahiliLabel = label }]) => ({
    value,
    label: lang(label, swahiliLabel),
  }));
}

export function roleLabel(role: string): string {
  const own = roleOptions().find(({ value }) => value === role)?.label;
  return own ?? (PLATFORM_ROLES.includes(role) ? platformRoleNames.label(role) : asWords(role));
}
