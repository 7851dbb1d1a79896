/*
 * Prints tables under the company's name, with a title, the time and lines to sign on.
 * `printTable` turns a report's cells into text and picks the paper's direction, then passes the
 * table to `printRegister`, which opens the window and puts the finished page into it.
 */
import type { ComponentChildren } from 'preact';
import { lang } from '#core/language.ts';
import { companyName } from '#core/session/session-store.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { PlainTable } from '#documents/layouts/plain-table.tsx';
import { renderPrintPage } from '#documents/layouts/print-page.tsx';
import { openDocumentWindow, presentHtmlInWindow } from '#documents/output/document-window.ts';
import { cellText, type ReportSection } from '#documents/reports/report.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import styles from './print-table.css?inline';

const INK = '#17202e';
/**
 * Counted on the headers: 8 columns still print upright, and 9 turn the page to landscape.
 */
const MOST_PORTRAIT_COLUMNS = 8;

type PrintTable = Pick<ReportSection, 'headers' | 'rows'>;

function Register({ title, children }: { title: string; children: ComponentChildren }) {
  return (
    <>
      <header>
        {companyName() && <strong>{companyName()}</strong>}
        <h1>{title}</h1>
        <small>{formatDateTime(new Date())}</small>
      </header>
      {children}
      <footer>
        <div>{lang('Prepared by', 'Imeandaliwa na')}</div>
        <div>{lang('Checked by', 'Imekaguliwa na')}</div>
        <div>{WORDS.date()}</div>
      </footer>
    </>
  );
}

/** Any tables over three lines to sign on. Call it inside the click. */
export function printRegister(title: string, tables: ComponentChildren, landscape: boolean): void {
  // The window comes before the content, because browsers tend to block one that is opened after
  // the click has been handled. An `await` ahead of this line could have that effect.
  const target = openDocumentWindow();
  // A window that could not open shows as closed, and nothing is rendered for it.
  if (target.closed) {
    toast(lang('Allow pop-ups', 'Ruhusu pop-ups'), 'error');
    return;
  }
  const content = <Register title={title}>{tables}</Register>;
  presentHtmlInWindow(
    target,
    renderPrintPage({ title, accent: INK, styles, landscape, bodyClass: 'register', content }),
    () => target.focus(),
  );
}

export function printTable(title: string, { headers, rows }: PrintTable): void {
  const table = <PlainTable headers={headers} rows={rows.map((row) => row.map((cell) => cellText(cell)))} />;
  printRegister(title, table, headers.length > MOST_PORTRAIT_COLUMNS);
}
