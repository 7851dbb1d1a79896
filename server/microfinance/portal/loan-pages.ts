import { type ComponentChildren, h } from 'preact';
import { renderToString } from 'preact-render-to-string';
import { today, formatDayFirst } from '#contract/calendar-day.ts';
import type { Loan, Payment } from '#contract/microfinance/loans/loan.ts';
import { shillings } from '../client-messages.ts';
import { figure } from '../loan-documents/typesetting.ts';
import { installmentsOf, summaryOf } from './own-loans.ts';

type Cell = string | number;

const STYLES = 'table{width:100%;border-collapse:collapse}th,td{padding:6px 8px;border-bottom:1px solid #ddd}';

const aligned = (cell: Cell | undefined) => ({ align: typeof cell === 'number' ? 'right' : 'left' });
const inWords = (stored: string) => stored.replaceAll('_', ' ');

function table(title: string, headers: string[], rows: Cell[][]): ComponentChildren {
  const headings = headers.map((header, index) => h('th', aligned(rows[0]?.[index]), header));
  const cellsOf = (row: Cell[]) =>
    row.map((cell) => h('td', aligned(cell), typeof cell === 'number' ? figure(cell) : cell));
  const lines = rows.map((row) => h('tr', null, cellsOf(row)));
  return [h('h2', null, title), h('table', null, h('thead', null, h('tr', null, headings)), h('tbody', null, lines))];
}

function scheduleTable(loan: Loan) {
  const rows = installmentsOf(loan).map((line) => [
    String(line.installmentNumber),
    formatDayFirst(line.dueDate),
    line.principalDue,
    line.interestDue,
    line.totalDue,
    line.totalPaid,
    line.status,
  ]);
  return table(
    'Repayment schedule (TSh)',
    ['#', 'Due date', 'Principal', 'Interest', 'Total due', 'Paid', 'Status'],
    rows,
  );
}

function page(title: string, lender: string, loan: Loan, sections: ComponentChildren): Response {
  const { principalAmount, totalRepayable, totalPaid, outstandingBalance } = summaryOf(loan);
  const figures = [principalAmount, totalRepayable, totalPaid, outstandingBalance].map(shillings);
  const head = h('head', null, h('title', null, title), h('style', null, STYLES));
  const body = h(
    'body',
    null,
    h('h1', null, title),
    h('p', null, [lender, loan.clientName, loan.loanNumber, loan.productName, formatDayFirst(today())].join(' · ')),
    table('Summary', ['Principal', 'Total repayable', 'Repaid', 'Outstanding'], [figures]),
    sections,
  );
  return new Response(`<!doctype html>${renderToString(h('html', { lang: 'en' }, head, body))}`, {
    headers: { 'content-type': 'text/html; charset=utf-8' },
  });
}

export function schedulePage(lender: string, loan: Loan): Response {
  return page('Repayment Schedule', lender, loan, [scheduleTable(loan)]);
}

export function statementPage(lender: string, loan: Loan, payments: readonly Payment[]): Response {
  const rows = payments.map(({ paymentDate, paymentNumber, method, reference = '', totalAmount }) => [
    formatDayFirst(paymentDate),
    paymentNumber,
    inWords(method),
    reference,
    totalAmount,
  ]);
  const received = table('Payments received (TSh)', ['Date', 'Receipt', 'Method', 'Reference', 'Amount'], rows);
  return page('Loan Statement', lender, loan, [received, scheduleTable(loan)]);
}
