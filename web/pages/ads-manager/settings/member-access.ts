import { allowedModules, allowsModule } from '#contract/auth/role-access.ts';
import { MODULE_KEYS } from '#contract/company/module-keys.ts';
import { memberRoles, type TeamMember } from '#contract/team/team-member.ts';

export const ADS_MODULE = 'ads_manager';

/** A member without a list of their own has the modules of their role. */
export function modulesOf(member: TeamMember): string[] {
  if (member.moduleAccess) return member.moduleAccess;
  const allowed = allowedModules({ roles: memberRoles(member) });
  return MODULE_KEYS.filter((key) => allowsModule(allowed, key));
}

export function withAdsAccess(member: TeamMember, isGranted: boolean): string[] {
  const others = modulesOf(member).filter((key) => key !== ADS_MODULE);
  return isGranted ? [...others, ADS_MODULE] : others;
}
