/*
 * Shows two tables side by side in the overview: the latest journal entries and the largest
 * account balances. The entries arrive from `recentEntries` already filtered, sorted and cut, so
 * that table shows them as they come. The balances come from the accounts in `timeframeBooks` and
 * are chosen here by `largestBalances`. Each card links to the section that holds the full list.
 */
import { inOrder } from '#contract/in-order.ts';
import type { JournalEntry } from '#contract/ledger/journal-entry.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { shownAccountName } from '#features/financial-data/account-name.ts';
import type { AccountWithBalance } from '#features/financial-data/snapshot.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { amountColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { categoryLabel, naturalBalance } from '../chart/account-codes.ts';
import { accountsOn } from '../journals/journal-rules.ts';
import { timeframeBooks } from '../timeframe/timeframe-books.ts';
import { recentEntries } from './overview-ledger.ts';

const MOST_BALANCES = 8;

function ViewAll({ section }: { section: string }) {
  return (
    <Button variant="link" onClick={() => showSection(section)}>
      {WORDS.viewAll()} →
    </Button>
  );
}

/**
 * An entry has several lines but gets one row: its account column is drawn from the debit side,
 * and its amount is the total debit.
 */
export function RecentTransactions() {
  return (
    <Card flush title={lang('Recent Transactions', 'Miamala ya Karibuni')} actions={<ViewAll section="journals" />}>
      <Loaded resource={recentEntries.value}>
        {(recent) => (
          <Table<JournalEntry>
            cards
            rows={recent}
            empty={lang('No transactions in this period.', 'Hakuna miamala katika kipindi hiki.')}
            columns={[
              dateColumn(WORDS.date(), (entry) => entry.postedAt),
              textColumn(WORDS.description(), (entry) => entry.narration, { phone: 'title' }),
              textColumn(WORDS.account(), (entry) => accountsOn(entry, 'debitAmount')),
              amountColumn(WORDS.amount(), (entry) => entry.totalDebit),
            ]}
          />
        )}
      </Loaded>
    </Card>
  );
}

/** The largest of what is owned and owed today, in the order of the chart. */
function largestBalances(accounts: AccountWithBalance[]): AccountWithBalance[] {
  // Two sorts do different jobs: the first, by size regardless of sign, decides which accounts
  // stay, and the second puts those back in order of code. If two could stay, 1000 at 50, 2000 at
  // -900 and 3000 at 200 would leave 2000 and 3000, in that order. Without the first sort, the cut
  // would keep whichever accounts came first.
  return accounts
    .filter(
      (account) => account.category !== 'revenue' && account.category !== 'expense' && naturalBalance(account) !== 0,
    )
    .toSorted((first, second) => Math.abs(second.balance) - Math.abs(first.balance))
    .slice(0, MOST_BALANCES)
    .toSorted((first, second) => inOrder(first.accountCode, second.accountCode));
}

/**
 * The amount shown is `naturalBalance`, while the ranking above uses the size of the raw
 * `balance`.
 */
export function AccountBalances() {
  return (
    <Card flush title={lang('Account Balances', 'Salio la Akaunti')} actions={<ViewAll section="coa" />}>
      <Loaded resource={timeframeBooks.value}>
        {({ accounts }) => (
          <Table<AccountWithBalance>
            rows={largestBalances(accounts)}
            empty={lang('No balances yet.', 'Bado hakuna salio.')}
            columns={[
              textColumn(WORDS.account(), (account) => shownAccountName(account.name)),
              textColumn(WORDS.type(), (account) => categoryLabel(account.category)),
              amountColumn<AccountWithBalance>(WORDS.balance(), naturalBalance, {
                // The tone follows the sign of the figure on show, not of the raw balance. From
                // zero up the test gives `false`, so no tone is set.
                tone: (account) => naturalBalance(account) < 0 && 'danger',
              }),
            ]}
          />
        )}
      </Loaded>
    </Card>
  );
}
