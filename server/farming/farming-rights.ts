import { type FarmingMember, type FarmingPermission, holdsPermission, reachOf } from '#contract/farming/roles.ts';
import type { Words } from '#contract/wording.ts';
import type { Area } from '#server/platform/area.ts';
import { isAdmin } from '#server/platform/company/rights.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import type { Route } from '#server/platform/route.ts';
import { farmBlobOf } from './manage/farm-copy.ts';

type Asker = TenantContext & Pick<MemberContext, 'member'>;

/** An administrator of the company is its farms' owner/admin. */
export function farmingMember({ member }: Asker): FarmingMember {
  return isAdmin(member) ? { ...member, roles: ['owner_admin'] } : member;
}

export function holds(context: Asker, word: FarmingPermission): boolean {
  return isAdmin(context.member) || holdsPermission(farmBlobOf(context).security, context.member, word);
}

export function refuseRole(
  words: Words = ['Your farming role does not allow this.', 'Jukumu lako la kilimo halikuruhusu kufanya hivi.'],
): never {
  refuse(403, 'role_required', words);
}

export function requireRight(context: MemberContext, word: FarmingPermission, words?: Words): void {
  if (!holds(context, word)) refuseRole(words);
}

const reach = (context: Asker) => reachOf(farmBlobOf(context).security, farmingMember(context));

/** Not an executive, nor somebody without a farming role. */
export const mayWork = (context: Asker) => reach(context) !== 'nothing';

/** Whoever may work records it, but keeps no farms, people, contracts or money. */
export const mayKeepRecords = (context: Asker) => reach(context) === 'all';

/** Reads stay open to the whole module. A route with a rule of its own keeps that. */
export function keptRecords(routes: Area['routes'], admits = mayKeepRecords): Route[] {
  return routes.flat().map((route) => (route.address.startsWith('GET ') ? route : { admits, ...route }));
}
