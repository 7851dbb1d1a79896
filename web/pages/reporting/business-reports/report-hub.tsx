import type { DocumentQuery } from '#contract/accounting/document-requests.ts';
import { isRefund } from '#contract/accounting/holding-accounts.ts';
import type { Account } from '#contract/ledger/account.ts';
import { inPeriod, type Period } from '#contract/ledger/report-period.ts';
import { lang } from '#core/language.ts';
import { activeSection, showSection } from '#core/page-navigation.ts';
import { mapResult, succeed, type Result } from '#core/requests/request.ts';
import { createResource, type Resource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { ReportCenter } from '#documents/report-center.tsx';
import { withPresentNames } from '#features/financial-data/present-names.ts';
import { loadRatesFor } from '#features/financial-data/restate.ts';
import { fetchAccounts } from '#features/financial-data/statement-requests.ts';
import { PERIODS } from '#ui/period/period-options.ts';
import { hubFigures, reportBuilders } from './report-builders.ts';
import { reportDocument, type ReportDocument, type ReportDocuments } from './report-documents.ts';
import { REPORT_LIST, reportSection } from './report-list.ts';

/** Some servers keep a cash sale apart. */
const SALES: string[] = ['invoice', 'sales-receipt', 'credit_note'];

type Part = Pick<DocumentQuery, 'periodStart' | 'periodEnd' | 'summed'>;

async function readDocuments(
  part: Part,
  documentType?: 'expense' | 'bill',
  chart?: readonly Account[],
): Promise<Result<ReportDocument[]>> {
  const query = { ...part, documentType };
  const result = await companyData.rows('GET /accounting/invoices', 'invoices?', { query });
  if (!result.ok) return result;
  await loadRatesFor(result.data);
  const named = await withPresentNames(result.data);
  return succeed(
    named
      // A server may send every kind, whichever was asked for.
      .filter((reply) => !documentType || (reply.documentType ?? documentType) === documentType)
      .filter((reply) => reply.status?.toLowerCase() !== 'voided' && !isRefund(reply))
      .map((reply) => reportDocument(reply, chart)),
  );
}

async function readKinds(part: Part): Promise<Result<ReportDocuments>> {
  const chart = fetchAccounts();
  const readExpenses = async () => {
    const accounts = await chart;
    return accounts.ok ? readDocuments(part, 'expense', accounts.data) : accounts;
  };
  const [all, expenses, bills] = await Promise.all([readDocuments(part), readExpenses(), readDocuments(part, 'bill')]);
  if (!all.ok) return all;
  if (!expenses.ok) return expenses;
  if (!bills.ok) return bills;
  const sales = all.data.filter(({ documentType = 'invoice' }) => SALES.includes(documentType));
  const credits = all.data.filter(({ documentType }) => documentType === 'vendor_credit');
  return succeed({ sales, expenses: expenses.data, bills: [...bills.data, ...credits] });
}

/** The hub shows sums alone. */
const everything = createResource(() => readKinds({ summed: 'settled' }));

let latest: { key: string; documents: Resource<ReportDocuments> } | undefined;

/** Read once for all the reports on a period. A server may send other documents too. */
async function documentsIn(range: Period | null): Promise<Result<ReportDocuments>> {
  const part = { periodStart: range?.start, periodEnd: range?.end };
  const key = JSON.stringify(part);
  if (latest?.key !== key) latest = { key, documents: createResource(() => readKinds(part)) };
  return mapResult(await latest.documents.load(), (documents) => within(documents, range));
}

function within({ sales, expenses, bills }: ReportDocuments, range: Period | null): ReportDocuments {
  const counts = (document: ReportDocument) => inPeriod(document.issueDate, range);
  return { sales: sales.filter(counts), expenses: expenses.filter(counts), bills: bills.filter(counts) };
}

export function View() {
  const title = lang('Business Reports', 'Ripoti za Biashara');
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
