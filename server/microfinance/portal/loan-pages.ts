/*
 * Renders a loan's repayment schedule and its statement as whole HTML pages with English and
 * Swahili headings. Both exported functions go through page, which prints the summary first and
 * then the sections it is handed. Every block is built by table, and the figures come from
 * installmentsOf and summaryOf, so the loan must already be up to date when it is passed in.
 */
import { type ComponentChildren, h } from 'preact';
import { renderToString } from 'preact-render-to-string';
import { today, formatDayFirst } from '#contract/calendar-day.ts';
import type { Loan, Payment } from '#contract/microfinance/loans/loan.ts';
import { roundMoney } from '#contract/money.ts';
import { readable } from '#server/platform/language.ts';
import { BORROWER_WORDS } from '../borrower-words.ts';
import { shillings } from '../client-messages.ts';
import { figure } from '../loan-documents/typesetting.ts';
import { installmentsOf, summaryOf } from './own-loans.ts';

/**
 * The type decides the look: a number is right-aligned and goes through figure, while a string is
 * printed as it stands on the left.
 */
type Cell = string | number;

const STYLES = 'table{width:100%;border-collapse:collapse}th,td{padding:6px 8px;border-bottom:1px solid #ddd}';

const aligned = (cell: Cell | undefined) => ({ align: typeof cell === 'number' ? 'right' : 'left' });

function table(title: string, headers: string[], rows: Cell[][]): ComponentChildren {
  // A heading takes its alignment from the cell below it in the first row, so a column must hold
  // one type throughout. With no rows it falls to the left.
  const headings = headers.map((header, index) => {
    // 'Due date / Tarehe' becomes two lines in one heading. '#' has no second part, so no line
    // break is added.
    const [english, ...swahili] = header.split(' / ');
    return h('th', aligned(rows[0]?.[index]), english, swahili.length > 0 && h('br', null), swahili);
  });
  const cellsOf = (row: Cell[]) =>
    row.map((cell) => h('td', aligned(cell), typeof cell === 'number' ? figure(cell) : cell));
  const none = h('tr', null, h('td', { colSpan: headers.length }, 'None yet / Bado hakuna'));
  const lines = rows.length > 0 ? rows.map((row) => h('tr', null, cellsOf(row))) : none;
  return [h('h2', null, title), h('table', null, h('thead', null, h('tr', null, headings)), h('tbody', null, lines))];
}

function scheduleTable(loan: Loan) {
  // The cells must stay in the order of the headers below. The instalment number is made a string
  // to keep it out of figure. Charges are what remains: 115 due with 100 principal and 10 interest
  // leaves 5.
  const rows = installmentsOf(loan).map((line) => [
    String(line.installmentNumber),
    formatDayFirst(line.dueDate),
    line.principalDue,
    line.interestDue,
    // Fees, and the penalties of a late instalment.
    roundMoney(line.totalDue - line.principalDue - line.interestDue),
    line.totalDue,
    line.totalPaid,
    BORROWER_WORDS[line.status] ?? line.status,
  ]);
  return table(
    'Repayment schedule / Ratiba ya marejesho (TSh)',
    [
      '#',
      'Due date / Tarehe',
      'Principal / Mtaji',
      'Interest / Riba',
      'Charges / Ada',
      'Total due / Jumla',
      'Paid / Kilicholipwa',
      'Status / Hali',
    ],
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
    table(
      'Summary / Muhtasari',
      ['Principal / Mtaji', 'Total repayable / Jumla ya kulipa', 'Repaid / Kilicholipwa', 'Outstanding / Deni'],
      [figures],
    ),
    sections,
  );
  return new Response(readable(`<!doctype html>${renderToString(h('html', { lang: 'en' }, head, body))}`), {
    headers: { 'content-type': 'text/html; charset=utf-8' },
  });
}

export function schedulePage(lender: string, loan: Loan): Response {
  return page('Repayment Schedule / Ratiba ya Marejesho', lender, loan, [scheduleTable(loan)]);
}

/**
 * The payments are printed in the order given and are not matched against the loan, so the caller
 * must pass this loan's own.
 */
export function statementPage(lender: string, loan: Loan, payments: readonly Payment[]): Response {
  const rows = payments.map(({ paymentDate, paymentNumber, method, reference = '', totalAmount }) => [
    formatDayFirst(paymentDate),
    paymentNumber,
    BORROWER_WORDS[method] ?? method,
    reference,
    totalAmount,
  ]);
  const received = table(
    'Payments received / Malipo yaliyopokelewa (TSh)',
    ['Date / Tarehe', 'Receipt / Risiti', 'Method / Njia', 'Reference / Rejea', 'Amount / Kiasi'],
    rows,
  );
  return page('Loan Statement / Taarifa ya Mkopo', lender, loan, [received, scheduleTable(loan)]);
}
