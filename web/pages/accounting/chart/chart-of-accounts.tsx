/*
 * Shows the accounts grouped by category, with a total per category, a search and a type filter.
 * `chartRows` turns the loaded snapshot into a flat list in which a heading row precedes its
 * accounts, and the columns tell the two apart by whether `account` is set. The module-level
 * `collapsed` signal links the heading buttons to the rows: a toggle writes it, and `chartRows`
 * reads it on the next render.
 */
import { signal, useSignal } from '@preact/signals';
import { ChevronDown, ChevronRight } from 'lucide-preact';
import { inOrder } from '#contract/in-order.ts';
import type { AccountCategory } from '#contract/ledger/account.ts';
import { sumBy } from '#contract/money.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { useFresh } from '#core/requests/resource.ts';
import { shownAccountName } from '#features/financial-data/account-name.ts';
import { getAccountSubType } from '#features/financial-data/account-sub-types.ts';
import { snapshotResult, loadData, type AccountWithBalance } from '#features/financial-data/snapshot.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Toolbar } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import type { Column } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { booksResource } from '../accounting-api.ts';
import { CATEGORIES, categoryLabel, categoryOptions, naturalBalance } from './account-codes.ts';
import { openNewAccountModal } from './account-dialog.tsx';

/** An account, or without one the heading of a category. */
interface ChartRow {
  category: AccountCategory;
  /**
   * Debit is positive, whatever the category; `Balance` turns it to the normal side for display.
   */
  balance: number;
  account?: AccountWithBalance;
}

const books = booksResource(async () => snapshotResult(await loadData()));
/**
 * Kept outside the view, so groups stay collapsed when the screen is left and opened again. A
 * missing category counts as open.
 */
const collapsed = signal<Partial<Record<AccountCategory, boolean>>>({});

/**
 * The old `isOpen` is stored as the new collapsed state: an open group writes true and closes. The
 * object is replaced, not changed in place, because a signal notifies its readers only when it
 * gets a new value.
 */
function GroupToggle({ category }: { category: AccountCategory }) {
  const isOpen = !collapsed.value[category];
  return (
    <Button
      id={`coa-toggle-${category}`}
      variant="link"
      icon={isOpen ? ChevronDown : ChevronRight}
      aria-expanded={isOpen}
      onClick={() => (collapsed.value = { ...collapsed.value, [category]: isOpen })}
    >
      {categoryLabel(category)}
    </Button>
  );
}

/**
 * Works for headings and accounts alike. A liability of -300 shows as 300, while one of 300 lies
 * on the debit side and shows in red as 300 in parentheses.
 */
function Balance(row: ChartRow) {
  const balance = naturalBalance(row);
  if (balance >= 0) return <>{formatQuantity(balance)}</>;
  const warning = lang(
    "Balance is on the opposite side to this account's normal balance",
    'Salio liko upande ulio kinyume na salio la kawaida la akaunti hii',
  );
  // The minus sign is dropped because the parentheses already stand for it.
  return <Text tone="danger" title={warning}>{`(${formatQuantity(-balance)})`}</Text>;
}

const statuses = vocabulary({
  active: ['Active', 'Inatumika', 'success'],
  inactive: ['Inactive', 'Haitumiki'],
  archived: ['Archived', 'Imehifadhiwa'],
});

function Status({ status }: AccountWithBalance) {
  // An account with no status, or an empty one, is shown as active.
  const { label, tone } = statuses.look(status || 'active');
  return <Badge tone={tone}>{label}</Badge>;
}

/** A phone has no room for the columns of sub-type and status: they stand under the name. */
function accountDetail({ accountCode, status, description }: AccountWithBalance) {
  if (!isPhoneLayout.value) return description;
  const isClosed = status === 'inactive' || status === 'archived';
  // The status is named only for a closed account; on a phone, no status under the name means the
  // account is in use.
  return dotted(getAccountSubType(accountCode), isClosed && statuses.label(status), description);
}

/**
 * A function rather than a constant, so the headings are worded at each render and not once when
 * the module loads.
 */
const columns = (): Column<ChartRow>[] => [
  {
    header: lang('Code', 'Namba'),
    nowrap: true,
    cell: ({ account }) => account?.accountCode,
  },
  {
    header: lang('Account Name', 'Jina la Akaunti'),
    cell: ({ account, category }) => (account ? shownAccountName(account.name) : <GroupToggle category={category} />),
    detail: ({ account }) => account && accountDetail(account),
  },
  { header: WORDS.type(), phone: 'hidden', cell: ({ account }) => account && categoryLabel(account.category) },
  {
    header: lang('Sub-Type', 'Aina Ndogo'),
    phone: 'hidden',
    cell: ({ account }) => account && getAccountSubType(account.accountCode),
  },
  { header: WORDS.balance(), align: 'end', nowrap: true, cell: (row) => <Balance {...row} /> },
  { header: WORDS.status(), phone: 'hidden', cell: ({ account }) => account && <Status {...account} /> },
];

/** A search looks into collapsed groups too. */
function chartRows(accounts: AccountWithBalance[], search: string, type: string): ChartRow[] {
  const wanted = search.trim().toLowerCase();
  // The fields are joined into one text, so an account is found by its stored name as well as the
  // shown one. An empty search matches every account, since any text includes the empty string.
  const matching = accounts.filter(({ accountCode, name, category }) =>
    [accountCode, name, shownAccountName(name), categoryLabel(category), getAccountSubType(accountCode)]
      .join(' ')
      .toLowerCase()
      .includes(wanted),
  );
  // The order of `CATEGORIES` sets the order of the groups, not the order of the snapshot.
  return CATEGORIES.filter((category) => !type || category === type).flatMap((category) => {
    const own = matching
      .filter((account) => account.category === category)
      .toSorted((first, second) => inOrder(first.accountCode, second.accountCode))
      .map((account) => ({ category, account, balance: account.balance }));
    // A category with no matching account gets no heading either; when this holds for all, the
    // table has no rows and shows its empty text.
    if (own.length === 0) return [];
    // The total is taken before collapsing, so a closed group still shows its full sum. During a
    // search it covers the matching accounts alone: of 200 and 300, finding just the first gives
    // 200.
    return [
      { category, balance: sumBy(own, (row) => row.balance) },
      ...(collapsed.value[category] && !wanted ? [] : own),
    ];
  });
}

export function View() {
  const search = useSignal('');
  const type = useSignal('');
  // The snapshot behind it is reused for 15 seconds, so most openings ask nothing of the server.
  useFresh(books);

  // Heading rows use their category as the key, as they have no account id. On a phone, the hidden
  // columns are removed before the table gets them.
  return (
    <Screen
      id="tab-coa"
      title={lang('Chart of Accounts', 'Orodha ya Akaunti')}
      mainAction={{ label: lang('Add Account', 'Ongeza Akaunti'), run: () => void openNewAccountModal() }}
    >
      <Toolbar>
        <SearchBox
          id="coaSearchFilter"
          placeholder={lang('Search by code, name, type…', 'Namba, jina au aina…')}
          value={search.value}
          onInput={(text) => (search.value = text)}
        />
        <FilterSelect
          id="coaTypeFilter"
          label={WORDS.type()}
          options={[{ value: '', label: lang('All Types', 'Aina Zote') }, ...categoryOptions()]}
          value={type.value}
          onChange={(chosen) => (type.value = chosen)}
        />
      </Toolbar>
      <Card flush>
        <Loaded resource={books} failed={lang('Could not load the accounts.', 'Imeshindwa kupakia akaunti.')}>
          {({ accounts }) => (
            <Table
              id="coaTable"
              label={lang('Chart of Accounts', 'Orodha ya Akaunti')}
              columns={columns().filter((column) => !isPhoneLayout.value || column.phone !== 'hidden')}
              rows={chartRows(accounts, search.value, type.value)}
              rowKey={({ account, category }) => account?.accountId ?? category}
              rowKind={({ account }) => !account && 'heading'}
              empty={lang('No accounts match.', 'Hakuna akaunti zinazolingana.')}
            />
          )}
        </Loaded>
      </Card>
    </Screen>
  );
}
