/*
 * Turns a table of cells into an A4 PDF by measuring first and drawing after. The heading is
 * written, column widths come from the widest cell of each column, and each row is wrapped to
 * those widths, so that its height is known before the page loop places it. All steps share one
 * `pdf`, which keeps its current font, size and colour between calls. Their order therefore
 * matters: `layOut` sets the font size in which the rows are then wrapped and drawn.
 */
import type { jsPDF } from 'jspdf';
import type { CsvCell } from '#contract/files/csv.ts';
import { sumBy } from '#contract/money.ts';
import { newPdf } from './libraries.ts';
import { directionOf, setFontFor } from './pdf-letters.ts';

type Row = readonly CsvCell[];

export interface TableReport {
  title: string;
  /** Lines under a PDF's title, such as the company and the period. */
  notes?: readonly string[];
  headers: readonly string[];
  /** Give figures as numbers: they are then aligned to the right, and stay numbers in a spreadsheet. */
  rows: readonly Row[];
  totals?: Row;
}

interface Column {
  left: number;
  width: number;
  /**
   * True once one body row has a number here; the heading and total of that column then align to
   * the right too.
   */
  isFigure: boolean;
}

const MARGIN = 36;
const PADDING = 4;
const FONT_SIZE = 8;
const LEADING = 10;
const MOST_PORTRAIT_COLUMNS = 6;
/** As many as fit on a landscape page, under its headings. */
const MOST_LINES_IN_A_CELL = 40;
const GREY = { text: '#555555', rule: '#d5d5d5', band: '#efefef' };

/**
 * An empty cell gives an empty text. 1200.5 becomes `1,200.50` and 72030 becomes `72,030`; a
 * longer fraction is rounded to three places.
 */
function textOf(cell: CsvCell): string {
  if (typeof cell !== 'number') return String(cell ?? '');
  return cell.toLocaleString('en-US', { minimumFractionDigits: Number.isInteger(cell) ? 0 : 2 });
}

/** Narrow columns get what they need, the wide ones share the rest, and any room left is spread over all. */
function shareOut(needs: readonly number[], room: number): number[] {
  // Needs of 50, 100 and 400 in a room of 300: 50 is below its share of 100, 100 is below 125, and
  // 400 is over the 150 left, so the widths are 50, 100 and 150.
  let left = room;
  for (const [served, need] of needs.toSorted((first, second) => first - second).entries()) {
    const share = left / (needs.length - served);
    // Going from small to large, the share never shrinks, so this cap leaves the columns already
    // served whole.
    if (need > share) return needs.map((each) => Math.min(each, share));
    left -= need;
  }
  return needs.map((need) => need + left / needs.length);
}

function layOut(pdf: jsPDF, { headers, rows, totals = [] }: TableReport): Column[] {
  pdf.setFontSize(FONT_SIZE);
  const all = [headers, ...rows, totals];
  const needs = headers.map((_, index) =>
    all.reduce((widest, row) => {
      // Measured in bold, as headings and totals are drawn. `setFontFor` must come before
      // `getTextWidth`, which measures in the current font.
      const text = setFontFor(pdf, textOf(row[index]), 'bold');
      return Math.max(widest, pdf.getTextWidth(text) + 2 * PADDING + 1);
    }, 0),
  );
  const widths = shareOut(needs, pdf.internal.pageSize.getWidth() - 2 * MARGIN);
  return widths.map((width, index) => ({
    width,
    left: MARGIN + sumBy(widths.slice(0, index), (before) => before),
    isFigure: rows.some((row) => typeof row[index] === 'number'),
  }));
}

/**
 * Splits by the font and size set at that moment, so `setFontFor` has to run first. A text of 41
 * lines keeps 39 and ends in `…`.
 */
function wrap(pdf: jsPDF, text: string, width: number): string[] {
  const lines: string[] = pdf.splitTextToSize(text, width);
  return lines.length > MOST_LINES_IN_A_CELL ? [...lines.slice(0, MOST_LINES_IN_A_CELL - 1), '…'] : lines;
}

/** Measures a row; its `draw` answers where the next one starts. */
function prepareRow(pdf: jsPDF, columns: readonly Column[], row: Row, style: 'bold' | 'normal') {
  const cells = columns.map((column, index) => {
    const text = textOf(row[index]);
    return { ...column, text, lines: wrap(pdf, setFontFor(pdf, text, style), column.width - 2 * PADDING) };
  });
  // The tallest cell decides: one line gives 18 points, three give 38.
  const height = Math.max(...cells.map(({ lines }) => lines.length)) * LEADING + 2 * PADDING;
  const tableWidth = sumBy(columns, (column) => column.width);

  function draw(top: number): number {
    if (style === 'bold') pdf.setFillColor(GREY.band).rect(MARGIN, top, tableWidth, height, 'F');
    for (const { left, width, isFigure, text, lines } of cells) {
      // Measuring other cells has changed the font since. It is chosen by the whole text, as when
      // wrapping, so the lines keep their measured width.
      setFontFor(pdf, text, style);
      const start = isFigure ? left + width - PADDING : left + PADDING;
      pdf.text(lines, start, top + PADDING + FONT_SIZE, {
        ...directionOf(text),
        align: isFigure ? 'right' : 'left',
        lineHeightFactor: LEADING / FONT_SIZE,
      });
    }
    pdf.setDrawColor(GREY.rule).line(MARGIN, top + height, MARGIN + tableWidth, top + height);
    return top + height;
  }
  return { height, draw };
}

/**
 * Answers where the table starts: with two notes, 36 + 28 + 24 = 88 points from the top.
 */
function drawHeading(pdf: jsPDF, { title, notes = [] }: TableReport): number {
  const write = (text: string, top: number, style: 'bold' | 'normal') =>
    pdf.text(setFontFor(pdf, text, style), MARGIN, top, directionOf(text));
  pdf.setFontSize(15);
  write(title, MARGIN + 12, 'bold');
  pdf.setFontSize(9).setTextColor(GREY.text);
  for (const [index, note] of notes.entries()) write(note, MARGIN + 28 + index * 12, 'normal');
  // The colour would otherwise stay grey for the table.
  pdf.setTextColor('#000000');
  return MARGIN + 28 + notes.length * 12;
}

function numberPages(pdf: jsPDF): void {
  const { pageSize } = pdf.internal;
  const count = pdf.getNumberOfPages();
  pdf.setFont('helvetica', 'normal').setTextColor(GREY.text);
  // The total is known only after the last row, so this goes back over finished pages.
  for (let page = 1; page <= count; page += 1) {
    pdf
      .setPage(page)
      .text(`${page} / ${count}`, pageSize.getWidth() - MARGIN, pageSize.getHeight() - MARGIN / 2, { align: 'right' });
  }
}

/** A4, turned on its side for many columns. Long texts wrap, and every page repeats the headings. */
export function tablePdf(report: TableReport): ArrayBuffer {
  const pdf = newPdf(report.headers.length > MOST_PORTRAIT_COLUMNS ? 'landscape' : 'portrait');
  const bottom = pdf.internal.pageSize.getHeight() - MARGIN;
  let top = drawHeading(pdf, report);
  const columns = layOut(pdf, report);
  const headings = prepareRow(pdf, columns, report.headers, 'bold');
  const rows = report.rows.map((row) => prepareRow(pdf, columns, row, 'normal'));
  if (report.totals) rows.push(prepareRow(pdf, columns, report.totals, 'bold'));

  top = headings.draw(top);
  for (const row of rows) {
    // A row is never split: one that would cross the bottom margin moves whole to a new page,
    // below repeated headings.
    if (top + row.height > bottom) {
      pdf.addPage();
      top = headings.draw(MARGIN);
    }
    top = row.draw(top);
  }
  numberPages(pdf);
  return pdf.output('arraybuffer');
}
