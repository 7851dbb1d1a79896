/*
 * Shows the four headline cards: revenue, EBITDA, net profit and how long the cash will last. The
 * figures come from the ledger snapshot through computeKPIs, whereas the series given to each card
 * come from the reporting service's months. A card can therefore have its figure while its series
 * is still empty.
 */
import { Banknote, Hourglass, Scale, TrendingUp } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { computeKPIs, type FinancialKpis } from '#features/financial-data/financial-kpis.ts';
import { marginText } from '#features/financial-data/margin-text.ts';
import { KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { gainTone } from '#ui/theme/tone.ts';
import { yearFigures } from '../chosen-year.ts';

/** How many months the cash would last, spending a twelfth of the year's expenses in each. */
function runwayText({ cashBalance, totalExpenses }: FinancialKpis): string | undefined {
  // Cash of 4,370,000 against yearly expenses of 12,000,000 is 4.37 months; times ten, rounded and
  // divided by ten, that gives 4.4. Without expenses the division is skipped and the result is 0.
  const months = totalExpenses > 0 ? Math.round((cashBalance / (totalExpenses / 12)) * 10) / 10 : 0;
  // Zero or less means there is no runway to state: no expenses, no cash, an overdrawn balance, or
  // under 0.05 of a month, which rounds to 0.
  return months > 0 ? lang(`${months} mo.`, `Miezi ${months}`) : undefined;
}

export function HeadCards() {
  const { books, executive } = yearFigures.value;
  const kpis = partOf(books, computeKPIs);
  const months = executive.data?.months ?? [];
  // Serves both the EBITDA and the net profit card, so the series is plain revenue less expenses
  // per month whichever figure stands above it.
  const profits = months.map((month) => month.revenue - month.expenses);
  return (
    <KpiStrip>
      <LoadedKpi
        label={lang('Revenue', 'Mapato')}
        icon={Banknote}
        tone="success"
        resource={kpis}
        series={months.map((month) => month.revenue)}
        caption={lang(
          'Operating revenue posted in the selected period',
          'Mapato ya uendeshaji katika kipindi kilichochaguliwa',
        )}
        figures={({ revenue }) => ({ value: formatMoney(revenue) })}
      />
      <LoadedKpi
        label="EBITDA"
        icon={Scale}
        resource={kpis}
        series={profits}
        figures={({ ebitda, revenue }) => ({
          value: formatMoney(ebitda),
          caption: marginText(ebitda, revenue) ?? '—',
        })}
      />
      <LoadedKpi
        label={lang('Net Profit', 'Faida Halisi')}
        icon={TrendingUp}
        tone="highlight"
        resource={kpis}
        series={profits}
        figures={({ netProfit, revenue }) => ({
          value: formatMoney(netProfit),
          change: { text: marginText(netProfit, revenue) ?? '—', tone: gainTone(netProfit) },
        })}
      />
      <LoadedKpi
        label={lang('Cash Runway', 'Fedha Zitatosha')}
        icon={Hourglass}
        tone="warning"
        resource={kpis}
        series={months.map((month) => month.cash)}
        caption={lang('Based on current burn rate', 'Kwa kasi ya sasa ya matumizi')}
        figures={(figures) => ({ value: runwayText(figures) })}
      />
    </KpiStrip>
  );
}
