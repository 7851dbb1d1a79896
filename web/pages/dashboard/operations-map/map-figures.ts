/*
 * Turns loaded business data into the short lines shown in the map's boxes, each with a label, a
 * value and a tone. Every exported function takes one kind of data and returns only the boxes that
 * it can fill, so the results can be merged without overwriting one another. Counts and amounts
 * come mostly from shared rules, while the stock levels and the test for lateness are worked out
 * here.
 */
import { tradeOf } from '#contract/accounting/old-debts.ts';
import { calendarDay, today } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';
import { isIssued } from '#contract/reporting/customer-ranking.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { countOf, customersAndLeads, fiscalCompliance, workforce } from '#features/business-overview/kpi-rules.ts';
import { fmtTsh } from '#features/business-overview/overview-formats.ts';
import type { Contact, Employee, OverviewInvoice } from '#features/business-overview/overview-sources.ts';
import { computeKPIs } from '#features/financial-data/financial-kpis.ts';
import type { YearsResults } from '#features/financial-data/snapshot.ts';
import type { StockItem } from '#features/financial-data/stock-items.ts';
import { gainTone } from '#ui/theme/tone.ts';
import type { Tone } from '#ui/theme/tone.ts';
import type { BoxId } from './map-layout.ts';

/**
 * Stands in for an item whose own reorder level is missing or 0.
 */
const USUAL_REORDER_LEVEL = 5;

/**
 * Partial, because a box without an answer has no key at all, which differs from a box with an
 * empty list of lines.
 */
export type BoxFigures = Partial<Record<BoxId, [label: string, value: string | number, tone: Tone][]>>;

/**
 * A count of 0 is good news and turns to success. The given tone applies from 1 upwards.
 */
const whenAny = (count: number, tone: Tone) => (count > 0 ? tone : 'success');

/** Of the current year, like the cards above the map. */
export function ledgerFigures(books: YearsResults): BoxFigures {
  const { totalExpenses, netProfit, cashBalance, accountsReceivable } = computeKPIs(books);
  const { costOfSales, operatingExpenses } = books.profitLoss;
  // Counts the accounts that moved. A negative amount, such as a reversal larger than the cost,
  // still counts, and only exactly 0 is left out.
  const spentOn = [...costOfSales.lines, ...operatingExpenses.lines].filter((line) => line.amount !== 0);
  // Net profit goes into both boxes from the same number, so the two cannot disagree.
  return {
    expenses: [
      [lang('Total Expenses', 'Jumla ya Matumizi'), fmtTsh(totalExpenses), 'danger'],
      [lang('Expense Accounts', 'Akaunti za Matumizi'), spentOn.length + lang(' active', ' hai'), 'warning'],
      [lang('Net Position', 'Faida Halisi'), fmtTsh(netProfit), gainTone(netProfit)],
    ],
    accounting: [
      [lang('Cash & Bank', 'Fedha na Benki'), fmtTsh(cashBalance), 'info'],
      [lang('Receivables', 'Madeni ya Wateja'), fmtTsh(accountsReceivable), 'warning'],
      [lang('Net Profit', 'Faida Halisi'), fmtTsh(netProfit), gainTone(netProfit)],
    ],
  };
}

export function stockFigures(items: readonly StockItem[]): BoxFigures {
  // A negative quantity lowers the total: -2 pieces at a cost of 1,000 take 2,000 off.
  const value = fmtTsh(sumBy(items, (item) => item.quantity * item.unitCost));
  // Quantities below 0 count as out of stock too.
  const out = items.filter((item) => item.quantity <= 0).length;
  // Starts above 0, so no item is both low and out, and low + out counts each item once. With a
  // reorder level of 10, a quantity of 10 is low and 11 is not. With a level of 0 the usual 5
  // applies, which is why the fallback uses || and not ??.
  const low = items.filter(
    (item) => item.quantity > 0 && item.quantity <= (item.reorderLevel || USUAL_REORDER_LEVEL),
  ).length;
  // Low items still count as available in the ecommerce box: of 20 items with 3 low and 2 out, it
  // shows 18.
  return {
    inventory: [
      [lang('Total SKUs', 'Aina za Bidhaa'), items.length, 'info'],
      [lang('Stock Value', 'Thamani ya Stoki'), value, 'success'],
      [lang('Low / Out of Stock', 'Chache / Zimeisha'), `${low} / ${out}`, whenAny(low + out, 'danger')],
    ],
    procurement: [
      [lang('Products Tracked', 'Zinazofuatiliwa'), items.length, 'info'],
      [lang('Total Stock Value', 'Thamani Yote'), value, 'success'],
      [
        lang('Needs Reorder', 'Za Kuagiza'),
        lang(counted(low + out, 'item'), `bidhaa ${low + out}`),
        whenAny(low + out, 'warning'),
      ],
    ],
    ecommerce: [
      [lang('Products Available', 'Bidhaa Zilizopo'), items.length - out, 'success'],
      [lang('Out of Stock', 'Zimeisha'), out, whenAny(out, 'danger')],
      [lang('Catalog Value', 'Thamani ya Katalogi'), value, 'warning'],
    ],
  };
}

/** A part payment gives a late invoice another status, but leaves it late. */
function isLate(invoice: OverviewInvoice): boolean {
  // A missing outstanding amount is read as nothing owed.
  const isOwed = isIssued(invoice) && (invoice.outstandingAmount ?? 0) > 0;
  // The status overdue is enough by itself. Otherwise the invoice must be issued, still owed and
  // past its due date: one due today is not late yet, and one without a due date never becomes
  // late this way.
  return invoice.status === 'overdue' || (isOwed && !!invoice.dueDate && calendarDay(invoice.dueDate) < today());
}

export function invoiceFigures(invoices: readonly OverviewInvoice[]): BoxFigures {
  const { issued, fiscalised, pending, failed } = fiscalCompliance(invoices, today());
  // Filtered with isLate and not by status alone, so that partly paid late invoices are included.
  const overdue = countOf(invoices.filter(isLate));
  return {
    sales: [
      [lang('Invoices Issued', 'Ankara Zilizotolewa'), issued, 'info'],
      [
        lang('Invoiced', 'Thamani ya Ankara'),
        fmtTsh(sumBy(tradeOf(invoices.filter(isIssued)), (invoice) => invoice.totalAmount)),
        'success',
      ],
      [lang('Overdue', 'Zimechelewa'), overdue, whenAny(overdue, 'danger')],
    ],
    tra: [
      [lang('Fiscalized', 'Zenye Risiti'), fiscalised, 'success'],
      [lang('Pending', 'Zinazosubiri'), pending, whenAny(pending, 'warning')],
      [lang('Failed', 'Zilizoshindwa'), failed, whenAny(failed, 'danger')],
    ],
  };
}

export function contactFigures(contacts: { customers: Contact[]; leads: Contact[] }): BoxFigures {
  // Today is passed in, so the shared rule does not have to read the clock itself.
  const { customers, activeLeads } = customersAndLeads(contacts.customers, contacts.leads, today());
  return {
    crm: [
      [lang('Customers', 'Wateja'), customers, 'success'],
      [lang('Active Leads', 'Watarajiwa'), activeLeads, 'info'],
    ],
  };
}

export function staffFigures(employees: readonly Employee[]): BoxFigures {
  const { count, payroll } = workforce(employees, today());
  return {
    hr: [
      [lang('Employees', 'Wafanyakazi'), count, 'info'],
      [lang('Monthly Payroll', 'Mishahara kwa Mwezi'), fmtTsh(payroll), 'warning'],
    ],
  };
}
