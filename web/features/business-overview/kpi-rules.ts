import { isWhollyCredited } from '#contract/accounting/document-status.ts';
import { type FiscalState, fiscalState, isFromEarlierBooks } from '#contract/accounting/fiscal-state.ts';
import { calendarDay, lastSixMonths } from '#contract/calendar-day.ts';
import { percentChange } from '#contract/ledger/report-period.ts';
import { sumBy } from '#contract/money.ts';
import { wholePercentOf } from '#contract/numbers.ts';
import { isIssued } from '#contract/reporting/customer-ranking.ts';
import type { Contact, Employee, OverviewInvoice, Receipt } from './overview-sources.ts';

const CLOSED_LEAD = new Set(['customer', 'won', 'closed_won', 'lost', 'closed_lost']);

/** The records of this month and the five before it, oldest month first. */
function byRecentMonth<Row>(rows: readonly Row[], dateOf: (row: Row) => string | undefined, today: string): Row[][] {
  const byMonth = Map.groupBy(rows, (row) => calendarDay(dateOf(row)).slice(0, 7));
  return lastSixMonths(today).map((month) => byMonth.get(month.slice(0, 7)) ?? []);
}

/** How a count grew to `total`, from the months in which its records came. */
function growth(total: number, months: unknown[][]): number[] {
  let level = Math.max(0, total - months.flat().length);
  return months.map((added) => (level += added.length));
}

const lastMoved = (invoice: OverviewInvoice) => invoice.paidDate || invoice.updatedAt || invoice.issueDate;

/** For a member who may not read the payments: all that an invoice was paid counts when it was last paid. */
export function receiptsOnInvoices(invoices: readonly OverviewInvoice[]): Receipt[] {
  return invoices
    .filter(({ status }) => status === 'paid' || status === 'partially_paid')
    .map((invoice) => ({
      invoiceId: invoice.invoiceId,
      paidOn: lastMoved(invoice),
      amount: invoice.receivedAmount ?? invoice.paidAmount ?? 0,
    }));
}

/** One may stand for many. */
export const countOf = (rows: readonly { count?: number | undefined }[]) => sumBy(rows, ({ count = 1 }) => count);

export function moneyReceived(receipts: readonly Receipt[], today: string) {
  const paid = receipts.filter(({ amount }) => amount > 0);
  const months = byRecentMonth(paid, (receipt) => receipt.paidOn, today);
  const series = months.map((own) => sumBy(own, (receipt) => receipt.amount));
  const [lastMonth = 0, thisMonth = 0] = series.slice(-2);
  const change = percentChange(thisMonth, lastMonth) ?? (thisMonth > 0 ? 100 : 0);
  const byPaper = Map.groupBy(months.at(-1) ?? [], (receipt) => receipt.invoiceId ?? receipt);
  const papers = [...byPaper.values()].flatMap(([first]) => first ?? []);
  const deposits = countOf(papers.filter(({ isDeposit }) => isDeposit));
  return { thisMonth, invoices: countOf(papers) - deposits, deposits, series, change };
}

export function customersAndLeads(customers: readonly Contact[], leads: readonly Contact[], today: string) {
  const activeLeads = leads.filter((lead) => !CLOSED_LEAD.has(lead.status?.toLowerCase() ?? '')).length;
  const total = customers.length + activeLeads;
  const months = byRecentMonth([...customers, ...leads], (contact) => contact.createdAt, today);
  return { customers: customers.length, activeLeads, series: total > 0 ? growth(total, months) : [] };
}

export function workforce(employees: readonly Employee[], today: string) {
  return {
    count: employees.length,
    payroll: sumBy(employees, (employee) => employee.salary),
    series: growth(
      employees.length,
      byRecentMonth(employees, (employee) => employee.hiredAt, today),
    ),
  };
}

function countFiscalStates(invoices: readonly OverviewInvoice[]) {
  const inState = (state: FiscalState) => countOf(invoices.filter((invoice) => fiscalState(invoice) === state));
  const fiscalised = inState('submitted');
  const failed = inState('failed');
  const issued = countOf(invoices);
  return {
    issued,
    fiscalised,
    failed,
    pending: issued - fiscalised - failed,
    rate: wholePercentOf(fiscalised, issued),
  };
}

/** Neither what was taken back whole nor what earlier books had filed waits for a receipt. */
export function fiscalCompliance(invoices: readonly OverviewInvoice[], today: string) {
  const issued = invoices.filter(
    ({ totalAmount, creditedAmount, ...invoice }) =>
      isIssued(invoice) && !isWhollyCredited({ totalAmount, creditedAmount }) && !isFromEarlierBooks(invoice),
  );
  return {
    ...countFiscalStates(issued),
    series: byRecentMonth(issued, lastMoved, today).map((own) => countFiscalStates(own).rate),
  };
}
