import { isInScope, requireBranch } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import type { Condition } from '#server/platform/store/query.ts';
import { movementsOf } from './action-books.ts';
import type { ActionRecord } from './action-records.ts';
import { defineActionRules } from './action-rules.ts';

/** Of their branch's books alone. The menu, and the receipts that price its recipes, are everybody's. */
const TRADE = ['sale-record', 'expense-record', 'crushing-cost'];

defineActionRules(TRADE, {
  viewFor:
    ({ member }) =>
    (action) =>
      isInScope(member, action) ? action : undefined,
});

/** The same rule, for what is counted or limited before anybody looks at the records. */
export function tradeInScope({ member }: MemberContext): Condition[] {
  if (member.accessAllBranches !== false) return [];
  const isOther = `data ->> '$.actionType' NOT IN ('${TRADE.join("', '")}')`;
  const isOwn = `coalesce(data ->> '$.branchId', '') IN (SELECT value FROM json_each(?))`;
  return [[`(${isOther} OR ${isOwn})`, JSON.stringify([...(member.branchIds ?? []), ''])]];
}

/** Whoever changes what a record has booked or moved needs the branch whose books and goods those are. */
export function requireBooksOf(context: MemberContext, record: ActionRecord): void {
  const isBooked = Object.keys(record.documentIds ?? {}).length > 0 || movementsOf(context, record).length > 0;
  if (isBooked && !isInScope(context.member, record)) requireBranch(context, record.branchId);
}
