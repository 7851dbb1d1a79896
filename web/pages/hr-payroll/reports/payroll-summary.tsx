import { FileSpreadsheet, Printer } from 'lucide-preact';
import { totalDeductions } from '#contract/hr-payroll/pay-rules.ts';
import type { PayrollRun, Payslip } from '#contract/hr-payroll/payroll-run.ts';
import { sumBy } from '#contract/money.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { succeed, type Result } from '#core/request.ts';
import { useResource } from '#core/resource.ts';
import { exportExcel, openManagementReport } from '#documents/report-exports.ts';
import { ReportBody } from '#documents/reports/report-body.tsx';
import { moneyCell, type ManagementData } from '#documents/reports/report.ts';
import { ActionButtons } from '#ui/action-buttons.tsx';
import { WORDS } from '#ui/common-words.ts';
import { EmptyState } from '#ui/empty-state.tsx';
import { Row } from '#ui/layout.tsx';
import { Loaded } from '#ui/loaded.tsx';
import { loadRun, payrollRuns, runLook, runName } from '../payroll/payroll-data.ts';

async function loadNewestRun(): Promise<Result<PayrollRun | undefined>> {
  const runs = await payrollRuns.reload();
  if (!runs.ok) return runs;
  const [newest] = runs.data;
  if (!newest) return succeed(undefined);
  return newest.payslips ? succeed({ ...newest, payslips: newest.payslips }) : loadRun(newest.payrollRunId);
}

function summaryOf(run: PayrollRun): ManagementData {
  const amounts: [string, (slip: Payslip) => number][] = [
    [lang('Gross', 'Ghafi'), (slip) => slip.grossPay],
    ['PAYE', (slip) => slip.payeAmount],
    ['NSSF', (slip) => slip.nssfAmount],
    [lang('Other', 'Mengine'), (slip) => totalDeductions(slip) - slip.payeAmount - slip.nssfAmount],
    [lang('Net Pay', 'Mshahara Halisi'), (slip) => slip.netPay],
  ];
  const employerCosts = run.totalNssfEmployer + run.totalSdl + run.totalWcf;
  return {
    metrics: [
      { label: lang('Gross', 'Ghafi'), value: moneyCell(run.totalGrossPay) },
      { label: lang('Deductions', 'Makato'), value: moneyCell(run.totalDeductions) },
      { label: lang('Net Pay', 'Mshahara Halisi'), value: moneyCell(run.totalNetPay) },
      { label: lang("Employer's NSSF, SDL and WCF", 'NSSF, SDL na WCF za mwajiri'), value: moneyCell(employerCosts) },
    ],
    sections: [
      {
        title: lang('Payslips', 'Payslip'),
        headers: [WORDS.employee(), WORDS.department(), ...amounts.map(([header]) => header)],
        rows: run.payslips.map((slip) => [
          slip.employeeName,
          slip.department,
          ...amounts.map(([, amountOf]) => moneyCell(amountOf(slip))),
        ]),
        totals: [WORDS.total(), '', ...amounts.map(([, amountOf]) => moneyCell(sumBy(run.payslips, amountOf)))],
      },
    ],
  };
}

function RunSummary({ run }: { run: PayrollRun }) {
  const summary = summaryOf(run);
  const { metrics, sections } = summary;
  const title = lang('Payroll Summary', 'Muhtasari wa Mishahara');
  const period = dotted(runName(run), run.payrollRunNumber, runLook(run).label);
  const exports = [
    {
      label: 'Excel',
      icon: FileSpreadsheet,
      run: () =>
        exportExcel(
          'Payroll_Summary',
          title,
          [[period], ...metrics.map(({ label, value }) => [label, value])],
          sections,
        ),
    },
    {
      label: WORDS.print(),
      icon: Printer,
      run: () => openManagementReport({ moduleLabel: 'HR & Payroll', managementTitle: title }, summary, period),
    },
  ];
  return (
    <>
      <Row justify="between">
        <span class="muted">{period}</span>
        <ActionButtons actions={exports} />
      </Row>
      <ReportBody report={{ kpis: metrics, sections }} idPrefix="payrollSummary" />
    </>
  );
}

export function PayrollSummary() {
  return (
    <Loaded
      resource={useResource(loadNewestRun)}
      failed={lang('Could not load payroll data', 'Imeshindwa kupakia taarifa za mishahara')}
    >
      {(run) =>
        run ? (
          <RunSummary run={run} />
        ) : (
          <EmptyState>{lang('No payroll runs to report on', 'Hakuna mishahara ya kutolea ripoti')}</EmptyState>
        )
      }
    </Loaded>
  );
}
