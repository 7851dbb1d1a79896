/*
 * Draws the sales report: key figures, a table of sales by month, and two charts. `salesByMonth`
 * groups the contracts, and each column then works out its figure from the contracts of its month.
 * Nothing is stored between drawings.
 */
import { pos } from '#contract/fleet/sales/sales-rules.ts';
import { inOrder } from '#contract/in-order.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMonth } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { Grid } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { DerivedList } from '../register/derived-list.tsx';
import { Kpis } from '../register/panels.tsx';
import { rowsOf } from '../register/records.ts';
import { TRADE } from '../register/trade-words.ts';
import { salesCards } from './sales-cards.ts';
import { ArrearsAging, CollectedByMonth } from './sales-charts.tsx';
import { salesArrears, salesOutstanding } from './sales-figures.ts';

/**
 * Taken from what `salesByMonth` returns, so the columns are checked against the real shape of a
 * row.
 */
type Month = ReturnType<typeof salesByMonth>[number];

function salesByMonth() {
  const sold = rowsOf('sales_agreement').filter(({ status }) => status !== 'cancelled');
  // The first seven characters of the date are the month: 2025-03-14 falls under 2025-03. A sale
  // without a handover date is placed by the date it was created.
  const months = Map.groupBy(sold, ({ handoverDate, createdAt = '' }) => (handoverDate ?? createdAt).slice(0, 7));
  // The two are compared in reverse, which puts the newest month on top.
  return Array.from(months, ([month, sales]) => ({ month, sales })).toSorted((one, other) =>
    inOrder(other.month, one.month),
  );
}

/**
 * Units, prices and paid sums cover every sale not cancelled, but balance and arrears count only
 * live contracts. Price less paid therefore need not equal the balance shown.
 */
export function View() {
  return (
    <Screen title={lang('Sales reports', 'Ripoti za mauzo')}>
      <Kpis cards={salesCards()} />
      <DerivedList<Month>
        heading={lang('Sales by month of handover', 'Mauzo kwa mwezi wa makabidhiano')}
        from={['sales_agreement']}
        rows={salesByMonth}
        rowKey={({ month }) => month}
        search={false}
        columns={[
          {
            ...textColumn<Month>(WORDS.month(), ({ month }) => month),
            // The month is completed to a full date for formatting, while the column's value stays
            // 2025-03.
            cell: ({ month }) => formatMonth(`${month}-01`),
          },
          numberColumn(lang('Units', 'Vyombo'), ({ sales }) => sales.length, { total: true }),
          amountColumn(TRADE.cashPrice(), ({ sales }) => sumBy(sales, (sale) => sale.cashPrice), { total: true }),
          amountColumn(TRADE.contractPrice(), ({ sales }) => sumBy(sales, (sale) => sale.contractPrice), {
            total: true,
          }),
          amountColumn(TRADE.paid(), ({ sales }) => sumBy(sales, (sale) => pos(sale).totalPaid), { total: true }),
          amountColumn(WORDS.balance(), ({ sales }) => salesOutstanding(sales), { total: true }),
          amountColumn(TRADE.arrears(), ({ sales }) => salesArrears(sales), { total: true }),
        ]}
      />
      <Grid>
        <CollectedByMonth />
        <ArrearsAging />
      </Grid>
    </Screen>
  );
}
