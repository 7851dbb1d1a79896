import { UserPlus } from 'lucide-preact';
import type { HostingStats } from '#contract/hosting/records.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { showSection } from '#core/page-navigation.ts';
import { formatCalendarDate, formatMonth, formatTime } from '#core/time/dates.ts';
import { LineChart } from '#ui/charts/line-chart.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { syncAction } from '../catalog/catalog.ts';
import { ConnectedScreen } from '../frame/connected-screen.tsx';
import { refreshAction } from '../frame/connector.ts';
import { openNewClientForm, openNewOrderModal } from '../frame/openers.ts';
import { stats, useNewerSnapshot } from './stats.ts';

function freshness({ computedAt, refreshing }: HostingStats = {}): string {
  if (!computedAt) return refreshing ? lang('Refreshing…', 'Inasasisha…') : '';
  return dotted(
    `${lang('Updated', 'Imesasishwa')} ${formatTime(computedAt)}`,
    refreshing && lang('refreshing…', 'inasasisha…'),
  );
}

function Figures({ series, months = [], renewals = [], ...sums }: HostingStats) {
  const revenue = lang('Revenue', 'Mapato');
  return (
    <>
      <div id="dashKpis" class="vxmh-repeat">
        <KpiStrip>
          <KpiCard
            label={lang('Revenue this month', 'Mapato mwezi huu')}
            value={formatMoney(sums.revenueMtd)}
            series={series?.main}
            tone="success"
            caption={`${lang('YTD', 'Mwaka huu')} ${formatMoney(sums.revenueYtd)}`}
          />
          <KpiCard
            label={lang('Pending invoices', 'Ankara zinazosubiri')}
            value={formatNumber(sums.pendingInvoices)}
            series={series?.invoices}
            tone="warning"
            caption={`${lang('Unpaid balance', 'Salio lisilolipwa')} ${formatMoney(sums.unpaidBalance)}`}
            onClick={() => showSection('invoices')}
          />
          <KpiCard
            label={lang('Active clients', 'Wateja hai')}
            value={formatNumber(sums.activeClients)}
            series={series?.clients}
            onClick={() => showSection('clients')}
          />
          <KpiCard
            label={lang('Renewals (30d)', 'Upyaji (siku 30)')}
            value={formatNumber(renewals.length)}
            onClick={() => showSection('renewals')}
          />
        </KpiStrip>
      </div>
      <Grid columns="main-side">
        <Card title={lang('Revenue by month', 'Mapato kwa mwezi')}>
          <LineChart
            label={revenue}
            labels={months.map((month) => formatMonth(`${month}-01`, 'short'))}
            series={[{ name: revenue, values: series?.main ?? [] }]}
            format={formatMoney}
          />
        </Card>
        <Card title={lang('Upcoming Renewals', 'Upyaji Unaokuja')}>
          <ShortList
            most={5}
            empty={lang('Nothing renews in the next 30 days.', 'Hakuna upyaji ndani ya siku 30 zijazo.')}
          >
            {renewals.map((renewal) => (
              <Item
                key={renewal.kind + renewal.id}
                title={renewal.name}
                detail={formatCalendarDate(renewal.dueDate)}
                trailing={formatMoney(renewal.amount, renewal.currencyCode)}
              />
            ))}
          </ShortList>
        </Card>
      </Grid>
    </>
  );
}

export function View() {
  useNewerSnapshot();
  return (
    <ConnectedScreen
      id="tab-dashboard"
      title={WORDS.dashboard()}
      description={freshness(stats.data)}
      mainAction={{ label: lang('New Order', 'Oda Mpya'), run: openNewOrderModal }}
      moreActions={[
        { label: lang('New Client', 'Mteja Mpya'), icon: UserPlus, run: openNewClientForm },
        syncAction(),
        refreshAction(stats.refresh),
      ]}
    >
      <Loaded resource={stats} failed={lang('Failed to load dashboard stats', 'Imeshindwa kupakia takwimu')}>
        {(snapshot) => <Figures {...snapshot} />}
      </Loaded>
    </ConnectedScreen>
  );
}
