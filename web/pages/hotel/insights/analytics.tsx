/*
 * Draws five bar charts of hotel metrics over one date range picked at the top of the screen. View
 * owns the two typed dates and derives the range from them, and the five cards receive that same
 * range, so editing a date moves them together. A card then makes its own request for its metric
 * with the range as the query and draws the series through Loaded. Percent and money metrics
 * differ only in the formatter object handed to the chart.
 */
import { useState } from 'preact/hooks';
import { addDays, today, formatDayFirst } from '#contract/calendar-day.ts';
import type { Metric } from '#contract/hotel/hotel-requests.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { BarChart } from '#ui/charts/bar-chart.tsx';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { tabLabel } from '../frame/sections.ts';
import { hotelData } from '../hotel-data.ts';
import { HOTEL_WORDS } from '../terms.ts';

/**
 * Counted back from today, so on 31 March the usual range starts on 1 March.
 */
const USUAL_DAYS = 30;

/**
 * A value of 66.666 is written as 66.7% through format, while formatAxis appends the sign without
 * rounding, so an axis value of 50 reads 50% and not 50.0%.
 */
const PERCENTAGE = { format: (value: number) => `${value.toFixed(1)}%`, formatAxis: (value: number) => `${value}%` };
const MONEY = { format: (value: number) => formatMoney(value) };

interface MetricCardProps {
  metric: Metric;
  title: string;
  description: string;
  /**
   * Typed by the smaller of the two formatter objects. PERCENTAGE fits as well, and its extra
   * formatAxis still reaches BarChart because the object is spread at runtime.
   */
  kind: typeof MONEY;
  range: { from: string; to: string };
}

/**
 * The short label keeps the first five characters of the day-first date, so 05/03/2025 would
 * become 05/03; fullLabels carries the complete date. Labels and values are mapped from the same
 * series, which keeps bar and date at the same index.
 */
function MetricCard({ metric, title, description, kind, range }: MetricCardProps) {
  const figures = hotelData.useResource('GET /hotel/metrics/:metric', { params: { metric }, query: range });
  return (
    <Card id={`chart-${metric}`} title={title} description={description}>
      <Loaded resource={figures}>
        {({ series }) => (
          <BarChart
            {...kind}
            label={title}
            labels={series.map(({ date }) => formatDayFirst(date).slice(0, 5))}
            fullLabels={series.map(({ date }) => formatCalendarDate(date))}
            series={[{ name: title, values: series.map(({ value }) => value) }]}
            height={200}
            empty={lang('No data yet', 'Bado hakuna data')}
          />
        )}
      </Loaded>
    </Card>
  );
}

export function View() {
  const usual = { from: addDays(today(), -USUAL_DAYS), to: today() };
  // The usual range only seeds the state on the first render; later renders recompute it for the
  // fallback below and leave the typed dates alone.
  const [typed, setTyped] = useState(usual);
  // Clearing either field makes the charts use the whole usual range, never one typed date mixed
  // with one default. The typed state keeps the blank, so the field stays empty while the user
  // picks again.
  const range = typed.from && typed.to ? typed : usual;
  return (
    <Screen id="tab-analytics" title={tabLabel('analytics')}>
      <FormGrid columns={4}>
        <DateField
          label={lang('From', 'Kuanzia')}
          value={typed.from}
          onChange={(from) => setTyped({ ...typed, from })}
        />
        <DateField label={lang('To', 'Hadi')} value={typed.to} onChange={(to) => setTyped({ ...typed, to })} />
      </FormGrid>
      <MetricCard
        range={range}
        metric="occupancy"
        kind={PERCENTAGE}
        title={HOTEL_WORDS.occupancy()}
        description={lang('Rooms slept in, of the rooms in service', 'Vyumba vilivyolaliwa, kati ya vinavyotumika')}
      />
      <Grid>
        <MetricCard
          range={range}
          metric="adr"
          kind={MONEY}
          title="ADR"
          description={lang('Room revenue for each room slept in', 'Mapato kwa kila chumba kilicholaliwa')}
        />
        <MetricCard
          range={range}
          metric="revpar"
          kind={MONEY}
          title="RevPAR"
          description={lang('Room revenue for each room in service', 'Mapato kwa kila chumba kinachotumika')}
        />
        <MetricCard
          range={range}
          metric="cancellation-rate"
          kind={PERCENTAGE}
          title={lang('Cancellation rate', 'Kiwango cha kughairi')}
          description={lang("Of the day's arrivals", 'Kati ya waliotarajiwa siku hiyo')}
        />
        <MetricCard
          range={range}
          metric="no-show-rate"
          kind={PERCENTAGE}
          title={lang('No-show rate', 'Kiwango cha kutofika')}
          description={lang("Of the day's arrivals", 'Kati ya waliotarajiwa siku hiyo')}
        />
      </Grid>
    </Screen>
  );
}
