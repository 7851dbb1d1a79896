/*
 * Turns a report's figures and tables into a branded document, either as the HTML of a print page
 * or as a file for word processors. Both draw the same body, and differ in what happens to the
 * rows of a table beyond the first 500. The print page leaves a numbered marker row in their
 * place, then swaps each marker for rows written in turns with pauses between. The word processor
 * file draws them at once into a detached element, copies the style rules onto the elements and
 * saves the serialized result.
 */
import { type ComponentChildren, render } from 'preact';
import { renderToString } from 'preact-render-to-string';
import { dotted } from '#core/dotted.ts';
import { saveFile } from '#core/files/save-file.ts';
import { lang } from '#core/language.ts';
import { escapeHtml } from '#core/outside-text/escape-html.ts';
import { formatCalendarDate, formatDateTime } from '#core/time/dates.ts';
import { pause } from '#core/time/pause.ts';
import { WORDS } from '#ui/common-words.ts';
import { renderPrintPage } from '../layouts/print-page.tsx';
import { accentProperties } from '../letterhead/colours.ts';
import type { ReportBrand } from './report-brand.ts';
import {
  cellText,
  exportableKpis,
  isFigureColumn,
  isStatementLine,
  type ManagementData,
  type ReportCell,
  type ReportSection,
} from './report.ts';
import styles from './branded-report.css?inline';

/**
 * At four abreast, twelve metrics fill three rows; further ones are left out of the document.
 */
const MOST_METRICS = 12;
const METRICS_ABREAST = 4;
const MOST_PORTRAIT_COLUMNS = 7;
const WORD_NAMESPACES =
  'xmlns:o="urn:schemas-microsoft-com:office:office" xmlns:w="urn:schemas-microsoft-com:office:word" xmlns="http://www.w3.org/TR/REC-html40"';

export interface ManagementOptions {
  moduleLabel: string;
  managementTitle?: string;
  signed?: boolean | undefined;
}

export interface BrandedReport extends ManagementOptions, ManagementData {
  brand: ReportBrand;
  period: string;
}

/**
 * An empty title falls through like an absent one, so the heading has words even when both names
 * are blank.
 */
const titleOf = (options: ManagementOptions) =>
  options.managementTitle || options.moduleLabel || lang('Report', 'Ripoti');

// Tables do the layout throughout, since a word processor knows neither flex nor grid.
function Letterhead({ company, logo, legal, contact, preparedBy }: ReportBrand) {
  return (
    <table class="mgr-letterhead" role="presentation">
      <tr>
        <td class="mgr-logo">
          {logo ? (
            <img src={logo} alt={company} height={52} />
          ) : (
            <div class="mgr-logo-mark">{company.charAt(0).toUpperCase()}</div>
          )}
        </td>
        <td class="mgr-brand">
          <div class="mgr-company">{company}</div>
          {legal && <div class="mgr-sub">{legal}</div>}
          {contact && <div class="mgr-contact">{contact}</div>}
        </td>
        <td class="mgr-generated">
          {lang('Generated', 'Imetolewa')} <b>{formatDateTime(new Date())}</b>
          {preparedBy && <div class="mgr-by">{`${lang('Prepared by', 'Iliyoandaliwa na')}: ${preparedBy}`}</div>}
        </td>
      </tr>
    </table>
  );
}

function Figures({ kind, figures }: { kind: string; figures: ManagementData['metrics'] }) {
  if (figures.length === 0) return null;
  const rowCount = Math.ceil(figures.length / METRICS_ABREAST);
  // Ten figures give rows of 4, 4 and 2; the last row is not padded with empty cells.
  const rows = Array.from({ length: rowCount }, (_, row) =>
    figures.slice(row * METRICS_ABREAST, (row + 1) * METRICS_ABREAST),
  );
  return (
    <table class={kind} role="presentation">
      {rows.map((row) => (
        <tr>
          {row.map(({ label, value }) => (
            <td>
              <div>{label}</div>
              <b>{cellText(value)}</b>
            </td>
          ))}
        </tr>
      ))}
    </table>
  );
}

/** 27 Dec 2026. What is no longer stays on one line, so that a ledger's entry needs no more. */
const LONGEST_DATE = 11;

const ROW_LOOKS: Record<string, string | undefined> = {
  heading: 'mgr-total',
  subtotal: 'mgr-total',
  total: 'mgr-total mgr-ruled',
};

/** More rows than these are drawn some at a time, so that the page answers meanwhile. */
const ROWS_IN_A_TURN = 500;

/**
 * Judges each column by the first 500 rows, whichever rows are being drawn. Every turn of a long
 * table thus gets the same classes as its head, and the cost of a turn does not grow with the
 * table.
 */
const figureColumns = (section: ReportSection) => {
  const first = { ...section, rows: section.rows.slice(0, ROWS_IN_A_TURN) };
  return section.headers.map((_header, column) => (isFigureColumn(first, column) ? 'mgr-figure' : undefined));
};

function drawCells(row: ReportCell[], looks: readonly (string | undefined)[]) {
  // Goes by the columns and not by the row, so a short row still gets a cell under each header and
  // surplus cells are dropped.
  return looks.map((look, column) => {
    const text = cellText(row[column]);
    // A figure column keeps its class whatever the length of its text. Elsewhere, 11 characters
    // count as short and 12 do not.
    return <td class={look ?? (text.length <= LONGEST_DATE ? 'mgr-short' : undefined)}>{text}</td>;
  });
}

interface RowsProps {
  section: ReportSection;
  start?: number;
  end?: number;
}

function Rows({ section, start = 0, end = start + ROWS_IN_A_TURN }: RowsProps) {
  const { rows, rowKinds, headers } = section;
  const looks = figureColumns(section);
  /** A heading runs on over the empty cells beside it. */
  function heading(row: ReportCell[]) {
    // Finds the first later cell with text. With four headers and text only in cells 0 and 3, the
    // heading spans 3 columns and one drawn cell follows, which makes 4 again. With no later text
    // it spans the whole table and the slice after it is empty.
    const next = row.findIndex((cell, column) => column > 0 && cellText(cell));
    const span = next < 0 ? headers.length : next;
    return [<td colSpan={span}>{cellText(row[0])}</td>, ...drawCells(row, looks).slice(span)];
  }
  return (
    <>
      {rows.slice(start, end).map((row, index) => {
        // The row's index in the whole section, which the row kinds go by. The bare index starts
        // at 0 again in each turn, so row 500 would take the look of row 0.
        const place = start + index;
        // A statement line's class wins over the look of its kind. A row without a kind looks up
        // "none", which has no entry, and so gets no class.
        return (
          <tr class={isStatementLine(section, place) ? 'mgr-line' : ROW_LOOKS[rowKinds?.[place] ?? 'none']}>
            {rowKinds?.[place] === 'heading' ? heading(row) : drawCells(row, looks)}
          </tr>
        );
      })}
    </>
  );
}

interface SectionProps {
  section: ReportSection;
  isTitled: boolean;
  /** Stands where the rows after the first ones are to be written. */
  rest: ComponentChildren;
  /** What ends the report, under its last table. */
  ending?: ComponentChildren;
}

/**
 * The rest must stand between the first rows and the totals, because rows or a marker put there
 * keep the table in order. Totals are dropped when there are no rows, and the "No data" line takes
 * their place.
 */
function Section({ section, isTitled, rest, ending }: SectionProps) {
  const { title, headers, rows, totals } = section;
  const looks = figureColumns(section);
  return (
    <>
      {isTitled && <h2 class="mgr-section-title">{title}</h2>}
      <div class="mgr-scroll">
        <table class="mgr-table">
          <thead>
            <tr>
              {headers.map((header, column) => (
                <th class={looks[column]}>{header}</th>
              ))}
            </tr>
          </thead>
          <tbody>
            <Rows section={section} />
            {rest}
            {rows.length === 0 && (
              <tr>
                <td colSpan={headers.length}>{lang('No data', 'Hakuna data')}</td>
              </tr>
            )}
            {totals && rows.length > 0 && <tr class="mgr-total mgr-ruled">{drawCells(totals, looks)}</tr>}
            {ending && (
              <tr class="mgr-ending">
                <td colSpan={headers.length}>{ending}</td>
              </tr>
            )}
          </tbody>
        </table>
      </div>
    </>
  );
}

function Signature({ preparedBy, signature }: ReportBrand) {
  return (
    <div class="mgr-signature">
      {signature && <img src={signature} alt="" height={44} />}
      <div>{`${lang('Prepared by', 'Imeandaliwa na')}: ${preparedBy}`}</div>
    </div>
  );
}

/**
 * Sections without headers are not drawn. The body numbers its markers by this filtered list and
 * the page writer looks them up in it, so both must use the same filter or rows land in the wrong
 * table.
 */
const tablesOf = ({ sections }: ManagementData) => sections.filter(({ headers }) => headers.length > 0);

type DrawRest = (section: ReportSection, place: number) => ComponentChildren;

/**
 * Carries on from where the first rows stop and draws up to the end in one go.
 */
const atOnce: DrawRest = (section) => <Rows section={section} start={ROWS_IN_A_TURN} end={section.rows.length} />;

function BrandedBody({ drawRest = atOnce, ...report }: BrandedReport & { drawRest?: DrawRest }) {
  const { brand, period, moduleLabel } = report;
  // What the page's title has said, the heading of a lone section need not repeat.
  const said = [titleOf(report), moduleLabel];
  const meta = [
    { label: WORDS.period(), value: period || lang('All time', 'Muda wote') },
    { label: lang('Module', 'Moduli'), value: moduleLabel },
    { label: lang('Generated', 'Imetolewa'), value: formatCalendarDate(new Date()) },
  ];
  const sections = tablesOf(report);
  // Goes under the last table, or straight after the metrics when the report has no tables.
  const ending = (
    <>
      {report.signed && <Signature {...brand} />}
      <div class="mgr-foot">{dotted(brand.company, brand.contact)}</div>
    </>
  );
  return (
    <>
      <Letterhead {...brand} />
      <div class="mgr-title">
        <h1>{titleOf(report)}</h1> <span>{period}</span>
      </div>
      <Figures kind="mgr-meta" figures={meta} />
      <Figures kind="mgr-metrics" figures={exportableKpis(report.metrics).slice(0, MOST_METRICS)} />
      {sections.map((section, place) => (
        <Section
          section={section}
          rest={section.rows.length > ROWS_IN_A_TURN && drawRest(section, place)}
          isTitled={!said.includes(section.title)}
          ending={place === sections.length - 1 && ending}
        />
      ))}
      {sections.length === 0 && ending}
    </>
  );
}

/** Colours are written in, since a word processor does not read style variables. */
function brandedStyles({ accent }: ReportBrand): string {
  const colours: Record<string, string> = { ...accentProperties(accent), '--mgr-brand': accent };
  // Replaces only plain references such as var(--mgr-brand). A name without a colour here stays as
  // it was, and so does a reference with a fallback value, which the pattern does not match.
  const sheet = styles.replaceAll(/var\((--[\w-]+)\)/g, (variable, name: string) => colours[name] ?? variable);
  return `:root{--mgr-brand:${accent}}${sheet}`;
}

/**
 * One table of eight columns or more turns the whole document to landscape.
 */
const isWide = ({ sections }: BrandedReport) => sections.some(({ headers }) => headers.length > MOST_PORTRAIT_COLUMNS);

/**
 * Must match the marker exactly as it is rendered, so another attribute or any content in that row
 * would leave it in the page. The group matters too: split keeps what it captures, which is how
 * the table's number survives.
 */
const REST = /<tr data-rest="(\d+)"><\/tr>/;

/** Writes a long table some rows at a time, so that the page answers meanwhile. */
export async function managementPageHtml(report: BrandedReport): Promise<string> {
  // Only tables of more than 500 rows ask for a marker; shorter ones are already complete in this
  // page.
  const page = renderPrintPage({
    title: titleOf(report),
    accent: report.brand.accent,
    styles: brandedStyles(report.brand),
    landscape: isWide(report),
    bodyClass: 'mgr',
    content: <BrandedBody {...report} drawRest={(_section, place) => <tr data-rest={place} />} />,
  });
  const tables = tablesOf(report);
  const written: string[] = [];
  // Between the parts stand the places of the tables whose rows go there.
  for (const [index, part] of page.split(REST).entries()) {
    // Split alternates page text with captured numbers: even places hold HTML to be written as it
    // is, odd ones the number of a table.
    const section = index % 2 === 1 ? tables[Number(part)] : undefined;
    if (!section) written.push(part);
    // Starts at 500 since the page already holds the rows before. For 1,200 rows it takes two
    // turns, 500 to 999 and 1,000 to 1,199.
    for (let start = ROWS_IN_A_TURN; section && start < section.rows.length; start += ROWS_IN_A_TURN) {
      await pause(0);
      written.push(renderToString(<Rows section={section} start={start} />));
    }
  }
  return written.join('');
}

/** Word processors read an element's own style, and little of a style sheet. */
function writeStylesIn(body: HTMLElement, css: string): void {
  const sheet = new CSSStyleSheet();
  sheet.replaceSync(css);
  for (const rule of sheet.cssRules) {
    // Only top-level style rules are copied; those nested in a media query, for instance, are
    // passed over.
    if (!(rule instanceof CSSStyleRule)) continue;
    for (const element of body.querySelectorAll<HTMLElement>(rule.selectorText)) {
      // Rules are added in the order of the sheet, so of two plain declarations for one property
      // the later wins, however specific the earlier selector is. Reordering the style sheet can
      // therefore change this file's look.
      element.style.cssText += rule.style.cssText;
    }
  }
  for (const table of body.querySelectorAll('table')) table.setAttribute('width', '100%');
}

export async function exportWordDoc(report: BrandedReport, fileName: string): Promise<void> {
  const body = document.createElement('body');
  body.className = 'mgr';
  // Draws into an element that is not in the page, because matching selectors needs real elements
  // and not a string.
  render(
    <div class="paper">
      <BrandedBody {...report} />
    </div>,
    body,
  );
  // Has to run after the body is drawn and before it is serialized, or the styles miss the file.
  writeStylesIn(body, brandedStyles(report.brand));
  // A4 in points, with the sides swapped for landscape.
  const paper = isWide(report)
    ? 'size:841.9pt 595.3pt;mso-page-orientation:landscape;margin:36pt'
    : 'size:595.3pt 841.9pt;margin:36pt';
  // One word processor knows the nameless page only, and another the named one.
  const frame = `@page{${paper}}@page Paper{${paper}}.paper{page:Paper}body{font:9.5pt Calibri,Arial,sans-serif}`;
  // The head is joined as text, so the title is escaped by hand; the serializer does that for the
  // body.
  const head = `<meta charset="utf-8"><title>${escapeHtml(titleOf(report))}</title><style>${frame}</style>`;
  const html = `<html ${WORD_NAMESPACES}><head>${head}</head>${new XMLSerializer().serializeToString(body)}</html>`;
  // The leading byte order mark tells the reader that the text is Unicode, which a Blob writes as
  // UTF-8.
  await saveFile(new Blob(['\uFEFF', html], { type: 'application/msword' }), fileName);
}
