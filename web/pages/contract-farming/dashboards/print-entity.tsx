/*
 * Turns a record's dashboard content into a PDF. printRecord finds the dashboard by kind, loads
 * the content and then the brand, and hands both to savePdf with a header and footer drawn for
 * each page. Page lays out the same tiles and sections that the content describes, so there is no
 * separate print layout per kind.
 */
import { today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { PlainTable } from '#documents/layouts/plain-table.tsx';
import { savePdf } from '#documents/pdf/capture-pdf.ts';
import { loadReportBrand, type ReportBrand } from '#documents/reports/report-brand.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { isFigureColumn } from '../frame/figure-column.ts';
import { DASHBOARDS, loadContent } from './dashboard-content.ts';
import { cellText, type DashboardContent } from './dashboard.ts';
import styles from './print-entity.css?inline';

/**
 * The tiles become a table with a single row. Its alignment is judged by the value alone, because
 * a caption such as 'of 20' after 12 would stop the text from counting as a figure. Sections
 * without rows are left out, heading included.
 */
function Page({ title, subtitle, tiles, sections }: DashboardContent) {
  return (
    <>
      <h1>{title}</h1>
      <p>{subtitle}</p>
      <PlainTable
        headers={tiles.map(({ label }) => label)}
        figures={tiles.map(({ value }) => isFigureColumn([value]))}
        rows={[tiles.map(({ value, caption = '' }) => `${value} ${caption}`)]}
      />
      {sections
        .filter(({ rows }) => rows.length > 0)
        .map(({ title: heading, rows, columns }) => (
          <>
            <h2>{heading}</h2>
            <PlainTable
              headers={columns.map(({ header }) => header)}
              figures={columns.map(({ isFigure }) => isFigure)}
              rows={rows.map((cells) => cells().map((cell) => cellText(cell) || '—'))}
            />
          </>
        ))}
    </>
  );
}

/**
 * The logo, legal line and contact line are each optional and leave no empty element behind.
 */
function Letterhead({ company, logo, legal, contact }: ReportBrand) {
  return (
    <div class="letterhead">
      {logo && <img src={logo} alt="" />}
      <div>
        <strong>{company}</strong>
        {[legal, contact].filter(Boolean).map((line) => (
          <div>{line}</div>
        ))}
      </div>
    </div>
  );
}

/**
 * Keeps letters, marks and digits of any script and joins the runs with hyphens: 'expense_group'
 * with the title 'Seeds & Bags' gives 'expense-group-seeds-bags'. The underscore separates words
 * too.
 */
const fileNameOf = (kind: string, title: string) =>
  `${kind} ${title}`
    .toLowerCase()
    .match(/[\p{L}\p{M}\d]+/gu)
    ?.join('-');

export async function printRecord(kind: string, id: string): Promise<void> {
  const dashboard = DASHBOARDS.get(kind);
  // An unknown kind and a kind without a paper heading end in the same message, before anything is
  // loaded.
  if (!dashboard?.paper)
    return toast(lang('Print template not available for this item.', 'Hiki hakina kiolezo cha kuchapisha.'), 'info');
  const content = await loadContent(dashboard, id);
  // Without content there is nothing to print, so no brand is loaded and no file is saved.
  if (!content) return;
  const heading = lang(...dashboard.paper);
  const brand = await loadReportBrand();
  await savePdf(`${fileNameOf(kind, content.title)}.pdf`, {
    styles,
    content: <Page {...content} />,
    // The first page carries the full letterhead and later pages just the company name, each
    // beside the document's heading.
    header: (page) => (
      <header>
        {page === 1 ? <Letterhead {...brand} /> : <strong>{brand.company}</strong>}
        <span>{heading}</span>
      </header>
    ),
    footer: (page, pageCount) => (
      <footer>
        <span>{formatCalendarDate(today())}</span>
        {`${page}/${pageCount}`}
      </footer>
    ),
  });
}
