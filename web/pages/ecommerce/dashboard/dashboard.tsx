/*
 * Draws the store's home screen: a suggested next step, four key figures, order charts, recent
 * orders and top products. The figures are worked out in the browser from the same order, product
 * and customer lists that other screens use. Each figure waits for its own resource, while the
 * charts and tables below wait for the orders alone.
 */
import { Banknote, Package, Percent, ShoppingCart } from 'lucide-preact';
import { today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { showSection } from '#core/page-navigation.ts';
import { joined } from '#core/requests/joined.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { ScreenNextStep } from '#ui/feedback/next-step.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { Table } from '#ui/table/table.tsx';
import { customers } from '../customers/customer-data.ts';
import { noOrders, orderColumns, orders } from '../orders/order-data.ts';
import { products } from '../products/product-data.ts';
import { storeHeading } from '../setup/store-heading.tsx';
import { storeSetup } from '../store-data.ts';
import { STORE_WORDS } from '../store-words.ts';
import { nextStep } from './home-figures.ts';
import { OrderCharts } from './order-charts.tsx';
import { conversionRate, monthlySeries, revenueOf, stands } from './store-figures.ts';
import { ROWS_SHOWN, TopProducts } from './top-products.tsx';

/**
 * Needs both lists, so the two are joined into one resource for the card. The function reads the
 * lists directly, and one without data counts as no orders or no customers. The customer list may
 * hold rows borrowed from another module, and these are counted as well.
 */
const conversion = joined([orders, customers], () => conversionRate(orders.data ?? [], customers.data?.length ?? 0));

/**
 * Revenue and the order count come from the same rows but by different rules: revenueOf adds up
 * the money, while the count keeps the orders that pass stands. Both small charts come from
 * monthlySeries, which is given today's date. The order and product cards also lead to their
 * sections.
 */
function Figures() {
  return (
    <KpiStrip>
      <LoadedKpi
        label={lang('Revenue', 'Mapato')}
        caption={lang('Paid orders', 'Oda zilizolipwa')}
        icon={Banknote}
        tone="success"
        resource={orders}
        figures={(rows) => ({ value: formatMoney(revenueOf(rows)), series: monthlySeries(rows, today()).revenue })}
      />
      <LoadedKpi
        label={STORE_WORDS.orders()}
        icon={ShoppingCart}
        tone="info"
        onClick={() => showSection('orders')}
        resource={orders}
        figures={(rows) => ({
          value: formatNumber(rows.filter(stands).length),
          series: monthlySeries(rows, today()).counts,
        })}
      />
      <LoadedKpi
        label={STORE_WORDS.products()}
        icon={Package}
        tone="info"
        onClick={() => showSection('products')}
        resource={products}
        figures={(rows) => ({ value: formatNumber(rows.length) })}
      />
      <LoadedKpi
        label={lang('Conversion Rate', 'Kiwango cha Ununuzi')}
        caption={lang('Customers who have ordered', 'Wateja walioagiza')}
        icon={Percent}
        tone="highlight"
        resource={conversion}
        figures={(value) => ({ value })}
      />
    </KpiStrip>
  );
}

/**
 * The store's name is read through optional steps, so the screen can be drawn without it while the
 * setup is still missing. Recent orders are the first ROWS_SHOWN rows in the order the list has
 * them; nothing is sorted here, so the list itself must put the newest first.
 */
export function View() {
  // Orders feed the revenue, the count, the conversion rate, the charts and the recent table, so
  // most of the screen depends on this list.
  useFresh(orders);
  // Customers are needed here only for the conversion rate, which divides its result between two
  // lists and so needs both up to date.
  useFresh(customers);
  return (
    <Screen
      id="tab-dashboard"
      title={WORDS.dashboard()}
      description={storeSetup.data?.store?.store_name}
      {...storeHeading()}
    >
      <ScreenNextStep step={nextStep()} />
      <Figures />
      <Loaded resource={orders}>
        {(rows) => (
          <>
            <OrderCharts orders={rows} />
            <Grid columns="main-side" align="start">
              <Card flush title={lang('Recent Orders', 'Oda za Karibuni')}>
                <Table cards rows={rows.slice(0, ROWS_SHOWN)} columns={orderColumns()} empty={noOrders()} />
              </Card>
              <TopProducts />
            </Grid>
          </>
        )}
      </Loaded>
    </Screen>
  );
}
