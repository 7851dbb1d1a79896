import { useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { CashFlowCard } from './cash-flow-card.tsx';
import { DownloadsPanel, type DownloadProps } from './downloads-panel.tsx';
import { ExecutivePanel, FinancialPanel } from './finance-panels.tsx';
import { KpiCards } from './kpi-cards.tsx';
import { OperationsPanel } from './operations-panel.tsx';
import { RecentActivityCard, RecentInvoicesCard } from './recent-cards.tsx';
import { TopCustomersCard } from './top-customers-card.tsx';
import { WealthCard } from './wealth-card.tsx';
import './business-overview.css';

const PANELS = {
  executive: ExecutivePanel,
  financial: FinancialPanel,
  operations: OperationsPanel,
  export: DownloadsPanel,
};

function Analytics(props: DownloadProps) {
  const [tab, setTab] = useState<keyof typeof PANELS>('executive');
  const Panel = PANELS[tab];
  return (
    <>
      <Tabs
        label={lang('Analytics', 'Uchambuzi')}
        value={tab}
        onChange={setTab}
        options={[
          { value: 'executive', label: lang('Executive', 'Uongozi') },
          { value: 'financial', label: lang('Financial', 'Fedha') },
          { value: 'operations', label: lang('Operations', 'Uendeshaji') },
          { value: 'export', label: WORDS.export() },
        ]}
      />
      <Panel {...props} />
    </>
  );
}

/** The dashboard's cards. Each draws its own source, so one that fails leaves the others standing. */
export function BusinessOverview({ sources, onDownload }: DownloadProps) {
  return (
    <Stack>
      <KpiCards sources={sources} />
      <WealthCard sources={sources} />
      <Grid columns="main-side">
        <Stack>
          <Grid>
            <CashFlowCard sources={sources} />
            <TopCustomersCard sources={sources} />
          </Grid>
          <RecentInvoicesCard sources={sources} />
        </Stack>
        <RecentActivityCard sources={sources} />
      </Grid>
      <Analytics sources={sources} onDownload={onDownload} />
    </Stack>
  );
}
