/*
 * Carries out what a user does with a payroll run: processing, cancelling, sending payslips and
 * downloading exports. Processing and cancelling load the run afresh, because it may have changed
 * since it was drawn. Processing does so within its request, to stop where the pay differs, and
 * cancelling before its question, so that the question names current sums. A bank list first asks
 * for consent where a cancelled run has already paid money out.
 */
import { today } from '#contract/calendar-day.ts';
import { CSV_MEDIA_TYPE } from '#contract/files/csv.ts';
import type { ExportType, ServedRun } from '#contract/hr-payroll/payroll-run.ts';
import { toAmount } from '#contract/money.ts';
import { dotted } from '#core/dotted.ts';
import { saveFile } from '#core/files/save-file.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { type Failure, failureText } from '#core/requests/request.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { failedBecause } from '../common-words.ts';
import { sendThroughGate } from '../settings/notification-gate.ts';
import { figuresOf, NO_FIGURES } from './month-figures.ts';
import { formerRun, loadRun, payrollRuns, runName } from './payroll-data.ts';
import { changesSince, paidBefore } from './replaced-pay.ts';

const MOST_NAMED = 5;

/**
 * Reduces a run's pay to one text for comparing: ids, gross and net, in the order of the payslips.
 * A net pay that goes from 500 to 600 makes the texts differ, and so does another order; a new
 * name or branch does not.
 */
const payOf = ({ payslips }: ServedRun) =>
  JSON.stringify((payslips ?? []).map(({ employeeId, grossPay, netPay }) => [employeeId, grossPay, netPay]));

/** HR knows only today's salaries and branches, so a month that is paid once more may take over later ones. */
async function changesOfCorrection(run: ServedRun): Promise<string> {
  // The former run is loaded by its id to compare payslips. If that fails the result is '', and
  // the question is asked without the changes.
  const former = formerRun(run);
  const replaced = former && (await loadRun(former.payrollRunId));
  return replaced?.ok ? changesSince(replaced.data, run) : '';
}

/** A draft follows HR's records, so it may pay other sums by now than those on the screen: `show` draws them first. */
export async function processPayrollRun(run: ServedRun, show: (current: ServedRun) => void) {
  const { payrollRunId } = run;
  const question = lang(
    'Process this payroll run? This confirms all calculations are correct.',
    'Thibitisha mzunguko huu wa mishahara? Hii inathibitisha hesabu zote ni sahihi.',
  );
  return runRequest({
    confirm: [question, await changesOfCorrection(run)].filter(Boolean).join('\n\n'),
    // The pay is loaded and compared before the process call, so figures that have changed since
    // the screen was drawn stop here.
    async request() {
      const current = await loadRun(payrollRunId);
      if (!current.ok) return current;
      if (payOf(current.data) === payOf(run))
        return hrData.call('POST /hr-payroll/payroll-runs/:payrollRunId/process', { params: { payrollRunId } });
      // No process request goes out in this case. The new figures are shown, and a 409 reply built
      // here carries the code that picks the text under `failure.codes`.
      show(current.data);
      return { ok: false, status: 409, data: { error: 'figures_changed' } };
    },
    success: lang(
      'Payroll processed. When staff are paid, press Approve Payment to record it in Expenses.',
      'Hesabu za mishahara zimethibitishwa. Wafanyakazi wakilipwa, bonyeza Idhinisha Malipo ili mishahara iingie kwenye Matumizi.',
    ),
    failure: {
      ...failedBecause(),
      codes: {
        figures_changed: lang(
          'These figures have changed meanwhile. Check the new ones, then press Process Payroll again.',
          'Hesabu hizi zimebadilika wakati huo huo. Kagua mpya, kisha bonyeza Thibitisha Hesabu tena.',
        ),
      },
    },
  });
}

/**
 * Compares by identity: `figuresOf` hands back the very `NO_FIGURES` object where nothing was
 * typed. If it returned a copy, this sentence would appear for every run.
 */
const typedReturns = (run: ServedRun) =>
  figuresOf(run) !== NO_FIGURES &&
  lang(
    "The amounts typed for it return in the month's next run.",
    'Kiasi ulichoandika kitarudi kwenye mzunguko ujao wa mwezi huo.',
  );

/** What cancelling takes back, beside the run itself. */
function takenBack({ status, paidAmount, totalNetPay }: ServedRun): string | false {
  // Only a fully paid run has entries in the books to take back. One paid in part falls through to
  // the text below, and one with nothing paid gives `false`.
  if (status === 'paid' || status === 'completed') {
    const amount = formatMoney(totalNetPay);
    return lang(
      `Its salary expense of ${amount} and its journal of deductions leave the books.`,
      `Matumizi yake ya mishahara ya ${amount} na jarida la makato yake yataondolewa kwenye vitabu.`,
    );
  }
  const amount = formatMoney(paidAmount);
  return (
    toAmount(paidAmount) > 0 &&
    lang(
      `${amount} of it is approved as paid, and not in the books yet.`,
      `${amount} ya mishahara hii imeidhinishwa kuwa imelipwa, na bado haijaingia kwenye vitabu.`,
    )
  );
}

/**
 * Resolves to false where the run could not be loaded, which keeps the caller's dialog open, and
 * otherwise to what `runRequest` reports.
 */
export async function cancelPayrollRun({ payrollRunId }: ServedRun): Promise<boolean> {
  // A colleague may have approved its payment since it was opened, and the question tells what leaves the books.
  const current = await forDialog(loadRun(payrollRunId));
  if (!current) return false;
  if (!current.ok) {
    toast(failureText(current, failedBecause()), 'error');
    return false;
  }
  const question = lang(
    'Cancel this payroll run? This cannot be undone.',
    'Ghairi mzunguko huu wa mishahara? Hili haliwezi kurudishwa.',
  );
  return runRequest({
    confirm: [question, takenBack(current.data), typedReturns(current.data)].filter(Boolean).join(' '),
    request: () => hrData.call('POST /hr-payroll/payroll-runs/:payrollRunId/cancel', { params: { payrollRunId } }),
    success: lang('Payroll run cancelled', 'Mzunguko wa mishahara umeghairiwa'),
    failure: failedBecause(),
  });
}

export async function sendRunPayslips({ payrollRunId, payslips }: ServedRun): Promise<void> {
  const result = await sendThroughGate('payslip_ready', () =>
    hrData.call('POST /hr-payroll/payroll-runs/:payrollRunId/send-payslips', { params: { payrollRunId }, sends: true }),
  );
  // The gate may give no result, and then no message follows.
  if (!result) return;
  if (!result.ok)
    return toast(failureText(result, lang('Failed to send payslips', 'Imeshindwa kutuma payslip')), 'error');

  const { sent = 0, results = [] } = result.data;
  const nameOf = (id?: string) => payslips?.find(({ employeeId }) => employeeId === id)?.employeeName;
  /** Who it was, as long as they are few enough to read. */
  const left = (outcome: string, said: (people: number) => string) => {
    const missed = results.filter(({ status }) => status === outcome);
    const names = missed.map(({ employeeId }) => nameOf(employeeId)).filter(Boolean);
    // Names are listed only if each missed person has one and there are at most five. With 6
    // missed, or with 3 of whom one has no name, just the count is told.
    const isShort = names.length === missed.length && names.length <= MOST_NAMED;
    return missed.length > 0 && said(missed.length) + (isShort ? `: ${names.join(', ')}` : '');
  };
  // Kept in a variable since it gives both a part of the text and the tone: a failed person turns
  // the toast into a warning, a skipped one does not.
  const failed = left('failed', (people) => lang(`${people} could not be reached`, `${people} hawakufikiwa`));
  toast(
    dotted(
      lang(`Payslips sent to ${sent} employee(s)`, `Payslip zimetumwa kwa wafanyakazi ${sent}`),
      left('skipped', (people) => lang(`${people} had no contact details`, `${people} hawana mawasiliano`)),
      failed,
    ),
    failed ? 'warning' : 'success',
  );
}

/** The file is the reply itself, or the `csv` inside a reply of JSON. */
async function exportedText(reply: Blob): Promise<string> {
  const text = await reply.text();
  // The media type decides. CSV or plain text is taken as it is; another type is parsed as JSON,
  // and where that has no `csv` field the whole text is kept.
  if (/text\/(csv|plain)/.test(reply.type)) return text;
  const { csv = text }: { csv?: string } = JSON.parse(text);
  return csv;
}

function exportFailure(failure: Failure): string {
  // With neither a code nor a message there is nothing to explain the failure by, so the HTTP
  // status is shown.
  if (!failure.data.error && !failure.data.message)
    return lang(`Export failed (HTTP ${failure.status})`, `Imeshindwa kuhamisha (HTTP ${failure.status})`);
  return failureText(failure, {
    opening: lang('Export failed: ', 'Imeshindwa kuhamisha: '),
    unreachable: lang('Network error downloading export.', 'Hitilafu ya mtandao wakati wa kupakua.'),
  });
}

/** A corrected run lists everybody's full pay, also what has left the bank by the run that it replaces. */
async function mayPayAgain(run: ServedRun): Promise<boolean> {
  // The list is loaded here and not just read from memory, since a missing one would hide an
  // earlier payment. If loading fails, the answer is no and the download stops.
  const runs = await payrollRuns.load();
  if (!runs.ok) {
    toast(failureText(runs), 'error');
    return false;
  }
  const former = paidBefore(run, runs.data);
  if (!former) return true;
  const [amount, month, number] = [formatMoney(former.paidAmount), runName(run), former.payrollRunNumber ?? ''];
  return vxConfirm(
    lang(
      `${amount} was already paid for ${month} by the cancelled run ${number}. Download a list that pays everybody in full again?`,
      `${amount} ya ${month} ilishalipwa kwenye mzunguko ulioghairiwa ${number}. Pakua orodha inayowalipa wote tena mshahara mzima?`,
    ),
  );
}

export async function downloadStatutoryExport(run: ServedRun, type: ExportType): Promise<void> {
  // Only the bank list serves to pay people, so the other exports skip the question.
  if (type === 'bank' && !(await mayPayAgain(run))) return;
  const { payrollRunId } = run;
  const result = await hrData.call('GET /hr-payroll/payroll-runs/:payrollRunId/exports/:type', {
    params: { payrollRunId, type },
    query: { format: 'csv' },
    as: 'file',
    bare: true,
  });
  if (!result.ok) return toast(exportFailure(result), 'error');
  const file = new Blob([await exportedText(result.data)], { type: CSV_MEDIA_TYPE });
  await saveFile(file, `${type}-export-${today()}.csv`);
}
