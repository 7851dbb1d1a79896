/*
 * Shows one payroll run in a dialog, with its totals, notices, payslips and the actions that its
 * status allows. `RunDetail` loads the run and holds it, and both the figures and the buttons draw
 * on that copy. An action that succeeds closes the dialog. Processing may instead hand back newer
 * figures through `show`; they replace the copy, so that the user can check them and press again.
 * A draft can be processed, a processed run can be paid, and a cancelled one has no buttons.
 */
import { Download, Send } from 'lucide-preact';
import { totalDeductions } from '#contract/hr-payroll/pay-rules.ts';
import type { ExportType, ServedPayslip, ServedRun } from '#contract/hr-payroll/payroll-run.ts';
import { sumBy, toAmount } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { useResource } from '#core/requests/resource.ts';
import { printPayslip } from '#features/hr/payslip-list.tsx';
import { employees } from '#features/hr/people.ts';
import { Button } from '#ui/actions/button.tsx';
import { Menu } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { LeftOutNotice } from './left-out-notice.tsx';
import { LevyNotice } from './levy-notice.tsx';
import { markPayrollPaid } from './payment-dialog.tsx';
import { grossOf, loadRun, runLook, runName } from './payroll-data.ts';
import { cancelPayrollRun, downloadStatutoryExport, processPayrollRun, sendRunPayslips } from './run-actions.ts';

/**
 * The keys are also the export types that go into the request and the file name, so only the
 * labels are free to change.
 */
const exportTypes = vocabulary<ExportType>({
  paye: ['PAYE return', 'Ritani ya PAYE'],
  nssf: ['NSSF schedule', 'Orodha ya NSSF'],
  sdl: ['SDL return', 'Ritani ya SDL'],
  wcf: ['WCF schedule', 'Orodha ya WCF'],
  nhif: ['NHIF schedule', 'Orodha ya NHIF'],
  heslb: ['HESLB schedule', 'Orodha ya HESLB'],
  bank: ['Bank payment list', 'Orodha ya malipo ya benki'],
});

/**
 * The note also works as a switch: `RunFigures` draws the notice of people left out only where
 * there is a note, that is for 'draft' and 'processed'.
 */
function payrollNextStepNote(status: ServedRun['status']): string | undefined {
  if (status === 'draft') {
    return lang(
      'Step 1 of 3. Check the payslips, then press Process Payroll. Nothing is recorded in Expenses yet.',
      'Hatua ya 1 kati ya 3. Kagua payslip, kisha bonyeza Thibitisha Hesabu. Bado hakuna kilichoingia kwenye Matumizi.',
    );
  }
  if (status !== 'processed') return undefined;
  return lang(
    'Step 3 of 3. Once your staff are paid, press Approve Payment. That records the salary in Expenses and the accounts automatically.',
    'Hatua ya 3 kati ya 3. Wafanyakazi wakishalipwa, bonyeza Idhinisha Malipo. Hapo mshahara unaingia kwenye Matumizi na vitabu vya hesabu wenyewe.',
  );
}

/** A deduction may take back a salary advance, which the run cannot know. */
function OtherDeductionsNotice({ payslips }: { payslips: ServedPayslip[] }) {
  // Only the `deductionAmount` of each payslip is added up, not PAYE or NSSF. With a sum of 0
  // there is nothing to clear, and no notice appears.
  const sum = sumBy(payslips, ({ deductionAmount }) => toAmount(deductionAmount));
  if (sum <= 0) return null;
  const amount = formatMoney(sum);
  return (
    <Notice>
      {lang(
        `Once the run is paid, its other deductions of ${amount} are in Accrued Expenses. Where they take back a salary advance, a journal from Accrued Expenses to Staff Advances clears it.`,
        `Mishahara ikishalipwa, makato mengine ya ${amount} yanakuwa kwenye Matumizi Yasiyolipwa Bado. Kama yanarudisha malipo ya awali ya mshahara, jarida kutoka Matumizi Yasiyolipwa Bado kwenda Malipo ya Awali kwa Wafanyakazi linayafuta.`,
      )}
    </Notice>
  );
}

/**
 * "Other" in the table is what remains of all deductions after PAYE and NSSF: with 90,000 in all,
 * 40,000 of PAYE and 30,000 of NSSF, it shows 20,000.
 */
function RunFigures({ run }: { run: ServedRun }) {
  // May be undefined, as nothing here waits for the list of employees. The notice of people left
  // out is then not drawn, and printing falls back on what the payslip holds.
  const staff = employees.data;
  const { totalSdl, totalWcf } = run;
  const payslips = run.payslips ?? [];
  const note = payrollNextStepNote(run.status);
  const figure = (label: string, amount: number | undefined) => ({ label, value: formatMoney(amount) });
  // The money columns of the table are built here, so that each amount passes through `toAmount`
  // before it is totalled.
  const column = (header: string, amountOf: (slip: ServedPayslip) => number | undefined) =>
    numberColumn(header, (slip: ServedPayslip) => toAmount(amountOf(slip)), { total: true, format: formatNumber });

  function printRunPayslip(payslip: ServedPayslip) {
    // Stands in for a person who is not found in the list of employees, so that the payslip can
    // still be printed. `||` also replaces an empty name.
    const remembered = { ...payslip, fullName: payslip.employeeName || 'Employee' };
    const employee = staff?.find(({ employeeId }) => employeeId === payslip.employeeId) ?? remembered;
    // The period is the month alone: '2025-12-01' gives '2025-12'.
    return printPayslip(employee, { ...run, period: run.periodStart?.slice(0, 7), payslip });
  }

  return (
    <>
      {note && <Notice>{note}</Notice>}
      <Facts
        facts={[
          figure(lang('Gross', 'Ghafi'), grossOf(run)),
          figure(lang('Net Pay', 'Mshahara Halisi'), run.totalNetPay),
          figure(lang('Paid so far', 'Kilicholipwa'), run.paidAmount),
          run.totalNssfEmployer !== undefined &&
            figure(lang("Employer's NSSF", 'NSSF ya mwajiri'), run.totalNssfEmployer),
          totalSdl !== undefined && {
            label: 'SDL · WCF',
            value: `${formatMoney(totalSdl)} · ${formatNumber(toAmount(totalWcf))}`,
          },
        ]}
      />
      {note && staff && run.periodStart && (
        <LeftOutNotice
          staff={staff}
          month={run.periodStart.slice(0, 7)}
          paid={payslips}
          isProcessed={run.status === 'processed'}
        />
      )}
      {run.status === 'draft' && <LevyNotice peoplePaid={payslips.length} levy={totalSdl} isDraft />}
      {run.status !== 'cancelled' && <OtherDeductionsNotice payslips={payslips} />}
      <RecordList<ServedPayslip>
        source={payslips}
        rowKey={(slip) => slip.employeeId}
        columns={[
          textColumn(WORDS.employee(), (slip) => slip.employeeName, {
            strong: true,
            detail: (slip) => slip.employeeNumber,
          }),
          textColumn(WORDS.department(), (slip) => slip.department, { phone: 'hidden' }),
          column(lang('Gross', 'Ghafi'), (slip) => slip.grossPay),
          column('PAYE', (slip) => slip.payeAmount),
          column('NSSF', (slip) => slip.nssfAmount),
          column(
            lang('Other', 'Mengine'),
            (slip) => totalDeductions(slip) - toAmount(slip.payeAmount) - toAmount(slip.nssfAmount),
          ),
          { ...column(lang('Net Pay', 'Mshahara Halisi'), (slip) => slip.netPay), strong: true },
        ]}
        rowActions={(slip) => [{ label: WORDS.print(), run: () => printRunPayslip(slip) }]}
      />
    </>
  );
}

interface RunButtonsProps {
  /**
   * The run as the screen shows it. Processing compares its pay with what the server has by now.
   */
  run: ServedRun;
  /** Shows the run as it is by now. */
  show: (current: ServedRun) => void;
  close: () => void;
}

function RunButtons({ run, show, close }: RunButtonsProps) {
  const { status } = run;
  // Closes only if the action resolves to something truthy. `cancelPayrollRun`, for one, gives
  // false where the run could not be loaded, and the dialog then stays open.
  const closingAfter = (action: (run: ServedRun) => Promise<unknown>) => async () => (await action(run)) && close();
  // Downloads, like sending payslips, don't go through `closingAfter`, so the dialog stays open
  // for a further export.
  const downloads = exportTypes
    .options()
    .map(({ value, label }) => ({ label, run: () => downloadStatutoryExport(run, value) }));
  return (
    <>
      <Button variant="ghost" onClick={closingAfter(cancelPayrollRun)}>
        {lang('Cancel Run', 'Ghairi Mzunguko')}
      </Button>
      <Menu label={WORDS.export()} icon={Download} actions={downloads} />
      {status === 'draft' ? (
        <Button variant="primary" onClick={closingAfter((shown) => processPayrollRun(shown, show))}>
          {lang('Process Payroll', 'Thibitisha Hesabu')}
        </Button>
      ) : (
        <Button icon={Send} busyLabel={lang('Sending…', 'Inatuma…')} onClick={() => sendRunPayslips(run)}>
          {lang('Send Payslips', 'Tuma Payslip')}
        </Button>
      )}
      {status === 'processed' && (
        <Button variant="primary" onClick={() => void closingAfter(markPayrollPaid)()}>
          {lang('Approve Payment', 'Idhinisha Malipo')}
        </Button>
      )}
    </>
  );
}

function RunDetail({ payrollRunId, close }: { payrollRunId: string; close: () => void }) {
  const detail = useResource(() => loadRun(payrollRunId));
  // Undefined until the run has arrived. The title has a general text for that time, while the
  // badge and the footer wait.
  const run = detail.data;
  // `show` overwrites the loaded run through `detail.update`. Without that, the next press of
  // Process Payroll would compare the old figures again and be refused again.
  return (
    <Dialog
      id="payrollRunDetailModal"
      size="wide"
      title={run ? lang(`Payroll for ${runName(run)}`, `Mishahara ya ${runName(run)}`) : lang('Payroll', 'Mishahara')}
      description={run?.payrollRunNumber}
      actions={run && <Badge tone={runLook(run).tone}>{runLook(run).label}</Badge>}
      footer={
        run &&
        run.status !== 'cancelled' && (
          <RunButtons run={run} show={(current) => detail.update(() => current)} close={close} />
        )
      }
    >
      <Loaded resource={detail} failed={lang('Could not load run details', 'Imeshindwa kupakia taarifa za mzunguko')}>
        {(loaded) => <RunFigures run={loaded} />}
      </Loaded>
    </Dialog>
  );
}

/**
 * Needs only the id, since the dialog loads the run itself; a caller's own copy of the run is not
 * used.
 */
export function viewPayrollRun(payrollRunId: string) {
  return openDialog((close) => <RunDetail payrollRunId={payrollRunId} close={close} />);
}
