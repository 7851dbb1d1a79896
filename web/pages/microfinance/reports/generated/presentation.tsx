/*
 * Draws a server-made report in a fixed order: notes, then charts, then tables. `PresentedReport`
 * hands each chart to `Chart`, which picks the drawing component by type, and each table to
 * `ReportTable`, which derives columns and rows for a `RecordList`. Words and values pass through
 * `report-text.ts`, so cards, charts and cells share the same translation and number formatting.
 */
import type {
  Presentation,
  PresentedChart,
  PresentedColumn,
  PresentedTable,
} from '#contract/microfinance/reports/generated-report.ts';
import { lang } from '#core/language.ts';
import { hexColour } from '#documents/letterhead/colours.ts';
import { BarChart } from '#ui/charts/bar-chart.tsx';
import { NoChartData } from '#ui/charts/chart-frame.tsx';
import { DonutChart } from '#ui/charts/donut-chart.tsx';
import { LineChart } from '#ui/charts/line-chart.tsx';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import type { Column } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { formatReportMetricValue, noteText, reportText } from './report-text.ts';

/**
 * Columns in these formats align to the end so that digits line up; `date` and `text` columns
 * align to the start.
 */
const FIGURES = new Set(['currency', 'percent', 'count', 'ratio']);
/**
 * The limit is inclusive: 20 rows show as one list, 21 are paged.
 */
const MOST_UNPAGED_ROWS = 20;
/** A table this narrow stays a table on a phone. */
const MOST_PLAIN_COLUMNS = 3;

function Chart({ chart, label }: { chart: PresentedChart; label: string }) {
  const { type, valueFormat = 'currency', slices, labels, series } = chart;
  const format = (value: number) => formatReportMetricValue(value, valueFormat);
  const empty = lang('No chart data.', 'Hakuna data ya chati.');

  if (type === 'donut' && slices) {
    // A slice value that is not a number counts as 0, so one bad value does not spoil the shares
    // with NaN.
    const segments = slices.map((slice) => ({
      label: reportText(slice.label),
      value: Number(slice.value) || 0,
      color: hexColour(slice.color),
    }));
    return <DonutChart label={label} segments={segments} format={format} empty={empty} shareDecimals={1} />;
  }
  // A donut without slices also ends up here, because the branch above needs both. So does a type
  // that is none of the three.
  if (!labels || !series || (type !== 'bar' && type !== 'line')) {
    return <NoChartData text={lang('Chart data unavailable.', 'Data ya chati haipatikani.')} />;
  }

  // The labels set the length of each series. With three labels and values [5, 7], the points are
  // 5, 7 and 0; values beyond the last label are dropped. A series without its own format leaves
  // `format` undefined.
  const drawn = series.map(({ name, values, color, format: own }) => ({
    name: reportText(name),
    format: own && ((value: number) => formatReportMetricValue(value, own)),
    values: labels.map((_label, place) => Number(values[place]) || 0),
    color: hexColour(color),
  }));
  const Plot = type === 'bar' ? BarChart : LineChart;
  return <Plot label={label} labels={labels.map(reportText)} series={drawn} format={format} empty={empty} />;
}

function ReportTable({ table }: { table: PresentedTable }) {
  const title = reportText(table.title || table.key || 'Table');
  const rows = (table.rows ?? []).map((values, place) => ({ key: String(place), values }));
  // Without declared columns, the keys of the first row become the columns. A key that appears
  // only in a later row is therefore not shown, and a table with no rows gets no columns.
  const declared = table.columns?.length ? table.columns : Object.keys(rows[0]?.values ?? {}).map((key) => ({ key }));
  // Columns taken from row keys carry no label or format, so the key serves as header and the
  // format falls back to `text`.
  const columns = declared.map(({ key, label, format = 'text' }: PresentedColumn): Column<(typeof rows)[number]> => ({
    header: reportText(label || key),
    align: FIGURES.has(format) ? 'end' : 'start',
    // A row that lacks this key yields undefined, which the formatter shows as a dash.
    cell: ({ values }) => formatReportMetricValue(values[key], format),
  }));
  return (
    <RecordList
      label={title}
      heading={<Text strong>{title}</Text>}
      source={rows}
      rowKey={({ key }) => key}
      columns={columns}
      search={false}
      paged={rows.length > MOST_UNPAGED_ROWS}
      cards={columns.length > MOST_PLAIN_COLUMNS}
      empty={lang('No rows', 'Hakuna mistari')}
      emptyAction={false}
    />
  );
}

/** What the server prepared of a report or a return: its notes, charts and tables. */
export function PresentedReport({ narrative, charts, tables }: Presentation) {
  // Each part is optional, and an empty list of notes or charts leaves out its frame as well.
  return (
    <Stack>
      {narrative && narrative.length > 0 && (
        <Notice title={lang('Management Notes', 'Maelezo kwa Uongozi')}>
          {narrative.map((note) => (
            <div key={note}>{noteText(note)}</div>
          ))}
        </Notice>
      )}
      {charts && charts.length > 0 && (
        <Grid>
          {charts.map((chart, place) => {
            // One title serves both as the card's heading and as the chart's label.
            const title = reportText(chart.title || chart.key || 'Chart');
            return (
              <Card key={place} title={title}>
                <Chart chart={chart} label={title} />
              </Card>
            );
          })}
        </Grid>
      )}
      {tables?.map((table, place) => (
        <ReportTable key={place} table={table} />
      ))}
    </Stack>
  );
}
