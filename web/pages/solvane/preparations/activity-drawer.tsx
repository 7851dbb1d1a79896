/*
 * Edits one activity of the plan in a drawer, or adds a new one, and keeps a short log inside the
 * activity itself. Form and notes are saved separately, but both go through savePlan with a
 * callback that works on the items it is given, not on the copy the drawer was opened with. Each
 * such save adds a log entry. The log is read from the live workspace, so a new note can appear
 * while the drawer stays open.
 */
import { useState } from 'preact/hooks';
import type { Activity, LogEntry } from '#contract/solvane/plan.ts';
import { textDraft } from '#core/drafts/text-draft.ts';
import { lang } from '#core/language.ts';
import { changedFields } from '#core/saves/changed-fields.ts';
import { memberName } from '#core/session/session-store.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { randomUuid } from '#core/uuid.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Timeline } from '#ui/display/timeline.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { withWorkspace, workspace as liveWorkspace } from '../event-data.ts';
import type { InEvent } from '../frame/event-view.tsx';
import { EVENT_WORDS } from '../words.ts';
import { ContactFields, contactValues } from './contact-fields.tsx';
import { activityStatuses, categoriesOf } from './plan-rules.ts';
import { OTHER_CATEGORY } from './preset.ts';
import { changePlan, readPlanned, savePlan, shownPlan, withoutRecord, withRecord } from './save-plan.ts';

/**
 * New entries go in front and the list is cut at this length, so the 41st entry pushes out the
 * oldest.
 */
const MOST_LOG_ENTRIES = 40;

/**
 * The keys are what withLogEntry stores as the action, so entries already saved depend on them for
 * their label.
 */
const logActions = vocabulary({
  created: ['Added', 'Imeongezwa'],
  updated: ['Edited', 'Imehaririwa'],
  status: ['Status changed', 'Hali imebadilishwa'],
  note: ['Note', 'Dokezo'],
});

/**
 * Returns a copy and leaves the given activity as it is. The activity's updatedAt takes the time
 * of the entry, so the two agree.
 */
function withLogEntry(activity: Activity, action: string, text = ''): Activity {
  const entry: LogEntry = {
    id: randomUuid(),
    at: new Date().toISOString(),
    action,
    text,
    byName: memberName() || undefined,
  };
  return { ...activity, logs: [entry, ...(activity.logs ?? [])].slice(0, MOST_LOG_ENTRIES), updatedAt: entry.at };
}

/**
 * Picks the one entry that a save leaves behind. A change of status wins over other edits: a new
 * title and a new status saved together are logged as the status alone, with its label as the
 * text.
 */
function logged(edited: Activity, stored: Activity | undefined): Activity {
  if (!stored) return withLogEntry(edited, 'created');
  if (stored.status === edited.status) return withLogEntry(edited, 'updated');
  return withLogEntry(edited, 'status', activityStatuses.label(edited.status));
}

function ActivityLog({ workspace, id }: InEvent & { id: string }) {
  // The key holds the activity's id, so that text begun for one activity does not turn up under
  // another.
  const { text: note } = textDraft(`activity-note:${id}`);
  // The workspace prop is the one from when the drawer was opened, so the live one comes first. An
  // activity that is no longer in the plan gives an empty log.
  const logs = shownPlan(liveWorkspace.data ?? workspace).items.find((activity) => activity.id === id)?.logs ?? [];

  async function addNote() {
    const text = note.value.trim();
    // Matched by id among the items at the time of saving. If the activity is gone by then, the
    // map changes nothing.
    const noted = (activity: Activity) => (activity.id === id ? withLogEntry(activity, 'note', text) : activity);
    const request = () => savePlan(workspace, ({ items }) => ({ items: items.map(noted) }));
    // A blank note sends no request, and the text is cleared only after a request that succeeded,
    // so a failed one can be tried again.
    if (text && (await runRequest({ request }))) note.value = '';
  }

  return (
    <Stack class="is-wide">
      <TextAreaField
        label={lang('New note', 'Dokezo jipya')}
        field={note}
        rows={2}
        labelAction={
          <Button variant="link" size="small" onClick={addNote}>
            {lang('Add note', 'Ongeza dokezo')}
          </Button>
        }
      />
      <Timeline
        entries={logs.map((entry) => ({
          title: entry.text || logActions.label(entry.action),
          time: formatDateTime(entry.at),
          detail: entry.byName,
        }))}
      />
    </Stack>
  );
}

/**
 * An activity opens it for editing; a category alone preselects the group for a new one.
 */
interface Opening {
  activity?: Activity;
  category?: string;
}

function ActivityDrawer({ workspace, activity, category, close }: InEvent & Opening & { close: () => void }) {
  // Kept in state so that the id stays the same over all renders. If the first save of a new
  // activity went through but its reply was lost, the next try finds the stored record by this id
  // and edits it, where a fresh id would add a second one.
  const [id] = useState(activity?.id ?? randomUuid());
  const plan = shownPlan(workspace);
  // Used for the first values and by editedRecord, so that both have the same shape. A bundle that
  // the plan no longer has becomes the empty choice, because the select has no option for it.
  const valuesOf = (known?: Activity) => ({
    title: known?.title ?? '',
    category: known?.category || category || OTHER_CATEGORY,
    status: known?.status ?? 'todo',
    ...contactValues(known),
    budgetTzs: known?.budgetTzs ?? 0,
    agreedCostTzs: known?.agreedCostTzs ?? 0,
    spentTzs: known?.spentTzs ?? 0,
    bundleId: plan.bundles.find((bundle) => bundle.id === known?.bundleId)?.id ?? '',
    notes: known?.notes ?? '',
  });
  const form = useForm({
    initial: valuesOf(activity),
    record: editedRecord(readPlanned(workspace, 'items'), 'id', activity, valuesOf),
    submit: (values, before) =>
      savePlan(workspace, ({ items }) => {
        // For a new activity nothing is stored, so the values are compared with an empty object
        // and all count as changed. For a known one the stored record is the base: if a colleague
        // raised the paid sum from 0 to 200 and only the title was edited here, the result has the
        // new title and 200.
        const stored = items.find((item) => item.id === id);
        // Only what was changed here: a colleague may have entered a payment or a contact meanwhile. The older fields
        // go, so that an emptied contact does not fall back to them.
        const edited = {
          ...values,
          ...stored,
          agreedCostTzs: stored?.agreedCostTzs ?? 0,
          ...changedFields(stored ? before : {}, { ...values, title: values.title.trim() }),
          id,
          vendorName: undefined,
          vendorPhone: undefined,
        };
        // The status is compared with the stored one after merging, so a colleague's change of
        // status is not logged as made here.
        return { items: withRecord(items, logged(edited, stored)) };
      }),
    onSaved() {
      close();
      toast(EVENT_WORDS.saved());
    },
  });
  const { fields } = form;

  // The drawer closes only when changePlan reports success. Otherwise it stays open with what was
  // typed.
  async function deleteActivity() {
    const question = lang('Delete this activity?', 'Futa shughuli hii?');
    if (await changePlan(workspace, ({ items }) => ({ items: withoutRecord(items, id) }), question)) close();
  }

  return (
    <FormDialog
      drawer
      form={form}
      title={activity?.title ?? lang('New activity', 'Shughuli mpya')}
      footer={activity && <Button onClick={deleteActivity}>{WORDS.delete()}</Button>}
    >
      <TextField field={fields.title} label={lang('What is to be done', 'Kinachofanyika')} required wide />
      <SelectField field={fields.category} label={WORDS.category()} options={categoriesOf(plan)} />
      <SelectField field={fields.status} label={WORDS.status()} options={activityStatuses.options()} />
      <ContactFields fields={fields} />
      <MoneyField field={fields.budgetTzs} label={lang('Budget', 'Bajeti')} />
      <MoneyField field={fields.agreedCostTzs} label={lang('Agreed cost', 'Makubaliano')} />
      <MoneyField field={fields.spentTzs} label={lang('Paid', 'Imelipwa')} />
      <SelectField
        field={fields.bundleId}
        label={lang('Bundle', 'Kifurushi')}
        options={[
          { value: '', label: '—' },
          ...plan.bundles.map((bundle) => ({ value: bundle.id, label: bundle.title })),
        ]}
      />
      <TextAreaField field={fields.notes} label={WORDS.notes()} rows={2} wide />
      {activity && <ActivityLog workspace={workspace} id={id} />}
    </FormDialog>
  );
}

export const showActivity = withWorkspace((workspace, opening: Opening) =>
  openDialog((close) => <ActivityDrawer workspace={workspace} {...opening} close={close} />),
);
