/*
 * Presents one end-of-day run, either as a dialog on screen or as a downloaded PDF. Both take the
 * title, the date line and the label and value pairs from the same helpers, so a figure added to
 * the shared lines reaches the two of them. The dialog's print button starts the download, which
 * can also be called directly with a run.
 */
import { Printer } from 'lucide-preact';
import { calendarDay } from '#contract/calendar-day.ts';
import type { EodRun } from '#contract/microfinance/office/office-records.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate, formatDateTime } from '#core/time/dates.ts';
import { statusLook } from '#features/microfinance/terms.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { Text } from '#ui/display/text.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';

/**
 * Rounds to whole seconds: a start at 08:00:00.000 and an end at 08:01:30.600 are 90,600 ms apart
 * and give "91s". If either time is missing, as when a run has not finished, the result is a dash.
 */
export function durationOf({ startedAt, completedAt }: EodRun): string {
  return startedAt && completedAt ? `${Math.round((Date.parse(completedAt) - Date.parse(startedAt)) / 1000)}s` : '—';
}

const reportTitle = () => lang('End-of-Day (EOD) Report', 'Ripoti ya Mwisho wa Siku (EOD)');
const dateLine = ({ runDate }: EodRun) => `${WORDS.date()}: ${formatCalendarDate(runDate)}`;
const noErrors = () => lang('No errors', 'Hakuna makosa');

function linesOf(run: EodRun): [label: string, value: string][] {
  // The default turns a missing figure into "0", so these rows have a value even when the run
  // lacks the field.
  const count = (figure = 0) => String(figure);
  return [
    [lang('Processing date', 'Tarehe ya Uchakataji'), formatCalendarDate(run.runDate)],
    [WORDS.status(), statusLook(run.status).label],
    [lang('Loans processed', 'Mikopo Iliyochakatwa'), count(run.loansProcessed)],
    [lang('Arrears updated', 'Madeni Yaliyosasishwa'), count(run.arrearsUpdated)],
    [lang('Penalties accrued', 'Faini'), `${count(run.penaltiesAccrued)} (${formatMoney(run.penaltyAmount)})`],
    [lang('Savings interest', 'Riba ya Akiba'), formatMoney(run.savingsInterestAccrued)],
    [lang('Reminders triggered', 'Vikumbusho'), count(run.remindersTriggered)],
    [lang('Collection cases created', 'Kesi za Ukusanyaji'), count(run.collectionCasesCreated)],
    [lang('Duration', 'Muda'), durationOf(run)],
    [lang('Started', 'Imeanza'), formatDateTime(run.startedAt) || '—'],
    [lang('Completed', 'Imekamilika'), formatDateTime(run.completedAt) || '—'],
  ];
}

/**
 * An empty or missing list is stated in words rather than left blank, so the preview tells a clean
 * run from one whose errors went unshown. A caller that wants nothing in that case has to test the
 * list first.
 */
export function RunErrors({ errors = [] }: EodRun) {
  if (errors.length === 0) return <Text tone="success">{noErrors()}</Text>;
  return (
    <Notice tone="danger" title={lang('Errors', 'Makosa')}>
      <ul>
        {errors.map((error) => (
          <li>{error}</li>
        ))}
      </ul>
    </Notice>
  );
}

export async function printEodRun(run: EodRun): Promise<void> {
  // The paper modules are needed only for printing, so they are fetched on demand, and all at once
  // rather than one after another.
  const [{ loadBranding }, { reportPaper }, { downloadPaper }] = await Promise.all([
    import('#features/microfinance/papers/branding.ts'),
    import('#features/microfinance/papers/report-paper.tsx'),
    import('#features/microfinance/papers/paper-output.ts'),
  ]);
  // Gives the errors sheet a row even for a run without errors; it then holds the same "No errors"
  // text as the dialog.
  const errors = run.errors?.length ? run.errors : [noErrors()];
  const report = {
    title: reportTitle(),
    description: dateLine(run),
    columns: [lang('Item', 'Kipengele'), lang('Result', 'Matokeo')],
    rows: linesOf(run),
    sheets: [{ name: lang('Errors', 'Makosa'), columns: [WORDS.description()], rows: errors.map((error) => [error]) }],
  };
  await downloadPaper(reportPaper(report, await loadBranding()), `EOD-${calendarDay(run.runDate)}.pdf`);
}

/**
 * `void` marks the dialog's promise as deliberately not awaited, so the caller carries on while
 * the preview is open.
 */
export function previewEodRun(run: EodRun): void {
  void openDialog(() => (
    <Dialog
      title={reportTitle()}
      description={dateLine(run)}
      footer={
        <Button variant="primary" icon={Printer} onClick={() => printEodRun(run)}>
          {WORDS.print()}
        </Button>
      }
    >
      <Stack>
        <Facts layout="rows" facts={linesOf(run).map(([label, value]) => ({ label, value }))} />
        <RunErrors {...run} />
      </Stack>
    </Dialog>
  ));
}
