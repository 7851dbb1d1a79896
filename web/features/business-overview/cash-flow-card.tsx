import { today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import type { DatedCashFlow } from '#features/financial-data/statement-replies.ts';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { dataOf, Loaded } from '#ui/feedback/loaded.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { gainTone } from '#ui/theme/tone.ts';
import { cashMovement } from './module-rules.ts';
import { fmtTsh, formatDayAndMonth } from './overview-formats.ts';
import type { OverviewProps } from './overview-sources.ts';

function CashMovement({ report }: { report: DatedCashFlow }) {
  const { inflow, outflow, net } = cashMovement(report);
  const larger = Math.max(inflow, outflow);
  return (
    <>
      <div id="dash-cf-net">
        <Text block size="large" strong tone={gainTone(net)}>
          {fmtTsh(net)}
        </Text>
        <Text size="small" tone="neutral">
          {lang('Net change in cash', 'Mabadiliko halisi ya fedha')}
        </Text>
      </div>
      <Progress
        label={lang('Inflow', 'Zilizoingia')}
        tone="success"
        value={inflow}
        max={larger}
        detail={fmtTsh(inflow)}
      />
      <Progress
        label={lang('Outflow', 'Zilizotoka')}
        tone="danger"
        value={outflow}
        max={larger}
        detail={fmtTsh(outflow)}
      />
    </>
  );
}

export function CashFlowCard({ sources }: OverviewProps) {
  const { periodStart, periodEnd = today() } = dataOf(sources.cashFlow) ?? {};
  const period = periodStart && `${formatDayAndMonth(periodStart)} – ${formatDayAndMonth(periodEnd)}`;
  return (
    <Card title={lang('Cash Flow', 'Mtiririko wa Fedha')} description={period}>
      <Loaded resource={sources.cashFlow}>{(report) => <CashMovement report={report} />}</Loaded>
    </Card>
  );
}
