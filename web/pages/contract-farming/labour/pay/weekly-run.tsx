/*
 * Opens the dialog that turns approved work in a period into settlements, for chosen workers or
 * groups or for everyone. One set of form values drives it: runOf makes the request body from
 * them, and both the preview and the final request use that body, so they ask about the same run.
 * Below the preview, the work-log entries of the chosen people are listed and can be approved
 * without leaving the dialog. Submitting creates the settlements, or explains why there were none
 * to create.
 */
import { today } from '#contract/calendar-day.ts';
import type { WorkLogEntry } from '#contract/farming/labour/labour-records.ts';
import type { WeeklyRun } from '#contract/farming/labour/pay.ts';
import { inOrder } from '#contract/in-order.ts';
import { periodAround } from '#contract/ledger/report-period.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { useFollow, useResource } from '#core/requests/resource.ts';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { CheckboxGroupField, RadioField } from '#ui/form/choice-field.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import type { Field } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { manageData } from '../../store/farm-requests.ts';
import { workLogs } from '../../store/farm-view.ts';
import { FAILED, spanText } from '../labour-terms.ts';
import { groupOptions, workerOptions } from '../pickers.tsx';
import { approveAll } from '../work-log/entry-actions.ts';
import { dayOfEntry, EntryList } from '../work-log/entry-list.tsx';

/**
 * Caps the fallback list of latest entries; entries inside the period are not cut.
 */
const LATEST_SHOWN = 20;

/**
 * The type is empty until the user picks one. What ids holds depends on it: group ids for 'group',
 * worker ids for 'worker'.
 */
interface RunValues {
  type: WeeklyRun['type'] | '';
  start: string;
  end: string;
  ids: string[];
}

/**
 * Gives undefined until a type and both dates are set, and callers take that as a run that cannot
 * be asked for yet. The ids go under one key only: type 'group' with ids ['5'] gives groupIds
 * ['5'] and no workerIds. An empty list is still sent and means everyone.
 */
function runOf({ type, start, end, ids }: RunValues): WeeklyRun | undefined {
  if (!type || !start || !end) return undefined;
  return { type, periodStartDate: start, periodEndDate: end, [type === 'group' ? 'groupIds' : 'workerIds']: ids };
}

function Subjects({ type, field }: { type: RunValues['type']; field: Field<string[]> }) {
  if (!type)
    return (
      <Text tone="neutral">
        {lang('Select a type above to choose who to settle.', 'Chagua aina hapo juu ili uchague wa kulipwa.')}
      </Text>
    );
  // Keeps value and label and drops the secondary text that the pickers would show.
  const options = (type === 'group' ? groupOptions() : workerOptions()).map(({ value, label }) => ({ value, label }));
  if (options.length === 0) return <Text tone="neutral">{lang(`No ${type}s available.`, 'Hakuna wa kuchagua.')}</Text>;
  const label = lang('Who to settle (none ticked means everyone)', 'Wa kulipwa (usipochagua ni wote)');
  return <CheckboxGroupField label={label} layout="grid" options={options} wide field={field} />;
}

/**
 * Asks the server for the settlements this run would create and sums their net, so no pay is
 * calculated in the browser.
 */
function Preview({ run }: { run: WeeklyRun }) {
  const read = () => manageData.rows('POST /contract-farming/weekly-settlements/preview', 'drafts?', { body: run });
  // The run is a new object on each render of the dialog, so its JSON text is the key: equal
  // content gives an equal key. The work-log path is followed because approving entries in the
  // list below changes what can be settled.
  const state = useFollow(useResource(read, [JSON.stringify(run)]), '/contract-farming/work-log').state.value;
  if (state.status === 'failed')
    return <Notice tone="warning">{lang('Preview unavailable', 'Mwonekano haupatikani')}</Notice>;
  if (state.status === 'loading') return <Notice>…</Notice>;
  return (
    <Notice>
      {lang('', 'Malipo ')}
      <strong>{state.data.length}</strong>
      {lang(' settlement(s), total net ', ', jumla halisi ')}
      <strong>{formatMoney(sumBy(state.data, ({ netPayableTzs }) => netPayableTzs))}</strong>
    </Notice>
  );
}

/** With none in the period, the latest show, so that it is plain that the work is dated elsewhere. */
function Entries({ values: { type, start, end, ids }, logs }: { values: RunValues; logs: WorkLogEntry[] }) {
  // With nobody ticked every entry passes, in line with the rule that none ticked means everyone.
  // Otherwise the id that fits the type is compared; an entry without that id becomes '' and
  // matches no ticked person.
  const theirs = logs.filter(
    (entry) => ids.length === 0 || ids.includes((type === 'group' ? entry.groupId : entry.workerId) ?? ''),
  );
  // Days are compared as text, which follows the calendar for year-month-day strings. Both ends
  // belong to the period: for 2025-03-03 to 2025-03-09, work on either of those days is included.
  const inPeriod = theirs.filter((entry) => dayOfEntry(entry) >= start && dayOfEntry(entry) <= end);
  // The arguments are swapped to put the newest day first. toSorted works on a copy, so the
  // filtered list keeps its order, and the sort runs only if the period turns out empty.
  const latest = () =>
    theirs.toSorted((one, other) => inOrder(dayOfEntry(other), dayOfEntry(one))).slice(0, LATEST_SHOWN);
  const period = spanText(start, end);
  return (
    <>
      {inPeriod.length === 0 && theirs.length > 0 && (
        <Notice tone="warning">
          {lang(
            `No work is dated ${period}. These latest entries lie outside it.`,
            `Hakuna kazi ya ${period}. Rekodi hizi ziko nje ya kipindi hicho.`,
          )}
        </Notice>
      )}
      <EntryList
        source={inPeriod.length > 0 ? inPeriod : latest()}
        emptyAction={false}
        moreActions={(rows) => [
          rows.some(({ status }) => status === 'logged') && {
            label: lang('Approve all pending', 'Idhinisha zote zinazosubiri'),
            // Offered when at least one listed row is still 'logged', but approveAll is given the
            // full set of rows, not just the pending ones.
            run: () => approveAll(rows),
          },
        ]}
      />
    </>
  );
}

/**
 * Has three outcomes: undefined when the values make no run, the reply itself when the call failed
 * or created something, and an explaining text when it succeeded with nothing created.
 */
async function generate(values: RunValues) {
  const run = runOf(values);
  if (!run) return undefined;
  const reply = await manageData.call('POST /contract-farming/weekly-settlements', { body: run });
  // A failed reply must be returned before its data is used, so the ok test comes first. An empty
  // created list is not an error to the server, yet it must not end in the message that
  // settlements were created.
  if (!reply.ok || reply.data.created.length > 0) return reply;
  toast(
    lang(
      'Nothing to settle — no approved work logs in this period.',
      'Hakuna cha kulipa — hakuna kazi zilizoidhinishwa kipindi hiki.',
    ),
    'info',
  );
  // The toast is brief; the returned text adds the period and what to do next, so the user can
  // change the dates and try again.
  const period = spanText(values.start, values.end);
  return lang(
    `No settlements created — there are no approved work-log entries for any ${run.type} in ${period}. Log work and approve it (Work Log tab), or adjust the dates above, then try again.`,
    `Hakuna malipo yaliyoandaliwa — hakuna kazi zilizoidhinishwa za ${period}. Rekodi kazi na uidhinishe, au badilisha tarehe, kisha ujaribu tena.`,
  );
}

export function openWeeklyRunDialog() {
  // periodAround supplies start and end for the week that contains today, so the dialog opens with
  // a usable period and lacks only the type.
  const initial: RunValues = { type: '', ...periodAround('week', today()), ids: [] };
  return openFormDialog({
    title: lang('Generate weekly settlement', 'Andaa malipo ya wiki'),
    submitLabel: lang('Generate', 'Tengeneza'),
    size: 'wide',
    initial,
    submit: generate,
    // Runs with the current values, so preview and entries follow each change. Changing the type
    // empties ids, because ticked worker ids would otherwise be sent as groupIds. The entries need
    // both dates but no type, so work can be looked at before one is picked.
    body({ fields, values }) {
      const run = runOf(values);
      return (
        <>
          <RadioField<RunValues['type']>
            label={lang('Settlement type', 'Aina ya malipo')}
            required={lang(
              'Pick a type first (Per worker or Per group).',
              'Chagua aina kwanza (Kwa mfanyakazi au Kwa kikundi).',
            )}
            layout="row"
            options={[
              { value: 'worker', label: lang('Per worker', 'Kwa mfanyakazi') },
              { value: 'group', label: lang('Per group', 'Kwa kikundi') },
            ]}
            wide
            field={fields.type}
            onChange={() => (fields.ids.value = [])}
          />
          <DateField label={lang('Period start', 'Mwanzo wa kipindi')} required field={fields.start} />
          <DateField label={lang('Period end', 'Mwisho wa kipindi')} required min={values.start} field={fields.end} />
          <Subjects type={values.type} field={fields.ids} />
          {run ? (
            <Preview run={run} />
          ) : (
            <Notice>{lang('Pick a type to preview.', 'Chagua aina ili kuhakiki.')}</Notice>
          )}
          {values.start && values.end && (
            <Loaded resource={workLogs}>{(logs) => <Entries values={values} logs={logs} />}</Loaded>
          )}
        </>
      );
    },
    failure: FAILED.action(),
    // Reads the number from the server's reply, not from the number of people ticked, since not
    // everyone chosen need have work to settle.
    success: ({ created }) =>
      lang(
        `${created.length} settlement(s) created — review then approve.`,
        `Malipo ${created.length} yameandaliwa — yakague kisha uidhinishe.`,
      ),
  });
}
