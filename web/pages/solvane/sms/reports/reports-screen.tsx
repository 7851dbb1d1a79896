/*
 * Reports on SMS sending over a period: totals, a chart by day and the campaigns in it, with a CSV
 * export. The dates being typed are kept apart from the dates applied, so editing a field does not
 * request a report. Pressing the button copies the typed dates over, and both the report and the
 * export take their query from the applied ones.
 */
import { useSignal } from '@preact/signals';
import { Download } from 'lucide-preact';
import { addDays, today } from '#contract/calendar-day.ts';
import type { BulkReport } from '#contract/solvane/bulk.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { Button } from '#ui/actions/button.tsx';
import { BarChart } from '#ui/charts/bar-chart.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { bulkData, download } from '../bulk-data.ts';
import { CampaignRows } from '../campaigns/campaign-rows.tsx';
import { sendStatuses } from '../campaigns/delivery-words.ts';
import { BULK_WORDS } from '../words.ts';

/**
 * Shows a loaded report and requests nothing itself. The campaign card is left out when the period
 * has none, while the totals and the chart remain, the chart with its own empty text.
 */
function Report({ totals, days, campaigns }: BulkReport) {
  // Worked out once so that the cards and the chart series carry the same words. The chart's day
  // labels are cut from the day text, turning an ending of 03-07 into 07/03.
  const [sent, failed, byDay] = [sendStatuses.label('sent'), sendStatuses.label('failed'), lang('By day', 'Kwa siku')];
  return (
    <>
      <KpiStrip>
        <KpiCard label={BULK_WORDS.campaigns()} value={formatNumber(totals.campaigns)} />
        <KpiCard
          label={sent}
          tone="success"
          value={formatNumber(totals.sent)}
          caption={lang(
            `${formatNumber(totals.recipients)} recipients`,
            `wapokeaji ${formatNumber(totals.recipients)}`,
          )}
        />
        <KpiCard
          label={failed}
          tone="danger"
          value={formatNumber(totals.failed)}
          caption={lang(`${formatNumber(totals.skipped)} skipped`, `zilizorukwa ${formatNumber(totals.skipped)}`)}
        />
        <KpiCard
          label={lang('Credits used', 'Salio lililotumika')}
          value={formatNumber(totals.credits)}
          caption={totals.successRate + lang('% sent', '% zimetoka')}
        />
      </KpiStrip>
      <Card title={byDay}>
        <BarChart
          stacked
          label={byDay}
          labels={days.map(({ day }) => `${day.slice(8)}/${day.slice(5, 7)}`)}
          series={[
            { name: sent, values: days.map((day) => day.sent), color: 'var(--success)' },
            { name: failed, values: days.map((day) => day.failed), color: 'var(--danger)' },
          ]}
          format={(count) => formatNumber(count)}
          empty={lang('No SMS in this period.', 'Hakuna SMS katika kipindi hiki.')}
        />
      </Card>
      {campaigns.length > 0 && (
        <Card title={BULK_WORDS.campaigns()} flush>
          <CampaignRows campaigns={campaigns} />
        </Card>
      )}
    </>
  );
}

export function View() {
  // Going back 29 days and counting today as well gives a period of 30 days.
  const typed = useSignal({ from: addDays(today(), -29), to: today() });
  // Starts as the very same object as the typed dates, so the default period is requested at once
  // and the comparison in apply holds until a date is edited.
  const applied = useSignal(typed.value);
  const query = applied.value;
  const report = bulkData.useResource('GET /solvane/bulk/reports', { query });
  // Uses the applied dates for both the request and the file name, so the file matches the report
  // on show even if the fields have been edited since.
  const saveCsv = () =>
    download(
      bulkData.call('GET /solvane/bulk/reports/export', { query, as: 'file' }),
      `sms-report-${query.from}-${query.to}.csv`,
    );
  function apply() {
    // Compares objects, not dates. Pressing the button without an edit would leave the query as it
    // was and load nothing, so the report is invalidated by hand. Any edit creates a new object,
    // and assigning that below changes the query instead.
    if (applied.value === typed.value) report.invalidate();
    applied.value = typed.value;
  }
  // The CSV action appears once the report has loaded with at least one campaign; before that, or
  // with none, the entry is false.
  return (
    <Screen
      title={WORDS.reports()}
      moreActions={[Boolean(report.data?.campaigns.length) && { label: 'CSV', icon: Download, run: saveCsv }]}
    >
      <Row align="end">
        <DateField
          label={lang('From', 'Kuanzia')}
          value={typed.value.from}
          onChange={(from) => (typed.value = { ...typed.value, from })}
        />
        <DateField
          label={lang('To', 'Hadi')}
          value={typed.value.to}
          onChange={(to) => (typed.value = { ...typed.value, to })}
        />
        <Button onClick={apply}>{lang('Apply', 'Tumia')}</Button>
      </Row>
      <Loaded resource={report}>{(loaded) => <Report {...loaded} />}</Loaded>
    </Screen>
  );
}
