/*
 * Draws the inventory dashboard: figures across the top, notices under them, then the stock alerts
 * beside a table of value by category. The tiles built here read the shared catalogue directly,
 * while the table gets its goods through Loaded. The low stock and expiry parts read their own
 * shared data, so they take no props and can show or hide without View knowing. Clicking a tile
 * built here opens a section, already filtered where the figure is about one status.
 */
import { Coins, Package, PackageX, SlidersHorizontal } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { runPageAction, showSection } from '#core/page-navigation.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { BranchFilter } from '../catalog/branch-filter.tsx';
import { catalog } from '../catalog/inventory-data.ts';
import { totalStockValue } from '../catalog/item-money.ts';
import type { StockItem } from '../catalog/stock-item.ts';
import { ExpiryNotice, ExpiryTile } from './expiry-alerts.tsx';
import { LowStockCard, LowStockNotice, LowStockTile } from './low-stock-alerts.tsx';

/**
 * Totals go through totalStockValue, which restates each item in shillings, so a category that
 * mixes currencies still adds up and the sort compares like with like.
 */
function CategoryValues({ items }: { items: StockItem[] }) {
  // The heading itself is the group key. Items with an empty category share the translated
  // fallback, and an item whose category is spelled just like that fallback lands in the same row.
  const rows = [...Map.groupBy(items, (item) => item.category || lang('Uncategorized', 'Bila kundi'))]
    .map(([name, members]) => ({ name, count: members.length, value: totalStockValue(members) }))
    .toSorted((first, second) => second.value - first.value);
  return (
    <Table<(typeof rows)[number]>
      rows={rows}
      empty={lang(
        'Add your first item to see what your stock is worth.',
        'Ongeza bidhaa ya kwanza uone thamani ya stoki yako.',
      )}
      columns={[
        textColumn(WORDS.category(), (row) => row.name, { strong: true }),
        numberColumn(lang('Products', 'Bidhaa'), (row) => row.count),
        amountColumn(lang('Value', 'Thamani'), (row) => row.value),
      ]}
    />
  );
}

export function View() {
  // Undefined until the catalogue has data. The tiles below pass that on through "items &&", so an
  // unknown figure is not shown as zero. Value and the out-of-stock count use the stocked list,
  // because a service holds no quantity and would otherwise count as run out.
  const items = catalog.data;
  return (
    <Screen
      title={lang('Inventory', 'Stoki')}
      mainAction={{ label: lang('Add Item', 'Ongeza Bidhaa'), run: () => runPageAction('add-product') }}
      moreActions={[
        {
          label: lang('Adjust Stock', 'Rekebisha Stoki'),
          icon: SlidersHorizontal,
          run: () => runPageAction('openAdjustStockModal'),
        },
      ]}
      controls={<BranchFilter />}
    >
      <div class="vxmh-repeat">
        <KpiStrip>
          <KpiCard
            label={lang('Stock value', 'Thamani ya stoki')}
            icon={Coins}
            tone="success"
            value={items && formatMoney(totalStockValue(items.stocked))}
            caption={lang('at average cost', 'kwa gharama ya wastani')}
            onClick={() => showSection('valuation')}
          />
          <KpiCard
            label={lang('Products', 'Bidhaa')}
            icon={Package}
            value={items && formatNumber(items.products.length)}
            caption={lang('goods and services', 'bidhaa na huduma')}
            onClick={() => showSection('products')}
          />
          <LowStockTile />
          <KpiCard
            label={lang('Out of stock', 'Zilizoisha')}
            icon={PackageX}
            tone="danger"
            value={items && formatNumber(items.stocked.filter((item) => item._qtyOnHand <= 0).length)}
            caption={lang('none left to sell', 'hakuna cha kuuza')}
            onClick={() => showSection('products', { status: 'Out of Stock' })}
          />
          <ExpiryTile />
        </KpiStrip>
      </div>
      <ExpiryNotice />
      <LowStockNotice />
      <Grid align="start">
        <LowStockCard />
        <Card title={lang('Value by category', 'Thamani kwa kundi')} flush>
          <Loaded resource={catalog}>{({ stocked }) => <CategoryValues items={stocked} />}</Loaded>
        </Card>
      </Grid>
    </Screen>
  );
}
