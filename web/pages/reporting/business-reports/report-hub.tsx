import { isRefund } from '#contract/accounting/held-money.ts';
import type { Account } from '#contract/ledger/account.ts';
import { inPeriod, type Period } from '#contract/ledger/report-period.ts';
import { lang } from '#core/language.ts';
import { activeSection, showSection } from '#core/page-navigation.ts';
import { mapResult, succeed, type Result } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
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

async function readDocuments(
  documentType?: 'expense' | 'bill',
  chart?: readonly Account[],
): Promise<Result<ReportDocument[]>> {
  const result = await companyData.rows('GET /accounting/invoices', 'invoices?', { query: { documentType } });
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

/** Read once for the hub and all its reports. */
const documents = createResource<ReportDocuments>(async () => {
  const chart = fetchAccounts();
  const readExpenses = async () => {
    const accounts = await chart;
    return accounts.ok ? readDocuments('expense', accounts.data) : accounts;
  };
  const [all, expenses, bills] = await Promise.all([readDocuments(), readExpenses(), readDocuments('bill')]);
  if (!all.ok) return all;
  if (!expenses.ok) return expenses;
  if (!bills.ok) return bills;
  const sales = all.data.filter(({ documentType = 'invoice' }) => SALES.includes(documentType));
  const credits = all.data.filter(({ documentType }) => documentType === 'vendor_credit');
  return succeed({ sales, expenses: expenses.data, bills: [...bills.data, ...credits] });
});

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
          mapResult(await documents.load(), (all) => ({ title: label(), ...reportBuilders[key](within(all, range)) })),
      }))}
      hub={{ title, kpis: async () => mapResult(await documents.load(), hubFigures) }}
      reportKey={REPORT_LIST.find(({ key }) => reportSection(key) === activeSection.value)?.key}
      onHub={() => showSection('detailed')}
      onOpen={(key) => showSection(reportSection(key))}
    />
  );
}
