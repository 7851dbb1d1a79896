import { today } from '#contract/calendar-day.ts';
import type { ExportType, PayrollRun, PayslipSending } from '#contract/hr-payroll/payroll-run.ts';
import { dotted } from '#core/dotted.ts';
import { saveFile } from '#core/files/save-file.ts';
import { lang } from '#core/language.ts';
import { failureText, isNetworkFailure, readResult } from '#core/request.ts';
import { hrApi } from '#features/hr/hr-api.ts';
import { runRequest } from '#ui/run-request.ts';
import { toast } from '#ui/toast.tsx';
import { failedBecause } from '../common-words.ts';
import { sendThroughGate } from '../settings/notification-gate.ts';
import { payrollRuns, runPath } from './payroll-data.ts';

export function processPayrollRun({ payrollRunId }: PayrollRun) {
  return runRequest({
    confirm: lang(
      'Process this payroll run? This confirms all calculations are correct.',
      'Thibitisha mzunguko huu wa mishahara? Hii inathibitisha hesabu zote ni sahihi.',
    ),
    request: () => hrApi.post(`${runPath(payrollRunId)}/process`),
    success: lang(
      'Payroll processed. When staff are paid, press Approve Payment to record it in Expenses.',
      'Payroll imechakatwa. Wafanyakazi wakilipwa, bonyeza Idhinisha Malipo ili iingie kwenye Expenses.',
    ),
    failure: failedBecause(),
    reload: payrollRuns,
  });
}

export function cancelPayrollRun({ payrollRunId }: PayrollRun) {
  return runRequest({
    confirm: lang(
      'Cancel this payroll run? This cannot be undone.',
      'Ghairi mzunguko huu wa mishahara? Hili haliwezi kurudishwa.',
    ),
    request: () => hrApi.post(`${runPath(payrollRunId)}/cancel`),
    success: lang('Payroll run cancelled', 'Mzunguko wa mishahara umeghairiwa'),
    failure: failedBecause(),
    reload: payrollRuns,
  });
}

export async function sendRunPayslips(payrollRunId: string): Promise<void> {
  const result = await sendThroughGate('payslip_ready', () =>
    hrApi.post<PayslipSending>(`${runPath(payrollRunId)}/send-payslips`),
  );
  if (!result) return;
  if (!result.ok)
    return toast(failureText(result, lang('Failed to send payslips', 'Imeshindwa kutuma payslip')), 'error');

  const { sent = 0, results = [] } = result.data;
  const count = (outcome: string) => results.filter(({ status }) => status === outcome).length;
  const [skipped, failed] = [count('skipped'), count('failed')];
  toast(
    dotted(
      lang(`Payslips sent to ${sent} employee(s)`, `Payslip zimetumwa kwa ${sent} mfanyakazi`),
      skipped > 0 && lang(`${skipped} had no contact details`, `${skipped} hawana mawasiliano`),
      failed > 0 && lang(`${failed} could not be reached`, `${failed} hawakufikiwa`),
    ),
    failed > 0 ? 'warning' : 'success',
  );
}

/** The file is the reply's body, or the `csv` of a JSON reply. A text says why there is none. */
async function exportedFile(response: Response): Promise<Blob | string> {
  if (response.ok && /text\/(csv|plain)/.test(response.headers.get('content-type') ?? '')) return response.blob();
  const result = await readResult<{ csv?: string }>(response);
  if (result.ok) return new Blob([result.data.csv ?? JSON.stringify(result.data)], { type: 'text/csv' });
  return isNetworkFailure(result)
    ? lang(`Export failed (HTTP ${result.status})`, `Imeshindwa kuhamisha (HTTP ${result.status})`)
    : lang('Export failed: ', 'Imeshindwa kuhamisha: ') +
        failureText(result, lang('unknown error', 'hitilafu isiyojulikana'));
}

export async function downloadStatutoryExport(payrollRunId: string, type: ExportType): Promise<void> {
  const file = await fetch(`/api${runPath(payrollRunId)}/exports/${type}?format=csv`)
    .then(exportedFile)
    .catch(() => lang('Network error downloading export.', 'Hitilafu ya mtandao wakati wa kupakua.'));
  if (typeof file === 'string') toast(file, 'error');
  else await saveFile(file, `${type}-export-${today()}.csv`);
}
