/*
 * Works out a member's full module list with the ads module added or taken away, leaving the
 * member itself untouched.
 */
import type { TeamMember } from '#contract/team/team-member.ts';
import { modulesOf } from '#features/team/app-access.ts';

export const ADS_MODULE = 'ads_manager';

export function withAdsAccess(member: TeamMember, isGranted: boolean): string[] {
  // Dropping the key first means that granting access twice still lists it once.
  const others = modulesOf(member).filter((key) => key !== ADS_MODULE);
  return isGranted ? [...others, ADS_MODULE] : others;
}
