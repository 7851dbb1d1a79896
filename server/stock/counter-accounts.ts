import type { MovementType } from '#contract/inventory/stock.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { accountByCode, accounts } from '#server/ledger/accounts.ts';
import type { TenantContext } from '#server/platform/context.ts';
import type { MovementRecord } from './stock-records.ts';

/** The account opposite Inventory. */
export const COUNTER_ACCOUNTS: Record<MovementType, string> = {
  adjustment_in: ACCOUNT.stockAdjustments,
  adjustment_out: ACCOUNT.stockAdjustments,
  project_issue: ACCOUNT.projectMaterials,
  sale_issue: ACCOUNT.costOfSales,
  sale_return: ACCOUNT.costOfSales,
  purchase_receipt: ACCOUNT.goodsReceivedNotInvoiced,
  purchase_return: ACCOUNT.goodsReceivedNotInvoiced,
  cost_adjustment: ACCOUNT.goodsReceivedNotInvoiced,
  // Each branch books its half of a transfer, and the halves cancel out.
  transfer_out: ACCOUNT.stockInTransit,
  transfer_in: ACCOUNT.stockInTransit,
};

type Moved = Pick<MovementRecord, 'id' | 'movementType' | 'counterAccount'>;

/** An older movement does not tell its account, but its entry does. */
function accountInBooks(context: TenantContext, movementId: string): string | undefined {
  const { accountId } = accountByCode(context, ACCOUNT.inventory);
  const found = context.db.first<{ account: string }>(
    `SELECT account_id AS account FROM journal_entries AS entry JOIN journal_lines ON entry_id = entry.id
     WHERE tenant_id = ? AND source_id = ? AND account_id <> ? ORDER BY abs(amount) DESC LIMIT 1`,
    context.tenantId,
    movementId,
    accountId,
  );
  return accounts.find(context, found?.account)?.accountCode;
}

export function counterAccountOf(context: TenantContext, { id, movementType, counterAccount }: Moved): string {
  return counterAccount ?? accountInBooks(context, id) ?? COUNTER_ACCOUNTS[movementType];
}

/** What somebody owes, or is owed, stays as it was agreed. */
const AGREED: readonly string[] = [ACCOUNT.goodsReceivedNotInvoiced, ACCOUNT.supplierAdvances];

/** The account that bears it when goods turn out to have left at another cost. */
export function bearerOf(
  context: TenantContext,
  movement: Moved & Pick<MovementRecord, 'carried' | 'corrected'>,
): string {
  const account = counterAccountOf(context, movement);
  // Whoever was advanced goods that had no cost yet owes what that turns out to be.
  const isOpen = account === ACCOUNT.supplierAdvances && movement.carried === (movement.corrected ?? 0);
  return AGREED.includes(account) && !isOpen ? ACCOUNT.costOfSales : account;
}
