/*
 * Shows the sales section as two tabs, the customer list and the sales reports. The open tab is
 * kept in the section query and not in component state: a click on a tab calls `showSection`, and
 * the next render reads the choice back. The reports draw on the shared `orders`, `customers` and
 * `products` resources, and each card takes its rows through its own loading wrapper.
 */
import { Banknote, Users } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { sectionQuery, showSection } from '#core/page-navigation.ts';
import { useFresh } from '#core/requests/resource.ts';
import { Card } from '#ui/display/card.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { customers } from '../customers/customer-data.ts';
import { CustomerList } from '../customers/customer-list.tsx';
import { noOrders, orders } from '../orders/order-data.ts';
import { STORE_WORDS } from '../store-words.ts';
import { revenueOf } from './store-figures.ts';
import { ROWS_SHOWN, TopProducts } from './top-products.tsx';

/**
 * Revenue and the recent orders come from the same `orders` resource, so they agree with each
 * other. The recent orders are the first five rows as the resource holds them, with no sorting
 * here. `TopProducts` keeps its own data fresh, which is why products are not mentioned in this
 * component.
 */
function SalesReports() {
  useFresh(orders);
  return (
    <>
      <KpiStrip>
        <LoadedKpi
          label={lang('Revenue', 'Mapato')}
          icon={Banknote}
          tone="success"
          resource={orders}
          figures={(rows) => ({ value: formatMoney(revenueOf(rows)) })}
        />
        <LoadedKpi
          label={STORE_WORDS.customers()}
          icon={Users}
          tone="info"
          resource={customers}
          figures={(rows) => ({ value: formatNumber(rows.length) })}
        />
      </KpiStrip>
      <Grid>
        <Card title={lang('Recent Orders', 'Oda za Karibuni')}>
          <Loaded resource={orders}>
            {(rows) => (
              <ShortList most={ROWS_SHOWN} empty={noOrders()}>
                {rows.slice(0, ROWS_SHOWN).map((order) => (
                  <Item
                    key={order.id}
                    title={order.orderNumber}
                    detail={order.customerName || '—'}
                    trailing={formatMoney(order.total)}
                  />
                ))}
              </ShortList>
            )}
          </Loaded>
        </Card>
        <TopProducts />
      </Grid>
    </>
  );
}

export function View() {
  // Any value of `sub` other than 'reports', a missing one included, opens the customers, so an
  // unknown query still shows a tab.
  const shown = sectionQuery.value.get('sub') === 'reports' ? 'reports' : 'customers';
  return (
    <Screen id="tab-sales" title={STORE_WORDS.sales()}>
      <Tabs
        label={STORE_WORDS.sales()}
        value={shown}
        onChange={(sub) => showSection('sales', { sub })}
        options={[
          { value: 'customers', label: STORE_WORDS.customers() },
          { value: 'reports', label: lang('Sales Reports', 'Ripoti za Mauzo') },
        ]}
      />
      {shown === 'reports' ? <SalesReports /> : <CustomerList />}
    </Screen>
  );
}
