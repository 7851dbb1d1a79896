import { sourceAccountCode } from '#contract/accounting/payment-source.ts';
import { getAccountCode, isCashAccount } from '#contract/ledger/account-bands.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import type { Account } from '#contract/ledger/account.ts';
import { EVERYDAY_WORDS } from '#contract/ledger/everyday-words.ts';
import { PAID_FOR_CLIENTS } from '#contract/ledger/standard-accounts.ts';
import { roundMoney } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { shownAccountName } from '#features/financial-data/account-name.ts';
import { fetchTrialBalance } from '#features/financial-data/statement-requests.ts';
import { upTo } from '#features/financial-data/year-trial-balance.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { chartAccounts } from '../cash-accounts/cash-accounts.ts';
import { type ExpenseValues, expenseTotal } from './expense-values.ts';

const SHORTEST_WORD = 3;
const SHORT_NAME = /\b[A-Z]{3,}\b/g;
/** These are a cost, whatever they are paid on. */
const PAID_ON_TOP = /penalt|\bfine|interest|charge|faini|riba|adhabu/i;

/** Whether what was typed is in the name, or has one of its short names in it, as “VAT for November” has. */
function isNamed(name: string, typed: string): boolean {
  const text = typed.toLowerCase();
  if ([` ${text} `, `“${text}”`].some((whole) => ` ${name.toLowerCase()} `.includes(whole))) return true;
  const words = new Set(text.split(/[^a-z]+/));
  return !PAID_ON_TOP.test(text) && (name.match(SHORT_NAME) ?? []).some((short) => words.has(short.toLowerCase()));
}

/**
 * The debt whose name was typed, or else the asset or the owner's account: “NSSF” is owed already, and paying it is no
 * cost. What is laid out for a client is recorded like one.
 */
export function debtNamed(typed: string, accounts = chartAccounts.data ?? []): Account | undefined {
  const text = typed.trim();
  if (text.length < SHORTEST_WORD) return undefined;
  const named = accounts.filter(
    (account) =>
      account.status !== 'inactive' &&
      !isCashAccount(account) &&
      account.name !== PAID_FOR_CLIENTS &&
      [account.name, shownAccountName(account.name), EVERYDAY_WORDS[account.name] ?? ''].some((name) =>
        isNamed(name, text),
      ),
  );
  const ofCategory = (wanted: Account['category']) => named.find(({ category }) => category === wanted);
  return ofCategory('liability') ?? ofCategory('asset') ?? ofCategory('equity');
}

/**
 * Pay, pensions or a tax that is owed already, whose bill is no new cost either. VAT and loans are paid in ways of their
 * own.
 */
export function billedDebt(typed: string, accounts?: Account[]): Account | undefined {
  const debt = debtNamed(typed, accounts);
  const code = debt ? getAccountCode(debt) : 0;
  return code >= 2020 && code < 2200 && debt?.accountCode !== ACCOUNT.outputVat ? debt : undefined;
}

const isLoan = ({ accountCode }: Account) =>
  accountCode === ACCOUNT.shortTermLoans || accountCode === ACCOUNT.longTermLoans;

export function payDebtLabel(debt: Account): string {
  if (isLoan(debt))
    return lang('Paying a loan back is no cost: record the repayment', 'Kulipa mkopo si gharama: rekodi rejesho');
  const shown = shownAccountName(debt.name);
  return lang(`Paying “${shown}” is no cost: open a journal`, `Kulipa “${shown}” si gharama: fungua ingizo la jarida`);
}

/** VAT that was paid on purchases comes off the VAT that is owed, so that paying the rest leaves neither account open. */
async function claimedVat({ accountCode }: Account, amount: number, day: string): Promise<number> {
  const balance = accountCode === ACCOUNT.outputVat && amount > 0 && (await fetchTrialBalance(upTo(day)));
  if (!balance || !balance.ok) return 0;
  const netOf = (code: string) => balance.data.rows.find((row) => row.accountCode === code)?.signedBalance ?? 0;
  return roundMoney(Math.max(Math.min(netOf(ACCOUNT.inputVat), -netOf(ACCOUNT.outputVat) - amount), 0));
}

/** The account is the form's first field, so the sum may not be typed yet. */
function askAmount(debt: Account, currencyCode: string): Promise<number | undefined> {
  return openFormDialog<{ amount: number | null }, number>({
    title: shownAccountName(debt.name),
    size: 'small',
    submitLabel: lang('Continue', 'Endelea'),
    initial: { amount: null },
    // Only a question: the journal entry is the request.
    submit: ({ amount }) => Promise.resolve(succeed(amount ?? 0)),
    body: ({ fields }) => (
      <MoneyField
        label={lang('How much was paid?', 'Kiasi gani kimelipwa?')}
        field={fields.amount}
        currency={currencyCode}
        nullable
        required={lang('Enter a valid amount.', 'Weka kiasi sahihi.')}
      />
    ),
  });
}

/**
 * A new journal entry that pays the debt as the expense was to be paid, or a repayment of the company's loan, which
 * knows its interest. Answers whether it was saved.
 */
export async function payDebt(debt: Account, values: ExpenseValues): Promise<boolean> {
  const repaid = isLoan(debt) && (await (await import('../loans/repay-loan.tsx')).repayLoan(values));
  if (repaid) return repaid === 'saved';
  const paid = expenseTotal(values) || (await askAmount(debt, values.currencyCode));
  if (!paid) return false;
  const cashCode = sourceAccountCode(values.paymentMethod) ?? ACCOUNT.bank;
  const idOf = (code: string) => chartAccounts.data?.find(({ accountCode }) => accountCode === code)?.accountId ?? '';
  const amount = roundMoney(paid * values.exchangeRate);
  const claimed = await claimedVat(debt, amount, values.issueDate);
  const { editJournalEntry } = await import('../journals/journal-dialog.tsx');
  const line = { description: '', debitAmount: 0, creditAmount: 0 };
  const saved = await editJournalEntry(undefined, {
    narration: values.description.trim() || shownAccountName(debt.name),
    postedAt: values.issueDate,
    lines: [
      { ...line, accountId: debt.accountId, debitAmount: roundMoney(amount + claimed) },
      ...(claimed > 0 ? [{ ...line, accountId: idOf(ACCOUNT.inputVat), creditAmount: claimed }] : []),
      { ...line, accountId: idOf(cashCode), creditAmount: amount },
    ],
  });
  return saved !== undefined;
}
