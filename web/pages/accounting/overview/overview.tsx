/*
 * Lays out the accounting overview: KPI cards first, then the cash notice, the charts and the
 * tables. `View` passes no data down; the cards read the shared resources themselves.
 */
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { NegativeCashNotice } from '../cash-accounts/negative-cash.tsx';
import { ExpenseBreakdownCard, ResultsCard } from './overview-charts.tsx';
import { OverviewKpis } from './overview-kpis.tsx';
import { AccountBalances, RecentTransactions } from './overview-panels.tsx';

export function View() {
  return (
    <Stack id="tab-overview">
      <div class="vxmh-repeat">
        <OverviewKpis />
      </div>
      <NegativeCashNotice />
      <Grid>
        <ResultsCard />
        <ExpenseBreakdownCard />
      </Grid>
      <Grid columns="main-side" align="start">
        <RecentTransactions />
        <AccountBalances />
      </Grid>
    </Stack>
  );
}
