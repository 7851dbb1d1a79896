/*
 * Recognises an expense that paid for stock goods and, once it is recorded, offers a way to the
 * stock adjustment form with the sum and day filled in.
 */
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { lang } from '#core/language.ts';
import { moduleLink } from '#core/page-navigation.ts';
import { createResource } from '#core/requests/resource.ts';
import { hasAppAccess } from '#core/session/landing/access.ts';
import { readItemPage } from '#features/item-catalogue/read-items.ts';
import { askAndGoTo } from '#shell/links/leaving.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { type ExpenseValues, expenseTotal } from './expense-values.ts';

const LONG_ENOUGH_TO_CHOOSE_MS = 15_000;

/**
 * A single item is enough to tell whether the business keeps items at all.
 */
const oneItem = createResource(() => readItemPage({ limit: 1 }));

/** Whether this pays for goods of which the member keeps the stock: an expense brings none in. */
export function buysGoods({ accountCode }: ExpenseValues): boolean {
  // While `oneItem` has no data the answer is false, so neither the hint nor the offer appears.
  return accountCode === ACCOUNT.costOfSales && hasAppAccess('inventory') && Boolean(oneItem.data?.items.length);
}

export function offerToAddGoods(values: ExpenseValues): void {
  // Converted at the expense's own rate: 100 at a rate of 2,500 is passed on as 250,000. A missing
  // total becomes 0.
  const spent = (expenseTotal(values) ?? 0) * values.exchangeRate;
  const query = { action: 'openAdjustStockModal', spent, day: values.issueDate };
  toast(
    lang(
      'Expense recorded. Now add the goods to the stock.',
      'Matumizi yamerekodiwa. Sasa ongeza bidhaa kwenye stoki.',
    ),
    'success',
    {
      duration: LONG_ENOUGH_TO_CHOOSE_MS,
      action: { label: lang('Add stock', 'Ongeza stoki'), run: () => askAndGoTo(moduleLink('inventory', query)) },
    },
  );
}
