/*
 * Lays out the TRA / VFD dashboard: a strip of key figures above charts, recent receipts and
 * devices. The strip reads two resources, the receipt overview for the monthly and pending figures
 * and the company overview for the portal balance. The arithmetic is left to `receiptFigures` and
 * `portalBalance`; this code only picks a result and formats it. The panels below are given no
 * data, because they read their resources themselves.
 */
import { Landmark, Percent, ReceiptText, RefreshCw } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { ConnectButton, issueAction, syncAction } from '../page-buttons.tsx';
import { companyOverview, receiptOverview } from '../receipts/receipt-data.ts';
import { RetryAlert } from '../receipts/retry-alert.tsx';
import { fmtTSh } from '../short-money.ts';
import { DevicesPanel, MonthlyChart, RecentReceipts, StatusChart } from './panels.tsx';
import { portalBalance, receiptFigures } from './receipt-figures.ts';

/**
 * Gives a card the short amount to show and the full amount as its hint, so that shortening loses
 * no detail.
 */
const money = (amount: number) => ({ value: fmtTSh(amount), hint: formatMoney(amount) });

function Figures() {
  // Narrows the overview to its computed figures once. The first three cards share this resource,
  // so they wait, fail and update together and their numbers come from the same rows.
  const resource = partOf(receiptOverview, ({ all }) => receiptFigures(all));
  // The balance card is the exception: it takes `companyOverview`, so it can be ready or fail
  // apart from the other three.
  return (
    <KpiStrip>
      <LoadedKpi
        label={lang('Receipts (MTD)', 'Risiti (mwezi huu)')}
        caption={lang('Filed this month', 'Zilizowasilishwa mwezi huu')}
        icon={ReceiptText}
        resource={resource}
        figures={({ filedThisMonth }) => ({ value: formatNumber(filedThisMonth) })}
      />
      <LoadedKpi
        label={lang('Pending sync', 'Zinasubiri kutumwa')}
        caption={lang('Queued or failed', 'Ziko foleni au zimeshindwa')}
        icon={RefreshCw}
        tone="warning"
        resource={resource}
        figures={({ pendingSync }) => ({ value: formatNumber(pendingSync) })}
      />
      <LoadedKpi
        label={lang('VAT collected', 'VAT iliyokusanywa')}
        caption={lang("On this month's receipts", 'Kwenye risiti za mwezi huu')}
        icon={Percent}
        tone="success"
        resource={resource}
        figures={({ vatThisMonth }) => money(vatThisMonth)}
      />
      <LoadedKpi
        label={lang('TRA portal balance', 'Salio la TRA')}
        caption={lang('All sales filed to date', 'Mauzo yote yaliyowasilishwa')}
        icon={Landmark}
        tone="highlight"
        resource={companyOverview}
        figures={({ all }) => money(portalBalance(all))}
      />
    </KpiStrip>
  );
}

/**
 * `issueAction` and `syncAction` are called during the render, so the screen gets newly built
 * actions each time it is drawn.
 */
export function View() {
  return (
    <Screen
      id="tab-dashboard"
      title="TRA / VFD"
      description={lang('Fiscal receipts for your sales.', 'Risiti za kodi za mauzo yako.')}
      controls={<ConnectButton />}
      mainAction={issueAction()}
      moreActions={[syncAction()]}
    >
      <RetryAlert />
      <div class="vxmh-repeat">
        <Figures />
      </div>
      <Grid columns="main-side">
        <MonthlyChart />
        <StatusChart />
      </Grid>
      <Grid columns="main-side" align="start">
        <RecentReceipts />
        <DevicesPanel />
      </Grid>
    </Screen>
  );
}
