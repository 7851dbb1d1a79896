import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import type { Account, AccountCategory } from '#contract/ledger/account.ts';
import { STANDARD_CHART } from '#contract/ledger/standard-accounts.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection, type Stored } from '#server/platform/store/collection.ts';

export const accounts = defineCollection<Account, 'accountId'>({
  name: 'ledger-accounts',
  module: 'accounting',
  noun: 'account',
  idField: 'accountId',
  indexes: ['accountCode'],
});

const CATEGORY_BY_DIGIT: Record<string, AccountCategory> = { 1: 'asset', 2: 'liability', 3: 'equity', 4: 'revenue' };

type NewAccount = Pick<Account, 'accountCode' | 'name'> & Partial<Omit<Account, 'accountId'>>;

export function addAccount(context: TenantContext, draft: NewAccount): Stored<Account> {
  const { accountCode } = draft;
  if (accounts.findBy(context, { accountCode })) {
    refuse(409, 'account_code_exists', [
      `Another account has the code ${accountCode}.`,
      `Akaunti nyingine ina namba ${accountCode}.`,
    ]);
  }
  const category = draft.category ?? CATEGORY_BY_DIGIT[accountCode.charAt(0)] ?? 'expense';
  return accounts.insert(context, {
    ...draft,
    category,
    accountType: draft.accountType ?? category,
    normalBalance: draft.normalBalance ?? (category === 'asset' || category === 'expense' ? 'debit' : 'credit'),
    status: draft.status ?? 'active',
    isSystem: draft.isSystem ?? false,
  });
}

/** A company that was founded before a standard account came to be gets it with the first entry that needs it. */
export function ensureStandardAccounts(context: TenantContext, accountCodes: readonly string[]): void {
  for (const accountCode of accountCodes) {
    const name = STANDARD_CHART[accountCode]?.[0];
    if (name && !accounts.findBy(context, { accountCode })) addAccount(context, { accountCode, name, isSystem: true });
  }
}

/** An account of one trade, such as a law firm's for its clients' money. Opened on first use, under the first free code from the given one. */
export function ownAccount(context: TenantContext, name: string, code: number): string {
  const known = accounts.findBy(context, { name, isSystem: true });
  if (known) return known.accountCode;
  const accountCode = String(code);
  if (accounts.findBy(context, { accountCode })) return ownAccount(context, name, code + 1);
  return addAccount(context, { accountCode, name, isSystem: true }).accountCode;
}

export function accountByCode(context: TenantContext, accountCode: string): Stored<Account> {
  return (
    accounts.findBy(context, { accountCode }) ??
    refuse(400, 'account_not_found', [
      `The chart has no account with the code ${accountCode}.`,
      `Orodha haina akaunti yenye namba ${accountCode}.`,
    ])
  );
}

/** Accounts that lower their category, and so stand on its other side. */
const CONTRA_ACCOUNTS: Partial<Record<string, Account['normalBalance']>> = { 1600: 'credit', 3010: 'debit' };

export function seedChart(context: TenantContext): void {
  const systemCodes = new Set<string>(Object.values(ACCOUNT));
  for (const [accountCode, [name]] of Object.entries(STANDARD_CHART)) {
    const normalBalance = CONTRA_ACCOUNTS[accountCode];
    addAccount(context, { accountCode, name, normalBalance, isSystem: systemCodes.has(accountCode) });
  }
}
