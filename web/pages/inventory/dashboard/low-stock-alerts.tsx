/*
 * Shows which products are at or below their reorder level, as a tile, a notice and a card of
 * alerts. The tile and the notice count distinct products from lowProductIds, while the card lists
 * the rows of lowStockAlerts, so their numbers may differ. All three ask isAllClear before they
 * say that everything is fine, because an empty list of alerts alone doesn't prove it.
 */
import { CircleCheck, TrendingDown } from 'lucide-preact';
import type { StockAlert } from '#contract/inventory/served-records.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { showSection } from '#core/page-navigation.ts';
import { Button } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { KpiCard } from '#ui/display/kpi-card.tsx';
import { Text } from '#ui/display/text.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { catalog, lowProductIds, lowStockAlerts } from '../catalog/inventory-data.ts';
import { locationName } from '../locations/stock-locations.ts';

/**
 * Share of the reorder level at or below which an alert turns from low to critical.
 */
const CRITICAL_RATIO = 0.3;
/**
 * Caps the rows drawn in the card. With 60 alerts it shows 50 and a last row, "See all 60", that
 * opens the reorder report.
 */
const MOST_LISTED = 50;

/** Not until there are products, nor while one without a reorder level has run out. */
const isAllClear = () =>
  Boolean(catalog.data?.products.length && catalog.data.stocked.every((item) => item._qtyOnHand > 0));

const reviewLowStock = () => showSection('products', { status: 'Low Stock' });

export function LowStockTile() {
  // Undefined before the low set is known and 0 when nothing is low. Both fail the test below, so
  // the caption is held back separately while the count is undefined.
  const count = lowProductIds.value?.size;
  const caption = count
    ? lang(`${counted(count, 'item')} below reorder`, `${count} chini ya kiwango`)
    : isAllClear() && lang('all items OK', 'bidhaa zote ziko sawa');
  return (
    <KpiCard
      id="kpi-lowstock"
      label={lang('Low stock', 'Stoki iliyopungua')}
      icon={TrendingDown}
      tone={count ? 'warning' : 'success'}
      value={count}
      caption={count !== undefined && caption}
      onClick={reviewLowStock}
    />
  );
}

/** A product may be low in one shop while the others hold enough. */
function heldElsewhere(low: ReadonlySet<string>): string {
  // Compares the item's total over the branches in view with its reorder level. With a level of
  // 10, a product with 2 in one shop and 30 in another totals 32 and is counted; with 2 and 5 it
  // totals 7 and is not.
  const items = catalog.data?.all.filter((item) => low.has(item.itemId) && item._qtyOnHand > item.reorderLevel) ?? [];
  const count = items.length;
  if (count === 0) return '';
  // A low product that isn't in the loaded catalogue keeps the count below low.size, so the
  // sentence gives a number and doesn't speak for them all.
  return count === low.size
    ? lang('Other locations have enough.', 'Maeneo mengine yana za kutosha.')
    : lang(`Other locations have enough of ${count}.`, `Maeneo mengine yana za kutosha za bidhaa ${count}.`);
}

export function LowStockNotice() {
  const low = lowProductIds.value;
  // Unknown is not the same as none low: without this the success notice could not be told from a
  // list still to come.
  if (!low) return null;
  const count = low.size;
  if (count === 0) {
    return isAllClear() ? (
      <Notice tone="success">
        {lang('All items are above reorder level.', 'Bidhaa zote ziko juu ya kiwango cha kuagiza.')}
      </Notice>
    ) : null;
  }
  const review = (
    <Button size="small" onClick={reviewLowStock}>
      {lang('Review low stock', 'Kagua stoki iliyopungua')}
    </Button>
  );
  return (
    <Notice tone="warning" actions={review}>
      <strong>{lang(counted(count, 'product'), `Bidhaa ${count}`)}</strong>
      {count === 1
        ? lang(' is below reorder level. ', ' iko chini ya kiwango cha kuagiza. ')
        : lang(' are below reorder level. ', ' ziko chini ya kiwango cha kuagiza. ')}
      {heldElsewhere(low)}
    </Notice>
  );
}

function AlertRow({ alert }: { alert: StockAlert }) {
  const { itemName, quantityOnHand, reorderLevel } = alert;
  // A missing or zero level counts as critical and is tested first, which also avoids dividing by
  // zero. With a level of 10, a quantity of 3 is critical and 4 is only low.
  const isCritical = !reorderLevel || quantityOnHand / reorderLevel <= CRITICAL_RATIO;
  const trailing = (
    <>
      <Text figure>{`${formatQuantity(quantityOnHand)} / ${formatQuantity(reorderLevel)}`}</Text>
      <Badge tone={isCritical ? 'danger' : 'warning'}>
        {isCritical ? lang('Critical', 'Hatari') : lang('Low', 'Chini')}
      </Badge>
    </>
  );
  return <Item title={itemName || lang('Unknown', 'Haijulikani')} detail={locationName(alert)} trailing={trailing} />;
}

/**
 * Chooses the wording for an empty list of alerts. The order matters: a catalogue without products
 * is named first, and one not yet loaded, or with something run out, gets the neutral text. Only
 * then is the success message left.
 */
function NoAlerts() {
  if (catalog.data?.products.length === 0)
    return <EmptyState compact>{lang('No items yet.', 'Bado hakuna bidhaa.')}</EmptyState>;
  if (!isAllClear()) return <EmptyState compact>{lang('No alerts', 'Hakuna tahadhari')}</EmptyState>;
  return (
    <EmptyState compact icon={CircleCheck} tone="success">
      {lang('No alerts -- all items above reorder level', 'Hakuna tahadhari: bidhaa zote ziko juu ya kiwango')}
    </EmptyState>
  );
}

export function LowStockCard() {
  return (
    <Card id="inv-alerts-list" title={lang('Stock alerts', 'Tahadhari za stoki')} flush>
      <Loaded resource={lowStockAlerts}>
        {(alerts) =>
          alerts.length === 0 ? (
            <NoAlerts />
          ) : (
            <ItemList>
              {alerts.slice(0, MOST_LISTED).map((alert) => (
                <AlertRow alert={alert} />
              ))}
              {alerts.length > MOST_LISTED && (
                <Item
                  title={lang(`See all ${alerts.length}`, `Ona zote ${alerts.length}`)}
                  onClick={() => showSection('invrpt:reorder')}
                />
              )}
            </ItemList>
          )
        }
      </Loaded>
    </Card>
  );
}
