/*
 * Shows the latest payroll that was not cancelled, with its key figures, a payslip table and two
 * exports. The run is loaded with its payslips and turned into one summary, which feeds the page,
 * the Excel file and the printed report, so the three show the same figures.
 */
import { FileSpreadsheet, Printer } from 'lucide-preact';
import { totalDeductions } from '#contract/hr-payroll/pay-rules.ts';
import type { ServedPayslip, ServedRun } from '#contract/hr-payroll/payroll-run.ts';
import { sumBy, toAmount } from '#contract/money.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { succeed, type Result } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { exportExcel, openManagementReport } from '#documents/report-exports.ts';
import { ReportBody } from '#documents/reports/report-body.tsx';
import { moneyCell, type ManagementData } from '#documents/reports/report.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { WORDS } from '#ui/common-words.ts';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { grossOf, loadRun, payrollRuns, runLook, runName } from '../payroll/payroll-data.ts';

/**
 * Takes the first suitable run in the order of the list, so it relies on that list starting with
 * the newest. Success with undefined means there is nothing to report on, which is kept apart from
 * a failed load.
 */
async function loadNewestRun(): Promise<Result<ServedRun | undefined>> {
  const runs = await payrollRuns.reload();
  if (!runs.ok) return runs;
  // A cancelled run paid nobody, so the one before it is still the latest payroll.
  const newest = runs.data.find(({ status }) => status !== 'cancelled');
  if (!newest) return succeed(undefined);
  // The listed run may come without its payslips, and then the full run is fetched. An empty
  // payslip array counts as present and causes no second request.
  return newest.payslips ? succeed(newest) : loadRun(newest.payrollRunId);
}

function summaryOf(run: ServedRun): ManagementData {
  // Each pair is a column heading and the way to read its amount from a payslip. Headings, cells
  // and totals below are all mapped from this list, so they stay in the same order. "Other" is
  // what is left of the deductions: 300 in total with 120 PAYE and 80 NSSF leaves 100.
  const amounts: [string, (slip: ServedPayslip) => number][] = [
    [lang('Gross', 'Ghafi'), (slip) => toAmount(slip.grossPay)],
    ['PAYE', (slip) => toAmount(slip.payeAmount)],
    ['NSSF', (slip) => toAmount(slip.nssfAmount)],
    [lang('Other', 'Mengine'), (slip) => totalDeductions(slip) - toAmount(slip.payeAmount) - toAmount(slip.nssfAmount)],
    [lang('Net Pay', 'Mshahara Halisi'), (slip) => toAmount(slip.netPay)],
  ];
  const { totalNssfEmployer, totalSdl, totalWcf } = run;
  const payslips = run.payslips ?? [];
  // These are costs of the employer on top of the pay, so they are not part of the deductions
  // figure. Their metric is left out when the sum is zero.
  const employerCosts = sumBy([totalNssfEmployer, totalSdl, totalWcf], toAmount);
  // The metrics come from the run's own totals, while the last table row is added up from the
  // payslips.
  return {
    metrics: [
      { label: lang('Gross', 'Ghafi'), value: moneyCell(grossOf(run)) },
      { label: lang('Deductions', 'Makato'), value: moneyCell(toAmount(run.totalDeductions)) },
      { label: lang('Net Pay', 'Mshahara Halisi'), value: moneyCell(toAmount(run.totalNetPay)) },
      ...(employerCosts > 0
        ? [
            {
              label: lang("Employer's NSSF, SDL and WCF", 'NSSF, SDL na WCF za mwajiri'),
              value: moneyCell(employerCosts),
            },
          ]
        : []),
    ],
    sections: [
      {
        title: lang('Payslips', 'Payslip'),
        headers: [WORDS.employee(), WORDS.department(), ...amounts.map(([header]) => header)],
        rows: payslips.map((slip) => [
          dotted(slip.employeeName, slip.employeeNumber),
          slip.department ?? '',
          ...amounts.map(([, amountOf]) => moneyCell(amountOf(slip))),
        ]),
        totals: [WORDS.total(), '', ...amounts.map(([, amountOf]) => moneyCell(sumBy(payslips, amountOf)))],
      },
    ],
  };
}

function RunSummary({ run }: { run: ServedRun }) {
  const summary = summaryOf(run);
  const { metrics, sections } = summary;
  const title = lang('Payroll Summary', 'Muhtasari wa Mishahara');
  // Names the run by its name, number and status, and goes along into both exports so that a file
  // can be traced back to its run.
  const period = dotted(runName(run), run.payrollRunNumber, runLook(run).label);
  const exports = [
    {
      label: 'Excel',
      icon: FileSpreadsheet,
      // The sheet opens with the period on a row of its own, then one label and value row per
      // metric, followed by the payslip section.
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
      run: () =>
        openManagementReport(
          { moduleLabel: lang('HR & Payroll', 'Wafanyakazi na Mishahara'), managementTitle: title },
          summary,
          period,
        ),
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

/**
 * The loaded value may be undefined without being a failure, so the empty state is chosen here,
 * while the failed text covers a load that went wrong.
 */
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
