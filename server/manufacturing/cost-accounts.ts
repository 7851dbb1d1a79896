import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { detailText } from '#contract/manufacturing/action.ts';
import { usualCost } from '#contract/manufacturing/usual-costs.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { accounts } from '#server/ledger/accounts.ts';
import type { TenantContext } from '#server/platform/context.ts';
import type { ActionRecord } from './action-records.ts';

/** The account of what the record's `key` says was paid for. A correction of anything else leaves it where it stands. */
export function costAccount(
  context: TenantContext,
  action: ActionRecord,
  before: ActionRecord | undefined,
  key: string,
) {
  const kind = detailText(action.details, key);
  if (before && detailText(before.details, key) === kind) {
    const { lines = [], accountCode } = documents.find(context, before.documentIds?.expense) ?? {};
    return lines[0]?.accountCode || accountCode;
  }
  const accountCode = usualCost(kind)?.[2];
  return accountCode && accounts.findBy(context, { accountCode }) ? accountCode : ACCOUNT.generalExpenses;
}
