/*
 * Turns a report's key and a period into a finished report, by way of one table that maps each key
 * to a builder. A builder reads its data as a Result and passes a failure on instead of a report.
 * Simple reports read everything at once through `from`. Those that list documents, payments or
 * entries go through fromPages, which gets two ways to build: from the complete rows, or from sums
 * with the rows read page by page. asAt supplies the line that dates a report by a day instead of
 * a period.
 */
import { type DocumentSums, LISTED_BUT_VOIDED } from '#contract/accounting/document-requests.ts';
import type { AccountingDocument, DocumentType } from '#contract/accounting/document.ts';
import { isMoneyMoved } from '#contract/accounting/held-money.ts';
import { addDays, calendarDay, today } from '#contract/calendar-day.ts';
import { isServiceItem } from '#contract/inventory/item-kind.ts';
import { isCashAccount } from '#contract/ledger/account-bands.ts';
import type { JournalEntry } from '#contract/ledger/journal-entry.ts';
import { ALL_TIME, type Period } from '#contract/ledger/report-period.ts';
import { lang } from '#core/language.ts';
import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import type { Report, ReportSection } from '#documents/reports/report.ts';
import { branchOnPaper } from '#features/branch-select.tsx';
import {
  fetchBalanceSheet,
  fetchCashFlow,
  fetchProfitAndLoss,
  fetchTrialBalance,
} from '#features/financial-data/statement-requests.ts';
import { fetchYearTrialBalance, upTo } from '#features/financial-data/year-trial-balance.ts';
import { fetchInventoryItems } from '#features/item-catalogue/catalogue.ts';
import { chartAccounts } from '../cash-accounts/cash-accounts.ts';
import { agingReport } from './builders/aging-report.ts';
import { balancesReport } from './builders/balances-report.ts';
import { inForce, PURCHASES, SALES, tradeIn } from './builders/document-sums.ts';
import { dailyProfitReport, expenseDetails, expensesReport } from './builders/expense-reports.ts';
import { journalReport, ledgerReport, longLedger } from './builders/ledger-reports.ts';
import { detailsReport, type Paid, paidFrom, paymentsIn, paymentsReport, type Side } from './builders/party-reports.ts';
import { longProfitDetail, profitDetailReport } from './builders/profit-detail.ts';
import { profitByItem, salesByCustomer, salesByItem, salesByPerson } from './builders/sales-reports.ts';
import {
  balanceSheetReport,
  cashFlowReport,
  equityReport,
  profitAndLossReport,
  ratiosReport,
  trialBalanceReport,
} from './builders/statement-reports.ts';
import { taxGivenBack, vatReport, withheldSection, withholdingReport } from './builders/tax-reports.ts';
import { withYearEnds, yearsIn } from './builders/year-ends.ts';
import type { ReportKey } from './catalogue.ts';
import { fromPages, longTable, startingWith, withFirstRows } from './long-report.ts';
import {
  accountsOf,
  both,
  countEntries,
  documentPages,
  documentsIn,
  documentsPaidIn,
  entriesByAccount,
  entryPages,
  fetchPostings,
  ofCompany,
  openDocuments,
  paymentPages,
  paymentSums,
  taxRefundsIn,
  vatBooks,
} from './report-data.ts';

/**
 * A failed read arrives as a failed Result, so callers check `ok` rather than catch.
 */
type Builder = (period: Period) => Promise<Result<Report>>;

/**
 * Joins a read and a pure build step into a builder. `build` runs only on success and gets the
 * period too, for reports that need it.
 */
function from<Data>(
  read: (period: Period) => Promise<Result<Data>>,
  build: (data: Data, period: Period) => Report,
): Builder {
  return async (period) => mapResult(await read(period), (data) => build(data, period));
}

type OfDocuments = (documents: AccountingDocument[], period: Period) => Report;

/**
 * `summed` names what the server adds up by, so these builders get sums in the shape of documents
 * rather than single documents.
 */
const fromSums = (summed: DocumentSums, build: OfDocuments) => from((period) => documentsIn(period, { summed }), build);

/**
 * Sales are owed on invoices, purchases on both bills and expenses.
 */
const owedOn = (documents: AccountingDocument[], side: Side) =>
  inForce(documents, side === 'sales' ? ['invoice'] : ['bill', 'expense']);

const details =
  (side: Side, type: DocumentType): Builder =>
  (period) => {
    // The lines of the documents are left out of the answer, as this report lists whole documents.
    const read = documentPages(period, { documentType: type, includeLines: 0 });
    const build = (documents: AccountingDocument[]) => detailsReport(inForce(documents, [type]), side, period);
    const readSums = () => documentsIn(period, { summed: 'month', documentType: type });
    // The same `build` serves the pages and the monthly sums, so it must accept both as documents.
    return fromPages(read, build, () => longTable(read, readSums, build));
  };

const payments =
  (side: Side): Builder =>
  async (period) => {
    // The chart names the account that each payment went through.
    const chart = await chartAccounts.load();
    // Without the chart the payments couldn't be named by account, so the report fails here before
    // any payment is read.
    if (!chart.ok) return chart;
    // Both ways below end in this function, which keeps the short and the long report alike: one
    // takes payments out of documents, the other gets them listed by the server.
    const build = (paid: Paid[]) => paymentsReport(paid, side);
    return fromPages(
      // Among purchases, a refund is known by its line.
      documentsPaidIn(period, { side, ...(side === 'sales' && { includeLines: 0 }) }),
      (documents) => build(paymentsIn(owedOn(documents, side), period).filter(isMoneyMoved)),
      () =>
        longTable(
          paymentPages(side, period),
          () => paymentSums(side, period),
          (listed) => build(listed.map(paidFrom)),
        ),
    );
  };

const withholding: Builder = async (period) => {
  // Read once up front, because both ways of building need the refunds of tax.
  const refunds = await taxRefundsIn(period);
  if (!refunds.ok) return refunds;
  return fromPages(
    documentsPaidIn(period, { withheld: 1 }, ofCompany()),
    (documents) => {
      // A document can be among the refunds and among the withheld ones. Keyed by its id it counts
      // once, and the copy from `documents` wins because it comes later.
      const byId = new Map([...refunds.data, ...documents].map((document) => [document.invoiceId, document]));
      return withholdingReport([...byId.values()], period);
    },
    async () => {
      const only = { withheld: 1 } as const;
      // Builds the section of one side; sales and purchases each page through their own payments.
      const ofSide = (side: Side) => {
        // These rows don't come from the paged payments. They are put before the first page and
        // also into the sums, so that the totals cover the same rows as the list.
        const givenBack = taxGivenBack(refunds.data, side, period);
        const readPage = paymentPages(side, period, only, ofCompany());
        return longTable<Paid, ReportSection>(
          startingWith(givenBack, async (...page) =>
            mapResult(await readPage(...page), ({ rows, total }) => ({ rows: rows.map(paidFrom), total })),
          ),
          async () =>
            mapResult(await paymentSums(side, period, only, ofCompany()), (sums) => [
              ...givenBack,
              ...sums.map(paidFrom),
            ]),
          (payments) => withheldSection(payments, side),
        );
      };
      // If either side fails, the whole report fails, so half of the tax is never shown as all of
      // it.
      return mapResult(await both(ofSide('sales'), ofSide('purchases')), (sections) => ({ sections }));
    },
  );
};

const expenses: Builder = async (period) => {
  const chart = await chartAccounts.load();
  if (!chart.ok) return chart;
  // Drafts count too.
  const read = documentPages(period, { documentType: 'expense', status: LISTED_BUT_VOIDED, refunds: 0 });
  // Sums by category stand in for the single expenses where the totals are worked out.
  const readSums = () => documentsIn(period, { summed: 'category', documentType: 'expense' });
  return fromPages(
    read,
    (documents) => expensesReport(documents, chart.data, period),
    async () => {
      // Only the section of details is paged. The rest of the report comes from the sums, and the
      // finished section is handed in as the last argument.
      const details = longTable(read, readSums, (documents) => expenseDetails(documents, chart.data, period));
      return mapResult(await both(readSums(), details), ([sums, section]) =>
        expensesReport(sums, chart.data, period, section),
      );
    },
  );
};

/**
 * The period is ignored: the documents are those open now, and the trial balance is read without a
 * date to match them.
 */
const ageing = (side: Side) =>
  from(
    () => both(openDocuments[side].load(), fetchTrialBalance()),
    ([documents, ledger]) => agingReport(documents, side, ledger),
  );

const balances = (side: Side) =>
  from(
    () => both(accountsOf(side), fetchTrialBalance()),
    ([documents, ledger]) => balancesReport(documents, side, ledger),
  );

/** For the balances that the period opens with. */
const before = ({ start }: Period) => upTo(addDays(start, -1));

/**
 * The long form takes its totals from sums by account, which have the shape of entries and so go
 * through the same journalReport.
 */
const journal: Builder = (period) => {
  const read = entryPages(period);
  return fromPages(read, journalReport, () => longTable(read, () => entriesByAccount(period), journalReport));
};

/** The sums of each account, dated at the end of their year. */
async function inEachYear(years: Period[]): Promise<Result<JournalEntry[]>> {
  const all: JournalEntry[] = [];
  // Promise.all keeps the order of `years`, so the place of a result is also the place of its
  // year: the second result, at place 1, is dated `years[1].end`.
  for (const [place, sums] of (await Promise.all(years.map(entriesByAccount))).entries()) {
    // One failed year fails them all, as a ledger with a gap would show wrong balances.
    if (!sums.ok) return sums;
    // The date is more than a label: the ledger later finds the year of a sum by comparing this
    // value with the end of each year.
    all.push(...sums.data.map((sum) => ({ ...sum, postedAt: years[place]?.end ?? '' })));
  }
  return succeed(all);
}

/** Each account from its opening balance. */
const ledger =
  (includes?: typeof isCashAccount): Builder =>
  async (period) => {
    // Opening balances are those of the day before the period: a period from 1 April opens with
    // the balances of 31 March.
    const facts = await both(fetchYearTrialBalance(before(period).end, period.start), chartAccounts.load());
    if (!facts.ok) return facts;
    const [opening, chart] = facts.data;
    const readPage = entryPages(period);
    // Both ways add the year ends before building, and `includes` narrows the report to some
    // accounts, as the bank book does with cash accounts.
    return fromPages(
      readPage,
      (entries) => ledgerReport(opening, withYearEnds(opening, entries, period, chart), includes),
      async () => {
        // A single entry is enough to learn where the postings begin, so that a very long period
        // isn't split into years that hold nothing.
        const first = await readPage(0, 1);
        if (!first.ok) return first;
        // Without any entry there is no first date, and the start of the period is used.
        const years = yearsIn(period, calendarDay(first.data.rows[0]?.postedAt) || period.start);
        const sums = await inEachYear(years);
        if (!sums.ok) return sums;
        // The frame is built from the yearly sums. The postings behind a sum are fetched for its
        // account and its year, which is found by the date set in inEachYear; a sum dated
        // otherwise falls back to the whole period.
        const { frame, longRows } = longLedger(
          opening,
          withYearEnds(opening, sums.data, period, chart),
          ({ accountId, entry }, ...page) =>
            fetchPostings(years.find(({ end }) => end === entry.postedAt) ?? period, accountId, ...page),
          includes,
        );
        return withFirstRows(longRows, frame);
      },
    );
  };

const profitDetail: Builder = async (period) => {
  // Started without waiting, so that the catalogue loads alongside the statement and the count.
  const items = fetchInventoryItems();
  const facts = await both(fetchProfitAndLoss(period), countEntries(period));
  if (!facts.ok) return facts;
  const [statement, entryCount] = facts.data;
  const known = await items;
  // The catalogue is an aid here: if it can't be read, no item counts as a service, and the report
  // is still built.
  const services = new Set(known.ok ? known.data.filter(isServiceItem).map(({ itemId }) => itemId) : []);
  return fromPages(
    documentPages(period, { side: 'both' }),
    (documents) =>
      profitDetailReport(statement, tradeIn(documents, [...SALES, ...PURCHASES], period), entryCount, services),
    async () => {
      // Two kinds of sums replace the documents: one for what was sold, one by account for what
      // was bought.
      const sums = await both(documentsIn(period, { summed: 'sold' }), documentsIn(period, { summed: 'account' }));
      if (!sums.ok) return sums;
      const [sold, bought] = sums.data;
      // The rows behind the sums are handed over as page readers, one for sales, one for costs,
      // and one made per account code for purchases.
      const { frame, longRows } = longProfitDetail(
        statement,
        { sold, bought, entryCount },
        {
          sales: documentPages(period, { side: 'sales', traded: 1 }),
          costs: documentPages(period, { side: 'sales', costing: 1 }),
          purchasesOn: (accountCode) => documentPages(period, { side: 'purchases', refunds: 0, accountCode }),
        },
        services,
      );
      return withFirstRows(longRows, frame);
    },
  );
};

/**
 * The Record type demands a builder for each ReportKey, so a key added to the catalogue without
 * one fails the type check.
 */
const BUILDERS: Record<ReportKey, Builder> = {
  pnl: from(fetchProfitAndLoss, profitAndLossReport),
  'pnl-detail': profitDetail,
  'daily-pnl': fromSums('day', dailyProfitReport),
  bs: from(fetchBalanceSheet, balanceSheetReport),
  cf: from(fetchCashFlow, cashFlowReport),
  bpr: from(
    (period) => both(fetchProfitAndLoss(period), fetchBalanceSheet(period)),
    (statements) => ratiosReport(...statements),
  ),
  moe: from(
    (period) => both(fetchBalanceSheet(before(period)), fetchBalanceSheet(period)),
    (sheets) => equityReport(...sheets),
  ),
  'sales-by-customer': fromSums('customer', salesByCustomer),
  'sales-by-item': fromSums('item', salesByItem),
  'sales-by-person': fromSums('salesperson', salesByPerson),
  'profit-by-item': fromSums('item', profitByItem),
  'ar-aging': ageing('sales'),
  'cust-balances': balances('sales'),
  'invoice-details': details('sales', 'invoice'),
  'recv-payments': payments('sales'),
  'ap-aging': ageing('purchases'),
  'vendor-balances': balances('purchases'),
  'bill-details': details('purchases', 'bill'),
  'payable-payments': payments('purchases'),
  expenses,
  'vat-summary': from(vatBooks, vatReport),
  'tax-withheld': withholding,
  tb: from(({ end }) => fetchYearTrialBalance(end), trialBalanceReport),
  'general-ledger': ledger(),
  journal,
  'bank-book': ledger(isCashAccount),
};

/** What is owed today, whatever the period. */
export const REPORTS_AS_OF_TODAY: readonly ReportKey[] = ['ar-aging', 'ap-aging', 'cust-balances', 'vendor-balances'];

/** What the company tells the tax authority, whichever branch is chosen. */
const OF_COMPANY: readonly ReportKey[] = ['vat-summary', 'tax-withheld'];

export const placeOf = (key: ReportKey) => branchOnPaper(OF_COMPANY.includes(key) ? '' : undefined);

/** Statements of a position, which holds everything up to its day. */
const POSITIONS: readonly ReportKey[] = ['bs', 'tb'];

/**
 * Gives undefined for reports that cover a period, which have no single day to name.
 */
export function asAt(key: ReportKey, range: Period | null): string | undefined {
  const isToday = REPORTS_AS_OF_TODAY.includes(key);
  if (!isToday && !POSITIONS.includes(key)) return undefined;
  // A report of today's debts ignores the range. A position takes the end of the range, unless
  // there is none or it reaches the end of ALL_TIME; then today is named instead of a far-off day.
  const day = formatCalendarDate(!isToday && range && range.end < ALL_TIME.end ? range.end : today());
  return lang(`As at ${day}`, `Kufikia ${day}`);
}

export function buildReport(key: ReportKey, period: Period): Promise<Result<Report>> {
  return BUILDERS[key](period);
}
