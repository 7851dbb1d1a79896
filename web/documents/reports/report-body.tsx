/*
 * Draws a built report: its key figures, then its bar charts, then its tables. `ReportBody` takes
 * the tables from `sectionsOf`, and each goes to `SectionTable`, which turns it into a source and
 * columns for a `RecordList`. Rows in hand become a plain array, while a table with `longRows` is
 * read page by page. Cells of either kind end in `drawCell`.
 */
import { useMemo } from 'preact/hooks';
import { wholePercentOf } from '#contract/numbers.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { mapResult } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Text } from '#ui/display/text.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import type { Column } from '#ui/table/columns.tsx';
import { createPagedSource } from '#ui/table/paged-source.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import {
  cellText,
  exportableKpis,
  isFigureColumn,
  isStatementLine,
  type Report,
  type ReportCell,
  type ReportChart,
  type ReportKpi,
  type ReportSection,
  sectionsOf,
} from './report.ts';
import './report-center.css';

/** Beyond this many rows a table is paged; an export still holds them all. */
const MOST_UNPAGED_ROWS = 200;
/** A statement this narrow stays a table on a phone. */
const MOST_STATEMENT_COLUMNS = 2;

/**
 * A function and not a constant, so that the words are looked up in the language of the moment.
 */
const noData = () => lang('No data for this period.', 'Hakuna data kwa kipindi hiki.');

export function ReportKpis({ id, kpis }: { id: string; kpis: ReportKpi[] | undefined }) {
  // Figures without a label or a text are left out, and with none left no empty strip is drawn.
  const shown = exportableKpis(kpis);
  if (shown.length === 0) return null;
  return (
    <div id={id} class="vrc-kpis">
      <KpiStrip compact>
        {shown.map(({ label, value, tone, caption }) => (
          <KpiCard key={label} label={label} value={cellText(value)} tone={tone} caption={caption} />
        ))}
      </KpiStrip>
    </div>
  );
}

function BarChart({ title, bars }: ReportChart) {
  // The longest bar fills the track: with 50 and 200 the scale is 200 and the widths are 25% and
  // 100%. The 0 covers an empty list and values below zero, and the 1 keeps the scale from being a
  // zero divisor. A bar is at least 2% wide, so that a value of 0 still shows.
  const scale = Math.max(0, ...bars.map((bar) => bar.value)) || 1;
  return (
    <Card title={title} class="vrc-chart-block">
      <div class="vrc-chart">
        {bars.map(({ label, value, display }) => (
          <div class="vrc-chart-row">
            <span class="vrc-chart-label" title={label}>
              {label}
            </span>
            <span class="vrc-chart-track">
              <span class="vrc-chart-bar" style={{ width: `${Math.max(2, wholePercentOf(value, scale))}%` }} />
            </span>
            <span class="vrc-chart-val">{display ?? formatQuantity(value)}</span>
          </div>
        ))}
      </div>
      {bars.length === 0 && <Text tone="neutral">{noData()}</Text>}
    </Card>
  );
}

function drawCell(cell: ReportCell) {
  // `typeof null` is also 'object', hence the second test.
  if (typeof cell !== 'object' || !cell) return cellText(cell);
  // A link comes before a badge: a cell with both is drawn as a link, without its tone.
  if (cell.open)
    return (
      <Button variant="link" size="small" onClick={cell.open}>
        <span class="truncate report-link">{cell.text}</span>
      </Button>
    );
  return cell.badge ? <Badge tone={cell.tone}>{cell.text}</Badge> : <Text tone={cell.tone}>{cell.text}</Text>;
}

interface DrawnRow {
  /**
   * The row's place, counted from the offset of its page: the fourth row of a page that starts at
   * 200 has the key "203".
   */
  key: string;
  cells: ReportCell[];
  kind: NonNullable<ReportSection['rowKinds']>[number];
  isSetIn: boolean;
}

/**
 * `rowKinds` must belong to the same page as `rows`. The empty array handed to `isStatementLine`
 * matters: with undefined its default would step in, and the kinds of the section's first rows
 * would be applied to a later page.
 */
const drawnRows = (section: ReportSection, { rows, rowKinds }: Pick<ReportSection, 'rows' | 'rowKinds'>, start = 0) =>
  rows.map((cells, index): DrawnRow => ({
    key: String(start + index),
    cells,
    kind: rowKinds?.[index],
    isSetIn: isStatementLine(section, index, rowKinds ?? []),
  }));

/** The table's rows, or a page of them at a time. */
function sourceOf(section: ReportSection) {
  const { longRows } = section;
  if (!longRows) return drawnRows(section, section);
  // The total counts records, as `offset` and `limit` do, and a record may take several rows.
  return createPagedSource(async ({ offset, limit }) =>
    mapResult(await longRows.read(offset, limit), (page) => ({
      rows: drawnRows(section, page, offset),
      total: longRows.total,
    })),
  );
}

function SectionTable({ section, id, titled }: { section: ReportSection; id?: string; titled: boolean }) {
  const { title, headers, totals, rowKinds } = section;
  // Kept for as long as the section is the same object, since a new paged source on every render
  // would start its reading anew. `ReportBody` keeps its sections in a memo for the same reason.
  const source = useMemo(() => sourceOf(section), [section]);
  // The alignment is judged by `section.rows`, which for a long table are only the first ones. A
  // later page therefore cannot move a column to the other side.
  const columns = headers.map((header, column): Column<DrawnRow> => ({
    header,
    align: isFigureColumn(section, column) ? 'end' : 'start',
    // Only the first column is set in, and only for lines of a statement that has headings or
    // subtotals.
    cell: (row) =>
      column === 0 && row.isSetIn ? (
        <div class="vrc-statement-line">{drawCell(row.cells[column])}</div>
      ) : (
        drawCell(row.cells[column])
      ),
    footer: totals && (() => drawCell(totals[column])),
  }));
  // An array of 200 rows is shown whole and one of 201 is paged, as is any source that is not an
  // array. A statement of two columns never turns into cards.
  return (
    <Stack gap="small">
      {titled && <h2 class="vrc-section-title">{title}</h2>}
      <RecordList
        id={id}
        label={title}
        source={source}
        rowKey={(row) => row.key}
        columns={columns}
        search={false}
        paged={!Array.isArray(source) || source.length > MOST_UNPAGED_ROWS}
        knowsTotals
        empty={noData()}
        rowKind={(row) => row.kind}
        cards={!rowKinds || headers.length > MOST_STATEMENT_COLUMNS}
      />
    </Stack>
  );
}

/** A report's figures, charts and tables. Also for a page that has report controls of its own. */
export function ReportBody({ report, idPrefix }: { report: Report; idPrefix: string }) {
  const { charts = [] } = report;
  // The empty fallback leaves an untitled main table with the title '', which equals `report.title
  // ?? ''` below, so that no heading is drawn for it.
  const sections = useMemo(() => sectionsOf(report, ''), [report]);
  // A table with headers but no rows still counts, and says itself that it has no data.
  const isEmpty = sections.length + charts.length + exportableKpis(report.kpis).length === 0;
  if (isEmpty) return <EmptyState>{report.empty ?? noData()}</EmptyState>;
  return (
    <Stack>
      {report.subtitle && <Text tone="neutral">{report.subtitle}</Text>}
      <ReportKpis id={`${idPrefix}Kpis`} kpis={report.kpis} />
      {charts.length > 0 && (
        <div id={`${idPrefix}Charts`} class="vrc-charts">
          {charts.map((chart) => (
            <BarChart key={chart.title} {...chart} />
          ))}
        </div>
      )}
      {sections.map((section, index) => (
        <SectionTable
          key={index}
          section={section}
          id={index === 0 ? `${idPrefix}Table` : undefined}
          titled={section.title !== (report.title ?? '')}
        />
      ))}
    </Stack>
  );
}
