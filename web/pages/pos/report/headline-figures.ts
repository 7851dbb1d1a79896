/*
 * Turns the dashboard's data into the headline cards that the page and the PDF share. figuresOf
 * works out an amount and a caption for each card id, leaning on the drawer and profit sums of the
 * takings, and headlineFigures joins them to the labels, icons and tones. Amounts stay plain
 * numbers until that last step, where they are formatted.
 */
import { Banknote, HandCoins, Receipt, ShoppingCart, TrendingUp, Wallet } from 'lucide-preact';
import { sumBy } from '#contract/money.ts';
import { percentOf } from '#contract/numbers.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import type { KpiCardProps } from '#ui/display/kpi-card.tsx';
import { itemRate, type Dashboard } from './pos-data.ts';
import { drawerFlow, grossProfit, inventoryCostLookup, isCompleted } from './takings.ts';

type Figure = [amount: number, caption: string];

/**
 * The margin is the profit's share of revenue without VAT. Sales of 11,800 with 1,800 VAT and
 * goods costing 6,000 give a revenue of 10,000, a profit of 4,000 and so a margin of 40%.
 */
function profitFigure({ sales, balances, packages }: Dashboard): Figure {
  // An item whose cost is not found counts as costing 0, so its whole price without VAT goes into
  // the profit.
  const { revenue, vat, profit } = grossProfit(sales, inventoryCostLookup(balances, itemRate, packages));
  const margin = `${formatNumber(percentOf(profit, revenue), 1)}%`;
  const caption = vat
    ? lang(`${margin} after VAT and cost of goods`, `${margin} baada ya VAT na gharama ya bidhaa`)
    : lang(`${margin} after cost of goods`, `${margin} baada ya gharama ya bidhaa`);
  return [profit, caption];
}

/**
 * drawerFlow splits one net sum in two, so fromEarlier is above zero only when total is 0. Takings
 * of 10,000 against cash expenses of 12,000 give a total of 0 and 2,000 from earlier cash, which
 * the caption then explains.
 */
function cashFigure({ total, fromEarlier, nonCash }: ReturnType<typeof drawerFlow>): Figure {
  const [earlier, otherMeans] = [formatMoney(fromEarlier), formatMoney(nonCash)];
  if (fromEarlier > 0)
    return [total, lang(`${earlier} was paid from earlier cash`, `${earlier} zililipwa kwa fedha za awali`)];
  return [total, lang(`${otherMeans} came by other means`, `${otherMeans} zilikuja kwa njia nyingine`)];
}

function figuresOf(data: Dashboard): Record<string, Figure> {
  const completed = data.sales.filter(isCompleted);
  // VAT is still in this sum, so the revenue card can stand higher than the revenue that the
  // margin is reckoned from.
  const revenue = sumBy(completed, (sale) => sale.totalAmount);
  const unpaid = completed.filter((sale) => sale.outstandingAmount > 0);
  const drawer = drawerFlow(data);
  const [fromDebts, inCash] = [formatMoney(drawer.debtCollected), formatMoney(drawer.cashExpenses)];
  // The card's amount covers approved expenses of any payment method; its caption tells how much
  // of that was cash.
  const approved = data.expenses.filter(({ status }) => status === 'approved');
  return {
    kpiRevenue: [revenue, lang(`Sales: ${completed.length}`, `Mauzo: ${completed.length}`)],
    kpiProfit: profitFigure(data),
    kpiNetCash: cashFigure(drawer),
    kpiCash: [drawer.paidAtSale + drawer.debtCollected, lang(`${fromDebts} from debts`, `${fromDebts} kutoka madeni`)],
    kpiDebt: [
      sumBy(unpaid, (sale) => sale.outstandingAmount),
      lang(`Unpaid sales: ${unpaid.length}`, `Mauzo yasiyolipwa: ${unpaid.length}`),
    ],
    kpiExpenses: [sumBy(approved, ({ amount }) => amount), lang(`${inCash} in cash`, `${inCash} taslimu`)],
  };
}

/** Without data the cards have no value, so that none reads as zero. */
export function headlineFigures(data: Dashboard | undefined): (KpiCardProps & { id: string })[] {
  const figures = data && figuresOf(data);
  const cards = [
    { id: 'kpiRevenue', label: lang('Revenue', 'Mapato'), icon: ShoppingCart, tone: 'success' },
    { id: 'kpiProfit', label: lang('Profit', 'Faida'), icon: TrendingUp, tone: 'highlight' },
    { id: 'kpiNetCash', label: lang('Cash on hand', 'Fedha taslimu'), icon: Wallet, tone: 'success' },
    { id: 'kpiCash', label: lang('Collected', 'Zilizokusanywa'), icon: Banknote, tone: 'info' },
    { id: 'kpiDebt', label: lang('Customer debt', 'Madeni ya wateja'), icon: HandCoins, tone: 'warning' },
    { id: 'kpiExpenses', label: lang('Expenses', 'Matumizi'), icon: Receipt, tone: 'danger' },
  ] as const;
  return cards.map((card) => {
    // The ids above must match the keys of figuresOf. Its keys are typed as plain strings, so a
    // misspelt one would compile and leave its card without a value.
    const figure = figures?.[card.id];
    // The test is on the pair and not on its amount, so a true zero is still shown as money.
    return { ...card, value: figure && formatMoney(figure[0]), caption: figure?.[1] };
  });
}
