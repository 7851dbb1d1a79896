import { sourceAccountCode } from '#contract/accounting/payment-source.ts';
import { isCashAccount } from '#contract/ledger/account-bands.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import type { Account } from '#contract/ledger/account.ts';
import { roundMoney } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { shownAccountName } from '#features/financial-data/account-name.ts';
import { chartAccounts } from '../cash-accounts/cash-accounts.ts';
import { type ExpenseValues, expenseTotal } from './expense-values.ts';

const SHORTEST_WORD = 3;

/** The debt, or else the asset, whose name has the typed word: “NSSF” is owed already, and paying it is no cost. */
export function debtNamed(typed: string): Account | undefined {
  const word = typed.trim().toLowerCase();
  if (word.length < SHORTEST_WORD) return undefined;
  const hasWord = (name: string) => ` ${name.toLowerCase()} `.includes(` ${word} `);
  const named = (chartAccounts.data ?? []).filter(
    (account) =>
      account.status !== 'inactive' &&
      !isCashAccount(account) &&
      (hasWord(account.name) || hasWord(shownAccountName(account.name))),
  );
  return named.find(({ category }) => category === 'liability') ?? named.find(({ category }) => category === 'asset');
}

export function payDebtLabel({ name }: Account): string {
  const shown = shownAccountName(name);
  return lang(`Paying “${shown}” is no cost: open a journal`, `Kulipa “${shown}” si gharama: fungua ingizo la jarida`);
}

/** A new journal entry that pays the debt as the expense was to be paid. Answers whether it was saved. */
export async function payDebt(debt: Account, values: ExpenseValues): Promise<boolean> {
  const cashCode = sourceAccountCode(values.paymentMethod) ?? ACCOUNT.bank;
  const cash = chartAccounts.data?.find(({ accountCode }) => accountCode === cashCode);
  const amount = roundMoney((expenseTotal(values) ?? 0) * values.exchangeRate);
  const { editJournalEntry } = await import('../journals/journal-dialog.tsx');
  const line = { description: '', debitAmount: 0, creditAmount: 0 };
  const saved = await editJournalEntry(undefined, {
    narration: values.description.trim() || shownAccountName(debt.name),
    postedAt: values.issueDate,
    lines: [
      { ...line, accountId: debt.accountId, debitAmount: amount },
      { ...line, accountId: cash?.accountId ?? '', creditAmount: amount },
    ],
  });
  return saved !== undefined;
}
