import { sourceAccountCode } from '#contract/accounting/payment-source.ts';
import { today } from '#contract/calendar-day.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { isInCashBand } from '#contract/ledger/cash-account-rules.ts';
import type { TrialBalanceRow } from '#contract/ledger/statements.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { shownAccountName } from '#features/financial-data/account-name.ts';
import { Button } from '#ui/actions/button.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { useBalances } from './account-balances.ts';
import { chartAccounts } from './cash-accounts.ts';

/** Under a Paid From field. It only informs: the payment is never blocked. A supplier's credit is no cash. */
export function NegativeCashWarning({ source, shillings }: { source: string; shillings: number }) {
  const account = useBalances().find(({ accountCode }) => accountCode === sourceAccountCode(source));
  if (account?.category !== 'asset' || !(shillings > 0) || account.signedBalance >= shillings) return null;
  const [now, after] = [formatMoney(account.signedBalance), formatMoney(account.signedBalance - shillings)];
  return (
    <Notice tone="warning">
      {lang(
        `${account.accountName} holds ${now}. This payment takes it to ${after} — check the account, or first record the transfer that brought the money in.`,
        `${shownAccountName(account.accountName)} ina ${now}. Malipo haya yataifanya iwe ${after} — hakikisha akaunti ni sahihi, au rekodi kwanza uhamisho ulioleta fedha hizo.`,
      )}
    </Notice>
  );
}

/** Only the sums are left to type. */
async function enterOpeningBalance(overdrawn: readonly TrialBalanceRow[]): Promise<void> {
  const { editJournalEntry } = await import('../journals/journal-dialog.tsx');
  if (!(await forDialog(chartAccounts.load()))) return;
  const idOf = (code: string) => chartAccounts.data?.find(({ accountCode }) => accountCode === code)?.accountId ?? '';
  await editJournalEntry(undefined, {
    narration: lang('Opening balance', 'Salio la kuanzia'),
    postedAt: today(),
    lines: [...overdrawn.map(({ accountCode }) => accountCode), ACCOUNT.openingBalances].map((code) => ({
      accountId: idOf(code),
      description: '',
      debitAmount: 0,
      creditAmount: 0,
    })),
  });
}

/** For the overview, while any cash account is below zero. */
export function NegativeCashNotice() {
  const overdrawn = useBalances(0).filter(
    (row) => row.category === 'asset' && isInCashBand(row.accountCode) && row.signedBalance < -0.5,
  );
  if (overdrawn.length === 0) return null;
  return (
    <Notice
      id="accNegativeCash"
      tone="warning"
      title={lang(
        overdrawn.length === 1 ? 'A cash account is below zero' : 'Cash accounts are below zero',
        'Akaunti ya fedha iko chini ya sifuri',
      )}
      actions={
        <Button size="small" onClick={() => enterOpeningBalance(overdrawn)}>
          {lang('Enter opening balance', 'Weka salio la kuanzia')}
        </Button>
      }
    >
      {overdrawn
        .map((row) => `${row.accountCode} ${shownAccountName(row.accountName)} ${formatMoney(row.signedBalance)}`)
        .join(', ')}
      {'. '}
      {lang(
        'Usually a payment was recorded from the wrong account, or a transfer in (e.g. bank → cash) has not been recorded yet. In new books, the opening balance may be missing.',
        'Kwa kawaida malipo yalirekodiwa kutoka akaunti isiyo sahihi, au uhamisho (benki → taslimu) haujarekodiwa. Kwenye vitabu vipya, huenda salio la kuanzia halijawekwa.',
      )}
    </Notice>
  );
}
