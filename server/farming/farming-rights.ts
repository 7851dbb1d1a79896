import { type FarmingPermission, holdsPermission } from '#contract/farming/roles.ts';
import type { Words } from '#contract/wording.ts';
import { isAdmin } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { farmBlobOf } from './manage/farm-copy.ts';

export function holds(context: MemberContext, word: FarmingPermission): boolean {
  return isAdmin(context.member) || holdsPermission(farmBlobOf(context).security, context.member, word);
}

export function requireRight(context: MemberContext, word: FarmingPermission, words?: Words): void {
  if (!holds(context, word))
    refuse(
      403,
      'role_required',
      words ?? ['Your farming role does not allow this.', 'Jukumu lako la kilimo haliruhusu hili.'],
    );
}
