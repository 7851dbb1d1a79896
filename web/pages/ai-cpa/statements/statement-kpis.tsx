/*
 * Shows the headline figures above the statements, drawn from the same resources as the panels, so
 * the two cannot differ. Profit and revenue follow the income statement's period, while assets and
 * cash follow the balance sheet's. The small series beside them come from the separate trend
 * resource.
 */
import { Banknote, Landmark, ShieldCheck, TrendingUp, Wallet } from 'lucide-preact';
import { getAccountCode, isCashAccount } from '#contract/ledger/account-bands.ts';
import type { BalanceSheet } from '#contract/ledger/statements.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { marginText } from '#features/financial-data/margin-text.ts';
import { Badge } from '#ui/display/badge.tsx';
import { KpiCard, KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { fiscalYear, periodOf, statements } from './chosen-statements.ts';

/**
 * Compared with the result of getAccountCode to find the receivables line among the current
 * assets.
 */
const RECEIVABLES_CODE = 1200;

/** Whole shillings, not TSh 1.2M, because these figures go to the auditor. */
const exactMoney = (amount: number) => formatMoney(amount);

/**
 * A liabilities total of zero or below gets the caption that nothing is outstanding.
 */
function assetFigures({ assets, liabilities }: BalanceSheet) {
  const caption =
    liabilities.total > 0
      ? lang('Unpaid obligations: ', 'Madeni yasiyolipwa: ') + exactMoney(liabilities.total)
      : lang('No outstanding liabilities', 'Hakuna madeni');
  return { value: exactMoney(assets.total), caption };
}

/**
 * Cash is the sum of the current asset lines that isCashAccount accepts. With a cash line of 300,
 * a bank line of 700 and receivables of 200, the value is 1,000 and the 200 appears only in the
 * caption.
 */
function cashFigures({ assets: { current } }: BalanceSheet) {
  // If several lines carry the code, the last one counts. Without such a line the amount is 0, and
  // the caption names the kinds of cash instead.
  const owed = current.lines.findLast((line) => getAccountCode(line) === RECEIVABLES_CODE)?.amount ?? 0;
  const caption =
    owed > 0
      ? lang(`+ ${exactMoney(owed)} receivables uncollected`, `+ ${exactMoney(owed)} bado kukusanywa`)
      : lang('Cash, bank & mobile money', 'Taslimu, benki na pesa kwa simu');
  return { value: exactMoney(sumBy(current.lines.filter(isCashAccount), (line) => line.amount)), caption };
}

export function StatementKpis() {
  const { profitLoss, balanceSheet, trend } = statements.value;
  // Without trend data the series are empty, but the figures do not wait for it, since each card
  // loads from its own resource.
  const months = trend.data?.months ?? [];
  // The caption under revenue must name the income statement's period, because that is the report
  // the amount comes from.
  const { start, end } = periodOf('pl');
  const period = formatCalendarDate(start) + lang(' to ', ' hadi ') + formatCalendarDate(end);
  return (
    <KpiStrip>
      <LoadedKpi
        label={lang('Net Profit', 'Faida Halisi')}
        icon={TrendingUp}
        tone="highlight"
        resource={profitLoss}
        series={months.map((month) => month.revenue - month.expenses)}
        figures={({ netProfit, revenue }) => ({
          value: exactMoney(netProfit),
          caption: marginText(netProfit, revenue.total) ?? lang('No revenue', 'Hakuna mapato'),
        })}
      />
      <LoadedKpi
        label={lang('Total Revenue', 'Jumla ya Mapato')}
        icon={Banknote}
        tone="success"
        resource={profitLoss}
        series={months.map((month) => month.revenue)}
        figures={({ revenue }) => ({ value: exactMoney(revenue.total), caption: period })}
      />
      <LoadedKpi
        label={lang('Total Assets', 'Jumla ya Mali')}
        icon={Landmark}
        resource={balanceSheet}
        series={months.map((month) => month.assets)}
        figures={assetFigures}
      />
      <LoadedKpi
        label={lang('Cash Position', 'Fedha Zilizopo')}
        icon={Wallet}
        tone="warning"
        resource={balanceSheet}
        series={months.map((month) => month.cash)}
        figures={cashFigures}
      />
      <KpiCard
        label={lang('Audit Status', 'Hali ya Ukaguzi')}
        icon={ShieldCheck}
        tone="neutral"
        value={<Badge tone="warning">{lang('In Preparation', 'Inaandaliwa')}</Badge>}
        caption={fiscalYear().endingLabel}
      />
    </KpiStrip>
  );
}
