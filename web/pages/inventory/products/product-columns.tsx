/*
 * Defines the columns of the product table, each of which works out its figure from the item on
 * its row. Only the sold quantities come from outside the item, as a map by item id. Columns about
 * stock give undefined for items that hold none, which keeps "doesn't apply" apart from a real
 * zero. Money columns share one option that takes the currency from the row.
 */
import { holdsStock } from '#contract/inventory/item-kind.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { amountColumn, numberColumn, textColumn, type Column } from '#ui/table/columns.tsx';
import { statusLook } from '../catalog/status-look.ts';
import { stockStatus, unitCost, type StockItem } from '../catalog/stock-item.ts';
import { expiryStatus } from './product-filters.ts';

/**
 * The currency is looked up for each row, since items in one list can be priced in different
 * currencies.
 */
export const inOwnCurrency = { currency: (item: StockItem) => item.currencyCode };

/**
 * Profit on one unit in the item's own currency: a price of 1,500 and a unit cost of 1,200 give
 * 300.
 */
const profit = (item: StockItem) => item.sellingPrice - unitCost(item);

/**
 * An item has its stock status and perhaps an expiry status, so one that is low and about to
 * expire gets two badges.
 */
function StatusBadges({ item }: { item: StockItem }) {
  const looks = [stockStatus(item), expiryStatus(item)].filter((status) => status !== undefined).map(statusLook);
  return (
    <Stack gap="tight" align="start">
      {looks.map(({ label, tone }) => (
        <Badge tone={tone}>{label}</Badge>
      ))}
    </Stack>
  );
}

/**
 * A cost of 0 becomes undefined, so the column gets no amount rather than a zero.
 */
export function costColumn(): Column<StockItem> {
  return amountColumn(lang('COGS', 'Gharama'), (item) => unitCost(item) || undefined, {
    ...inOwnCurrency,
    phone: 'hidden',
  });
}

/** Without `sold`, which is still loading or has failed, that column shows dashes. */
export function productColumns(sold: Record<string, number> | undefined): Column<StockItem>[] {
  return [
    textColumn(WORDS.product(), (item) => item.name, { strong: true }),
    textColumn(WORDS.category(), (item) => item.category, { phone: 'hidden' }),
    {
      ...numberColumn(lang('Stock', 'Stoki'), (item: StockItem) => (holdsStock(item) ? item._qtyOnHand : undefined)),
      // Replaces only the displayed text, to add the unit; the column's value stays the bare
      // number.
      cell: (item) => (holdsStock(item) ? `${formatQuantity(item._qtyOnHand)} ${item.unitOfMeasure ?? ''}` : '—'),
    },
    numberColumn(lang('Sold', 'Zilizouzwa'), (item) =>
      sold && holdsStock(item) ? (sold[item.itemId] ?? 0) : undefined,
    ),
    amountColumn(
      lang('Stock Value', 'Thamani ya Stoki'),
      (item) => (holdsStock(item) ? item._invValue : undefined),
      inOwnCurrency,
    ),
    {
      header: WORDS.status(),
      phone: 'status',
      value: stockStatus,
      cell: (item) => <StatusBadges item={item} />,
      isStateless: true,
    },
    costColumn(),
    amountColumn(lang('Sale price', 'Bei ya kuuza'), (item) => item.sellingPrice, inOwnCurrency),
    amountColumn(lang('Profit', 'Faida'), profit, {
      ...inOwnCurrency,
      // Breaking even, a profit of exactly 0, counts as success.
      tone: (item) => (profit(item) < 0 ? 'danger' : 'success'),
    }),
  ];
}
