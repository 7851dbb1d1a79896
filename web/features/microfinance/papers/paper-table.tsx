/*
 * Draws rows of report cells as an HTML table that serves both paper and a scrolling preview. The
 * OnScreen context picks the mode: off screen up to 1000 rows are drawn in one go, on screen the
 * first 30, with a sentinel row that asks for 30 more whenever it comes into view. The cells pass
 * through paperText, which rewrites machine dates for readers, and then drawCell, which chooses a
 * class. Rows past the limit are replaced by a note with their count.
 */
import { createContext } from 'preact';
import { useContext, useEffect, useRef, useState } from 'preact/hooks';
import { formatDayFirst } from '#contract/calendar-day.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatMonth } from '#core/time/dates.ts';
import { cellText, isFigureColumn, type ReportCell } from '#documents/reports/report.ts';

const MOST_ROWS = 1000;
const ROWS_AT_A_TIME = 30;
/** A record's or a phone's number, which must stay on one line. */
const CODE = /^(?:[A-Z\d]+(?:-\d+)+|\+\d[\d ]+)$/;
const ISO_DAY = /^\d{4}-\d\d-\d\d$/;
/**
 * Limits the year to 19xx or 20xx and the month to 01–12, so a code such as 2026-13 stays as it
 * is.
 */
const ISO_MONTH = /^(?:19|20)\d\d-(?:0[1-9]|1[0-2])$/;

/** Reports hold days and months as 2026-03-05 and 2026-03, which sort. A reader gets 05/03/2026 and Mar 2026. */
export function paperText(cell: ReportCell): string {
  const text = cellText(cell);
  if (ISO_DAY.test(text)) return formatDayFirst(text);
  return ISO_MONTH.test(text) ? formatMonth(text, 'short') : text;
}

/** A list of rows, or whatever works them out on demand: a preview wants only the first few of 50,000. */
export type PaperRows = Pick<ReportCell[][], 'length' | 'slice'>;

export interface PaperTableProps {
  columns: string[];
  rows: PaperRows;
  totals?: ReportCell[] | undefined;
}

/** On screen a long table grows as it is scrolled: a thousand rows at once would freeze a slow phone. */
export const OnScreen = createContext(false);

function MoreRows({ span, onNear }: { span: number; onNear: () => void }) {
  const row = useRef<HTMLTableRowElement>(null);
  // PaperTable passes a new onNear on each render, so the observer is rebuilt after each batch. A
  // new observer reports its target's state at once, so a sentinel that is still in view loads the
  // next batch without any scrolling.
  useEffect(() => {
    const observer = new IntersectionObserver((entries) => entries.some((entry) => entry.isIntersecting) && onNear());
    if (row.current) observer.observe(row.current);
    return () => observer.disconnect();
  }, [onNear]);
  return (
    <tr ref={row} class="mf-rpt-trunc">
      <td colSpan={span}>…</td>
    </tr>
  );
}

function NoteRow({ kind, span, text }: { kind: string; span: number; text: string }) {
  return (
    <tr class={kind}>
      <td colSpan={span}>{text}</td>
    </tr>
  );
}

/**
 * A figure column's class wins. Only cells without one are tested as codes, so INV-0012 gets
 * 'code'.
 */
function drawCell(text: string, look: string | undefined) {
  return <td class={look ?? (CODE.test(text) ? 'code' : undefined)}>{text}</td>;
}

export function PaperTable({ columns, rows, totals }: PaperTableProps) {
  const isOnScreen = useContext(OnScreen);
  const [reach, setReach] = useState(isOnScreen ? ROWS_AT_A_TIME : MOST_ROWS);
  // Comes after the hooks, which must run in the same order on each render.
  if (columns.length === 0) return null;

  const span = columns.length;
  // Slices before drawing, so rows worked out on demand are produced only as far as they are
  // shown.
  const shown = rows.slice(0, Math.min(reach, MOST_ROWS));
  const isGrowing = shown.length < Math.min(rows.length, MOST_ROWS);
  // With 1200 rows this is 200. It is negative for short tables, hence the test above zero below.
  const leftOut = rows.length - MOST_ROWS;
  const sample = { title: '', headers: columns, rows: shown };
  const classes = columns.map((_header, column) => (isFigureColumn(sample, column) ? 'num' : undefined));
  // Walks the columns, not the row, so values beyond the last header are not drawn.
  const cells = (row: ReportCell[]) => classes.map((look, column) => drawCell(paperText(row[column]), look));
  return (
    <div class="mf-rpt-tablewrap">
      <table class="mf-rpt-table" data-dense={span > 11 || undefined}>
        <thead>
          <tr>
            {columns.map((header, column) => (
              <th class={classes[column]}>{header}</th>
            ))}
          </tr>
        </thead>
        <tbody>
          {shown.map((row) => (
            <tr>{cells(row)}</tr>
          ))}
          {rows.length === 0 && <NoteRow kind="mf-rpt-empty" span={span} text={lang('No data', 'Hakuna data')} />}
          {isGrowing && <MoreRows span={span} onNear={() => setReach(reach + ROWS_AT_A_TIME)} />}
          {!isGrowing && leftOut > 0 && (
            <NoteRow
              kind="mf-rpt-trunc"
              span={span}
              text={lang(`+${counted(leftOut, 'more row')} in export`, `mistari ${leftOut} zaidi katika faili`)}
            />
          )}
          {totals && totals.length > 0 && <tr class="totals">{cells(totals)}</tr>}
        </tbody>
      </table>
    </div>
  );
}
