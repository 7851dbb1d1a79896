/*
 * Draws the stock health card: four figures above a table of the items most in need of restocking.
 * Balances are merged by branch and grouped by health, and the out and low groups then feed the
 * table. The counts cover whole groups, while the table is cut to a fixed number of rows. Sales
 * serve only to show how much of each listed item its branch has sold.
 */
import type { StockBalance } from '#contract/inventory/stock.ts';
import { sumBy } from '#contract/money.ts';
import type { PosSale } from '#contract/pos/pos-records.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { badgeColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { branchName, itemRate } from '../report/pos-data.ts';
import { isCompleted } from '../report/takings.ts';
import { branchBalances, healthOf, recommendedAction } from './health-rules.ts';

const MOST_PRIORITIES = 20;

/**
 * Meant for rows that are out or low, since whatever is not out gets a warning here. A low row
 * without a reorder level asks for a review, as only the general threshold has marked it.
 */
function priorityLook(balance: StockBalance): BadgeLook {
  if (healthOf(balance) === 'out') return { label: lang('Out of stock', 'Imeisha'), tone: 'danger' };
  return {
    label: balance.reorderLevel ? lang('Low stock', 'Imepungua') : lang('Review stock', 'Kagua stoki'),
    tone: 'warning',
  };
}

/**
 * Counts completed sales of the whole branch and ignores the balance's warehouse, which matches
 * rows merged by branch. Two lines of 3 and 4 for the item give 7, and lines for other products
 * add 0. It goes through all the sales again for each row shown.
 */
function quantitySold(sales: readonly PosSale[], { itemId, branchId }: StockBalance): number {
  const lines = sales.filter((sale) => isCompleted(sale) && sale.branchId === branchId).flatMap((sale) => sale.lines);
  return sumBy(lines, (line) => (line.productId === itemId ? line.quantity : 0));
}

export function InventoryHealth({ balances, sales }: { balances: StockBalance[]; sales: readonly PosSale[] }) {
  // A group with no members is absent from the result, so each needs its empty default before its
  // length is read.
  const { out = [], low = [], good = [] } = Object.groupBy(branchBalances(balances), healthOf);
  // Lowest quantity first, so -2 comes before 0 and 0 before 3. Items that are out therefore stay
  // ahead of low ones, and are the last to be lost when the list is cut.
  const priorities = [...out, ...low]
    .toSorted((first, second) => first.quantityOnHand - second.quantityOnHand)
    .slice(0, MOST_PRIORITIES);
  // The table is empty for two different reasons: balances exist and none is out or low, or there
  // are no balances at all. The stock value below also reads these unmerged balances, because a
  // merged row carries the value of its first place only.
  const empty =
    balances.length > 0
      ? lang(
          'All tracked inventory is above its reorder level.',
          'Stoki yote inayofuatiliwa iko juu ya kiwango cha kuagiza.',
        )
      : lang('No inventory balances are available for this branch scope.', 'Hakuna salio la stoki kwa matawi haya.');

  return (
    <Card title={lang('Inventory health', 'Hali ya stoki')}>
      <KpiStrip compact>
        <KpiCard id="healthOut" label={lang('Out of stock', 'Zilizoisha')} tone="danger" value={out.length} />
        <KpiCard id="healthLow" label={lang('Low stock', 'Zilizopungua')} tone="warning" value={low.length} />
        <KpiCard id="healthGood" label={lang('Healthy', 'Zinatosha')} tone="success" value={good.length} />
        <KpiCard
          id="healthValue"
          label={lang('Stock value', 'Thamani ya stoki')}
          value={formatMoney(sumBy(balances, (row) => row.inventoryValue * itemRate(row)))}
        />
      </KpiStrip>
      <Table<StockBalance>
        id="healthRows"
        cards
        rows={priorities}
        empty={empty}
        columns={[
          badgeColumn(lang('Priority', 'Kipaumbele'), priorityLook),
          textColumn(WORDS.product(), (row) => row.itemName || WORDS.item(), {
            strong: true,
            phone: 'title',
            detail: (row) => row.sku || lang('No SKU', 'Bila namba'),
          }),
          textColumn(WORDS.branch(), (row) => branchName(row.branchId)),
          textColumn(
            lang('On hand', 'Iliyopo'),
            (row) => `${formatQuantity(row.quantityOnHand)} ${row.unitOfMeasure ?? ''}`,
            { align: 'end', nowrap: true },
          ),
          numberColumn(lang('Qty sold', 'Zilizouzwa'), (row) => quantitySold(sales, row)),
          textColumn(
            lang('Reorder level', 'Kiwango cha kuagiza'),
            (row) => row.reorderLevel || lang('Not set', 'Hakijawekwa'),
            { align: 'end' },
          ),
          textColumn(lang('Recommended action', 'Hatua inayoshauriwa'), recommendedAction),
        ]}
      />
    </Card>
  );
}
