/*
 * Fetches the company's documents, sorts them into sales, debts, expenses and bills, and feeds
 * them to the report builders behind the report centre. `readDocuments` fetches and filters one
 * kind, and `readKinds` joins the kinds and converts them with `reportDocument`. The hub's
 * headline figures come from one resource without a period, while the reports share a resource for
 * the period last asked for. Failures travel as results up to the report centre.
 */
import type { DocumentQuery } from '#contract/accounting/document-requests.ts';
import { isRefund } from '#contract/accounting/holding-accounts.ts';
import { tradeOf, withoutLaidOut, withoutOldDebts } from '#contract/accounting/old-debts.ts';
import type { ServedDocument } from '#contract/accounting/served-document.ts';
import { inPeriod, type Period } from '#contract/ledger/report-period.ts';
import { lang } from '#core/language.ts';
import { activeSection, showSection } from '#core/page-navigation.ts';
import { mapResult, succeed, type Result } from '#core/requests/request.ts';
import { createResource, type Resource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { ReportCenter } from '#documents/report-center.tsx';
import { branchOnPaper } from '#features/branch-select.tsx';
import { withPresentNames } from '#features/financial-data/present-names.ts';
import { loadRatesFor } from '#features/financial-data/restate.ts';
import { fetchAccounts } from '#features/financial-data/statement-requests.ts';
import { PERIODS } from '#ui/period/period-options.ts';
import { hubFigures, reportBuilders } from './report-builders.ts';
import { reportDocument, type ReportDocument, type ReportDocuments } from './report-documents.ts';
import { REPORT_LIST, reportSection } from './report-list.ts';

/** Some servers keep a cash sale apart. */
const SALES: string[] = ['invoice', 'sales-receipt', 'credit_note'];

/**
 * The hub sends only `summed` and the reports send only the bounds, so `summed` also tells
 * `readKinds` which of the two is asking.
 */
type Part = Pick<DocumentQuery, 'periodStart' | 'periodEnd' | 'summed'>;

/**
 * Without a type it reads every kind, which is how sales and supplier credits are found.
 */
async function readDocuments(part: Part, documentType?: 'expense' | 'bill'): Promise<Result<ServedDocument[]>> {
  const query = { ...part, documentType };
  const result = await companyData.rows('GET /accounting/invoices', 'invoices?', { query });
  if (!result.ok) return result;
  // Must finish before `reportDocument` runs, as that restates amounts without waiting for
  // anything.
  await loadRatesFor(result.data);
  const named = await withPresentNames(result.data);
  // A reply without a type is taken to be what was asked for: in a read of bills it stays, while
  // one marked `expense` goes. Voided documents are dropped in any letter case, and so are
  // refunds.
  return succeed(
    named
      // A server may send every kind, whichever was asked for.
      .filter((reply) => !documentType || (reply.documentType ?? documentType) === documentType)
      .filter((reply) => reply.status?.toLowerCase() !== 'voided' && !isRefund(reply)),
  );
}

async function readKinds(part: Part): Promise<Result<ReportDocuments>> {
  const [chart, all, expenses, bills] = await Promise.all([
    fetchAccounts(),
    readDocuments(part),
    readDocuments(part, 'expense'),
    readDocuments(part, 'bill'),
  ]);
  // One failed read fails the whole set, since a list left empty would show up as a sum of zero.
  if (!chart.ok) return chart;
  if (!all.ok) return all;
  if (!expenses.ok) return expenses;
  if (!bills.ok) return bills;
  // Conversion comes last, because the filters below work on the replies as served.
  const listed = (replies: ServedDocument[]) => replies.map((reply) => reportDocument(reply, chart.data));
  // A document without a type counts as an invoice.
  const sales = all.data.filter(({ documentType = 'invoice' }) => SALES.includes(documentType));
  // Duty that was paid for a client is spent and owed all the same, but the hub sets these sums against the sales.
  const costs = (spent: ServedDocument[]) => (part.summed ? withoutLaidOut(spent) : spent);
  const credits = all.data.filter(({ documentType }) => documentType === 'vendor_credit');
  // `sales` and `owing` start from the same replies, and only `sales` is narrowed to trade.
  // Supplier credits join the bills before the filters, so both go through the same ones.
  return succeed({
    sales: listed(tradeOf(sales)),
    owing: listed(sales),
    expenses: listed(costs(expenses.data)),
    bills: listed(costs(withoutOldDebts([...bills.data, ...credits]))),
  });
}

/** The hub shows sums alone. */
const everything = createResource(() => readKinds({ summed: 'settled' }));

/**
 * Holds one period only; choosing another replaces it, and going back reads again.
 */
let latest: { key: string; documents: Resource<ReportDocuments> } | undefined;

/** Read once for all the reports on a period. A server may send other documents too. */
async function documentsIn(range: Period | null): Promise<Result<ReportDocuments>> {
  // With no range both bounds are undefined, which JSON leaves out, so the key for all time is
  // `{}`.
  const part = { periodStart: range?.start, periodEnd: range?.end };
  const key = JSON.stringify(part);
  // The resource is stored before anything is awaited, so a second report on the same period finds
  // it and makes no new one.
  if (latest?.key !== key) latest = { key, documents: createResource(() => readKinds(part)) };
  return mapResult(await latest.documents.load(), (documents) => within(documents, range));
}

/**
 * All four lists go by issue date, so a debt from before the range is not shown even if it is
 * still unpaid. The stored lists stay whole, as `filter` makes new ones.
 */
function within({ sales, owing, expenses, bills }: ReportDocuments, range: Period | null): ReportDocuments {
  const counts = (document: ReportDocument) => inPeriod(document.issueDate, range);
  return {
    sales: sales.filter(counts),
    owing: owing.filter(counts),
    expenses: expenses.filter(counts),
    bills: bills.filter(counts),
  };
}

export function View() {
  const title = lang('Business Reports', 'Ripoti za Biashara');
  // The open report is not kept in this component: opening one shows its section, and `reportKey`
  // is found again from the active section. On the hub no key matches and it is undefined.
  return (
    <ReportCenter
      idPrefix="repRc"
      moduleLabel={title}
      filePrefix="Reporting"
      managementTitle={lang('Business — Management Report', 'Biashara — Ripoti ya Usimamizi')}
      periods={[PERIODS.anyMonth(), PERIODS.anyWeek(), PERIODS.anyYear(), PERIODS.fiscalYear(), PERIODS.all()]}
      defs={REPORT_LIST.map(({ key, icon, label, desc }) => ({
        key,
        icon,
        label: label(),
        desc: desc(),
        place: branchOnPaper(),
        // Nothing is read for a report until it is built, and the title takes the language of that
        // moment.
        build: async (range) =>
          mapResult(await documentsIn(range), (documents) => ({ title: label(), ...reportBuilders[key](documents) })),
      }))}
      hub={{ title, kpis: async () => mapResult(await everything.load(), hubFigures) }}
      reportKey={REPORT_LIST.find(({ key }) => reportSection(key) === activeSection.value)?.key}
      onHub={() => showSection('detailed')}
      onOpen={(key) => showSection(reportSection(key))}
    />
  );
}
