import { allowedModules, allowsModule } from '#contract/auth/role-access.ts';
import { MODULE_KEYS } from '#contract/company/module-keys.ts';
import { memberRoles, type TeamMember } from '#contract/team/team-member.ts';
import { roleCatalogs } from '#features/team/role-catalogs.ts';

export const ADS_MODULE = 'ads_manager';

/** A member without a list of their own has the modules of their roles. A role that an app brings opens that app. */
export function modulesOf(member: TeamMember): string[] {
  if (member.moduleAccess) return member.moduleAccess;
  const held = memberRoles(member);
  const allowed = allowedModules({ roles: held });
  const ofApps = (roleCatalogs.data ?? []).filter(({ roles }) => roles.some(({ key }) => held.includes(key)));
  return MODULE_KEYS.filter(
    (key) => (allowed && allowsModule(allowed, key)) || ofApps.some(({ app }) => app.key === key),
  );
}

export function withAdsAccess(member: TeamMember, isGranted: boolean): string[] {
  const others = modulesOf(member).filter((key) => key !== ADS_MODULE);
  return isGranted ? [...others, ADS_MODULE] : others;
}
