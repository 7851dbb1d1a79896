// An invented hardware shop, always dated up to today.
import { addDays, startOfMonth, today } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';
import type { DayFigures, MonthFigures } from '#contract/reporting/executive-dashboard.ts';
import { receiptsOnInvoices } from '#features/business-overview/kpi-rules.ts';
import type { OverviewInvoice, OverviewSources } from '#features/business-overview/overview-sources.ts';
import type { FinancialKpis } from '#features/financial-data/financial-kpis.ts';
import type { Loadable } from '#ui/feedback/loaded.tsx';

const CUSTOMERS = [
  'Serengeti Builders Ltd',
  'Mwanza Fresh Fish',
  'Zanzibar Beach Lodge',
  'Mbeya Agro Supplies',
  'Dodoma Academy',
];

/**
 * A negative number gives a day to come: daysAgo(-14) is two weeks from today.
 */
const daysAgo = (days: number) => addDays(today(), -days);
/**
 * Wraps plain data as a source that has already loaded, so the overview never waits for it.
 * Reloading does nothing.
 */
const ready = <Data>(data: Data): Loadable<Data> => ({
  state: { value: { status: 'loaded', data } },
  reload: () => undefined,
});
/**
 * Calls make with 0 up to length - 1, in that order, which the running total in sampleDays depends
 * on.
 */
const times = <Row>(length: number, make: (index: number) => Row) => Array.from({ length }, (_, index) => make(index));

function sampleDays(): DayFigures[] {
  let netWorth = 38e6;
  // Runs from the oldest day to today. Day 0 has a revenue of 520,000 and an expense of 500,000,
  // so net worth moves from 38,000,000 to 38,020,000. The sine and cosine add waves to a steady
  // rise, and without random numbers the amounts are the same at each visit.
  return times(365, (index) => {
    const revenue = Math.round(520e3 + index * 900 + 130e3 * Math.sin(index / 17));
    const expense = Math.round(430e3 + index * 560 + 70e3 * Math.cos(index / 11));
    netWorth += revenue - expense;
    return { date: daysAgo(364 - index), revenue, expense, netWorth };
  });
}

function monthsOf(days: DayFigures[]): MonthFigures[] {
  // The first seven characters of a date are its year and month. A Map keeps the order of
  // insertion, so the months come out oldest first, as the days went in. The first and the last
  // month may hold only some of their days.
  return [...Map.groupBy(days, ({ date }) => date.slice(0, 7))].map(([month, own]) => ({
    month,
    revenue: sumBy(own, (day) => day.revenue),
    expenses: sumBy(own, (day) => day.expense),
    cash: 0,
    assets: 0,
  }));
}

function sampleInvoice(index: number): OverviewInvoice {
  // Falls slowly with age, with a ripple from the remainder: index 0 gives 46 * 47,200 = 2,171,200
  // and index 1 gives 52.5 * 47,200 = 2,478,000. It stays above 0 for the sixty invoices made
  // here.
  const totalAmount = (46 - index / 2 + ((index * 7) % 11)) * 47_200;
  // The only unpaid invoice was issued three days ago and is due in eleven, so none is overdue.
  const isOpen = index === 1;
  // Each invoice falls due 14 days after its issue. The minutes run from 10 to 59 and so always
  // have two digits. Of sixty invoices, those with index 1, 24 and 47 are still pending.
  return {
    referenceNumber: `INV-${1290 - index}`,
    customerName: CUSTOMERS[(index * index + (index % 3)) % CUSTOMERS.length],
    status: isOpen ? 'sent' : 'paid',
    issueDate: daysAgo(index * 3),
    updatedAt: `${daysAgo(index * 3)}T07:${10 + (index % 50)}:00Z`,
    dueDate: daysAgo(index * 3 - 14),
    totalAmount,
    paidAmount: isOpen ? 0 : totalAmount,
    fiscalizationStatus: index % 23 === 1 ? 'pending' : 'submitted',
  };
}

/**
 * The totals are written out and not computed, so they must be changed together: 250 - 140 = 110
 * gross, less 54 leaves 56 net, and 56 / 250 is the 22.4 percent.
 */
const BOOKS: FinancialKpis = {
  revenue: 250e6,
  costOfSales: 140e6,
  grossProfit: 110e6,
  expenses: 54e6,
  totalExpenses: 194e6,
  operatingProfit: 56e6,
  ebitda: 61.4e6,
  netProfit: 56e6,
  grossMarginPercent: 44,
  operatingMarginPercent: 22.4,
  cashBalance: 41_250_000,
  accountsReceivable: 12_400_000,
  inventoryBook: 48_900_000,
  fixedAssets: 32_000_000,
  accountsPayable: 9_750_000,
  taxLiabilities: 3_100_000,
  loans: 18_000_000,
};

export function sampleBusiness(): OverviewSources {
  const days = sampleDays();
  const invoices = times(60, sampleInvoice);
  // The two amounts add up to the 7.3e6 used as the total and the net change. Opening cash is
  // derived from the closing balance, 41,250,000 - 7,300,000 = 33,950,000.
  const lines = [21.4e6, -14.1e6].map((amount) => ({ description: '', amount }));
  const none = { lines: [], total: 0 };
  // Invoices, money received and fiscal receipts all come from the same sixty invoices, so the
  // cards agree with one another.
  return {
    books: ready(BOOKS),
    trend: ready({ days, months: monthsOf(days) }),
    cashFlow: ready({
      periodStart: startOfMonth(today()),
      openingCash: BOOKS.cashBalance - 7.3e6,
      operating: { lines, total: 7.3e6 },
      investing: none,
      financing: none,
      netChange: 7.3e6,
      closingCash: BOOKS.cashBalance,
    }),
    invoices: ready(invoices),
    received: ready(receiptsOnInvoices(invoices)),
    activity: ready([]),
    contacts: ready({
      customers: times(128, (index) => ({ createdAt: daysAgo(index * 4) })),
      leads: times(17, (index) => ({ createdAt: daysAgo(index * 2) })),
    }),
    stock: ready({ value: BOOKS.inventoryBook, hasUnconverted: false }),
    employees: ready(times(9, (index) => ({ salary: 320e3 + index * 15e3, hiredAt: daysAgo(index * 45) }))),
    purchaseOrders: ready(
      times(14, (index) => ({
        status: index < 3 ? 'sent' : 'paid',
        vendorName: `Supplier ${index % 6}`,
        amount: 9.5e6,
      })),
    ),
    receipts: ready(invoices.map((invoice) => invoice.fiscalizationStatus ?? '')),
  };
}
