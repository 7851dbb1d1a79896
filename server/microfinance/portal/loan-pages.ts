import { html } from 'hono/html';
import { today } from '#contract/calendar-day.ts';
import type { Loan, Payment } from '#contract/microfinance/loan.ts';
import { shillings } from '../client-messages.ts';
import { dated, figure } from '../loan-documents/typesetting.ts';
import { installmentsOf, summaryOf } from './own-loans.ts';

type Cell = string | number;

const STYLES =
  'h1{font-size:20px;margin:0}h2{font-size:14px;margin:18px 0 6px}p{margin:4px 0 14px;color:#555}' +
  'table{width:100%;border-collapse:collapse;font-size:12px}th,td{padding:6px 8px;border-bottom:1px solid #ddd;text-align:left}' +
  'th{background:#f1f3f5}.figure{text-align:right}';

const classOf = (cell: Cell | undefined) => (typeof cell === 'number' ? 'figure' : '');
const inWords = (stored: string) => stored.replaceAll('_', ' ');

function table(title: string, headers: string[], rows: Cell[][]) {
  const headings = headers.map((header, index) => html`<th class="${classOf(rows[0]?.[index])}">${header}</th>`);
  const cellsOf = (row: Cell[]) =>
    row.map((cell) => html`<td class="${classOf(cell)}">${typeof cell === 'number' ? figure(cell) : cell}</td>`);
  const lines = rows.map(
    (row) =>
      html`<tr>
        ${cellsOf(row)}
      </tr>`,
  );
  return html`<h2>${title}</h2>
    <table>
      <thead>
        <tr>
          ${headings}
        </tr>
      </thead>
      <tbody>
        ${lines}
      </tbody>
    </table>`;
}

function scheduleTable(loan: Loan) {
  const rows = installmentsOf(loan).map((line) => [
    String(line.installmentNumber),
    dated(line.dueDate),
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

function page(title: string, lender: string, loan: Loan, sections: unknown[]): Response {
  const { principalAmount, totalRepayable, totalPaid, outstandingBalance } = summaryOf(loan);
  const figures = [principalAmount, totalRepayable, totalPaid, outstandingBalance].map(shillings);
  const document = html`<!doctype html>
    <html lang="en">
      <head>
        <meta charset="utf-8" />
        <title>${title}</title>
        <style>${STYLES}</style>
      </head>
      <body>
        <h1>${lender}: ${title}</h1>
        <p>${[loan.clientName, loan.loanNumber, loan.productName, dated(today())].join(' · ')}</p>
        ${table('Summary', ['Principal', 'Total repayable', 'Repaid', 'Outstanding'], [figures])} ${sections}
      </body>
    </html>`;
  return new Response(String(document), { headers: { 'content-type': 'text/html; charset=utf-8' } });
}

export function schedulePage(lender: string, loan: Loan): Response {
  return page('Repayment Schedule', lender, loan, [scheduleTable(loan)]);
}

export function statementPage(lender: string, loan: Loan, payments: readonly Payment[]): Response {
  const rows = payments.map(({ paymentDate, paymentNumber, method, reference = '', totalAmount }) => [
    dated(paymentDate),
    paymentNumber,
    inWords(method),
    reference,
    totalAmount,
  ]);
  const received = table('Payments received (TSh)', ['Date', 'Receipt', 'Method', 'Reference', 'Amount'], rows);
  return page('Loan Statement', lender, loan, [received, scheduleTable(loan)]);
}
