/*
 * Runs the end-of-day process for a chosen date and lists the runs made so far. A run keeps a
 * fixed order: the loans are read to work out a warning for that date, the user confirms with the
 * warning in view, and only then is the run posted. A successful result goes into a module signal
 * and shows above the table. A refusal because the date is already done leads to the report of the
 * existing run instead.
 */
import { signal, useSignal } from '@preact/signals';
import { Play } from 'lucide-preact';
import { today } from '#contract/calendar-day.ts';
import { fieldsOf } from '#contract/fields.ts';
import type { EodRun } from '#contract/microfinance/office/office-records.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { type Failure, failureText } from '#core/requests/request.ts';
import { useFresh } from '#core/requests/resource.ts';
import { saveOnce } from '#core/saves/save.ts';
import { headersAt } from '#core/session/fetch/request-headers.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { statusLook } from '#features/microfinance/terms.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { acting, mfCan } from '../access.ts';
import { errorAndReason, lendingData } from '../lending-data.ts';
import { lossesOn } from '../loans/write-offs.ts';
import { durationOf, previewEodRun, printEodRun, RunErrors } from './run-report.tsx';

/**
 * One list for the whole module: the table shows it, and showExistingRun reloads and searches the
 * same one.
 */
const runs = lendingData.list('GET /mf/eod/runs', 'runs?');
/** The last run made from this page. */
const lastRun = signal<EodRun | undefined>(undefined);

/**
 * Reached only when the server refuses a run as a repeat. The failure's data may carry the earlier
 * run, but just its id is taken from there; the record to preview comes from the list.
 */
async function showExistingRun({ data }: Failure, runDate: string): Promise<void> {
  const day = formatCalendarDate(runDate);
  toast(
    lang(
      `EOD has already been completed for ${day}. See it in the list below.`,
      `EOD tayari imeshakamilika kwa tarehe ${day}. Itazame kwenye orodha hapa chini.`,
    ),
    'error',
  );
  // The earlier run may have been made elsewhere after the list was read, so the list is reloaded
  // before the search. If the run is still not found, the toast is all the user sees.
  await runs.reload();
  const existing = runs.data?.find(({ eodRunId }) => eodRunId === fieldsOf(data.run).eodRunId);
  if (existing) previewEodRun(existing);
}

/** Of every branch, as a run covers them all. */
const readLoans = () => lendingData.rows('GET /mf/loans', 'loans?', { headers: headersAt({ branchId: 'all' }) });

async function runEod(runDate: string): Promise<void> {
  // Comes before the question so that the question can carry the warning. If it fails, the run
  // stops here, because the user would otherwise confirm without knowing what the date brings.
  const lost = await lossesOn(runDate, readLoans);
  if (!lost.ok) return toast(failureText(lost, errorAndReason()), 'error');
  const day = formatCalendarDate(runDate);
  const question = lang(`Run EOD processing for ${day}?`, `Endesha mwisho wa siku wa ${day}?`);
  // filter(Boolean) drops an empty warning, leaving the question alone. A warning follows the
  // question after a blank line and also switches the confirmation to its danger look.
  const message = [question, lost.data].filter(Boolean).join('\n\n');
  if (!(await vxConfirm(message, { okText: lang('Run', 'Endesha'), danger: lost.data !== '' }))) return;
  const result = await saveOnce(() => lendingData.call('POST /mf/eod/run', { body: { runDate } }));
  if (!result.ok) {
    // Inside this block `message` is the server's text and hides the question built above.
    const { error, message, detail } = result.data;
    // A repeat is recognised by its wording, wherever the reply puts it: the three texts are
    // joined and searched without regard to case. "EOD already completed" matches the first
    // pattern and a code like "EOD_ALREADY_RUN" the second. A missing field joins as an empty
    // string, so it does no harm.
    const isRepeat = /already.*completed|eod_already/i.test([error, message, detail].join(' '));
    return isRepeat ? showExistingRun(result, runDate) : toast(failureText(result, errorAndReason()), 'error');
  }
  // A count left out of the reply reads as 0 in the toast. `lastRun` keeps the reply as it came,
  // and Outcome fills in its own zeros.
  const { loansProcessed = 0, penaltiesAccrued = 0 } = result.data;
  lastRun.value = result.data;
  toast(
    lang(
      `EOD completed! ${counted(loansProcessed, 'loan')} processed, ${counted(penaltiesAccrued, 'penalty', 'penalties')} accrued.`,
      `Mwisho wa siku umekamilika! Mikopo ${loansProcessed} imechakatwa, faini ${penaltiesAccrued} zimeongezwa.`,
    ),
  );
}

function deleteEodRun(run: EodRun) {
  return runRequest({
    confirm: {
      message: lang('Delete this EOD run record?', 'Futa rekodi hii ya EOD?'),
      okText: WORDS.delete(),
      danger: true,
    },
    // The path's eodRunId comes from the run itself, while the body is whatever `acting()`
    // supplies.
    request: () => lendingData.call('DELETE /mf/eod/:eodRunId', { bare: true, params: run, body: acting() }),
    success: lang('EOD run deleted.', 'Rekodi ya EOD imefutwa.'),
    failure: errorAndReason(),
  });
}

/**
 * RunErrors writes a "No errors" line for an empty list, so the length is tested here first to
 * leave the summary with just its cards.
 */
function Outcome(run: EodRun) {
  return (
    <Stack id="eod-result">
      <KpiStrip compact>
        <KpiCard label={lang('Loans Processed', 'Mikopo Iliyochakatwa')} value={run.loansProcessed ?? 0} />
        <KpiCard label={lang('Arrears Updated', 'Madeni Yaliyosasishwa')} value={run.arrearsUpdated ?? 0} />
        <KpiCard label={lang('Penalties Accrued', 'Faini Zilizoongezwa')} value={run.penaltiesAccrued ?? 0} />
      </KpiStrip>
      {Boolean(run.errors?.length) && <RunErrors {...run} />}
    </Stack>
  );
}

export function View() {
  useFresh(runs);
  // useSignal keeps its first value, so the chosen date does not move when the view renders again,
  // even past midnight. The picker's `max` does follow the current day.
  const date = useSignal(today());
  return (
    <Screen
      title={lang('EOD Processing', 'Mwisho wa Siku')}
      description={lang(
        'Charges late fees, opens collection cases, sends reminders and credits savings interest.',
        'Hutoza faini, hufungua kesi za ukusanyaji, hutuma vikumbusho na kuweka riba ya akiba.',
      )}
      controls={
        <DateField
          id="eod-date"
          aria-label={lang('Processing date', 'Tarehe ya Uchakataji')}
          max={today()}
          value={date.value}
          onChange={(day) => (date.value = day)}
        />
      }
      mainAction={
        mfCan('keep:eod') && {
          label: lang('Run EOD', 'Endesha EOD'),
          icon: Play,
          // Clearing the date field leaves an empty value; the run is then made for today. The
          // confirmation names the date, so the user sees which day was taken.
          run: () => runEod(date.value || today()),
        }
      }
    >
      {lastRun.value && <Outcome {...lastRun.value} />}
      <RecordList<EodRun>
        id="eod-table"
        source={runs}
        rowKey={({ eodRunId }) => eodRunId}
        columns={[
          dateColumn(WORDS.date(), (run) => run.runDate, { strong: true }),
          badgeColumn(WORDS.status(), (run) => statusLook(run.status)),
          numberColumn(lang('Loans', 'Mikopo'), (run) => run.loansProcessed ?? 0),
          numberColumn(lang('Arrears updated', 'Madeni'), (run) => run.arrearsUpdated ?? 0, { phone: 'hidden' }),
          textColumn(
            lang('Late fees', 'Faini'),
            (run) => `${run.penaltiesAccrued ?? 0} · ${formatMoney(run.penaltyAmount)}`,
            { align: 'end', nowrap: true },
          ),
          numberColumn(lang('New cases', 'Kesi mpya'), (run) => run.collectionCasesCreated ?? 0, { phone: 'hidden' }),
          numberColumn(lang('Errors', 'Makosa'), (run) => run.errors?.length ?? 0, {
            tone: (run) => Boolean(run.errors?.length) && 'danger',
          }),
          textColumn<EodRun>(lang('Took', 'Muda'), durationOf, { align: 'end', phone: 'hidden' }),
        ]}
        onRowClick={previewEodRun}
        rowActions={(run) => [
          { label: lang('Preview', 'Tazama'), run: () => previewEodRun(run) },
          { label: WORDS.print(), run: () => printEodRun(run) },
          mfCan('delete_loan') && { label: WORDS.delete(), danger: true, run: () => deleteEodRun(run) },
        ]}
        empty={lang('No end-of-day runs yet.', 'Bado mwisho wa siku haujaendeshwa.')}
      />
    </Screen>
  );
}
