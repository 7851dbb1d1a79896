/*
 * Draws one box for each editable field of a dashboard and sends a change to wherever the record
 * is kept. What is typed stays in the box's own state until the box is left; then it is checked,
 * passed to applyEdit if it differs from the stored value, and dropped. applyEdit chooses between
 * the worker change, the server's patch, the activity route and the farm's own list, and tells the
 * member how it went.
 */
import { useState } from 'preact/hooks';
import { toAmount } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { saveActivityChange } from '../manage/activities/activity-changes.ts';
import { changeKibarua } from '../manage/workers/worker-sync.ts';
import { changeRecord, findRecord } from '../store/farm-store.ts';
import type { Dashboard, DashboardContent, EditField } from './dashboard.ts';

type Typed = string | number | boolean;

/** An activity goes its usual way, through the member's rights and the two approvals. */
function applyEdit(
  { list, patch, contentOf }: Dashboard,
  id: string,
  changes: Record<string, Typed>,
): boolean | Promise<boolean> {
  function refuse(text: string, tone: 'error' | 'info' = 'error') {
    toast(text, tone);
    return false;
  }
  const notSaved = () => lang('Save failed.', 'Imeshindwa kuhifadhi.');
  if (!contentOf(id)) return refuse(lang('Could not find record to edit.', 'Rekodi ya kuhariri haikupatikana.'));
  // Vibarua sit in a farm list yet have a save of their own, so they must be caught before the
  // plain list change further down.
  const save = list === 'vibarua' ? changeKibarua : patch;
  if (save) {
    return runRequest({
      request: () => save(id, changes),
      success: lang('Saved.', 'Imehifadhiwa.'),
      failure: notSaved,
    });
  }
  // Reached by a dashboard with neither a patch nor a farm list, so this is news rather than an
  // error.
  if (!list) return refuse(lang('This entity is not editable yet.', 'Hiki bado hakihaririki.'), 'info');
  const activity = list === 'activities' && findRecord(list, id);
  if (activity) return saveActivityChange(activity, changes);
  // Where the member's role does not allow it, that has been said.
  if (!changeRecord(list, id, changes)) return false;
  toast(lang('Saved.', 'Imehifadhiwa.'));
  return true;
}

interface EditProps {
  dashboard: Dashboard;
  id: string;
  content: DashboardContent;
}

/** Older records hold some phone numbers as numbers. */
const textOf = (value: unknown) => (typeof value === 'string' || typeof value === 'number' ? String(value) : '');

/** Saves when the box is left, and then shows what is stored again. */
function InlineField({ dashboard, id, content, field: { key, label, coerce } }: EditProps & { field: EditField }) {
  // Undefined means untouched, while an empty string is a real entry that clears the box.
  const [typed, setTyped] = useState<Typed>();
  const stored = content.stored(key);
  const save = (value: Typed) => applyEdit(dashboard, id, { [key]: value });

  function leave() {
    // Trimmed first, so a name of blanks alone counts as empty and is refused. Other texts may be
    // emptied.
    const value = typeof typed === 'string' ? typed.trim() : typed;
    const isWrong = typeof value === 'number' ? value < 0 : value === '' && key === 'name';
    if (isWrong) toast(lang('Save failed.', 'Imeshindwa kuhifadhi.'), 'error');
    else if (value !== undefined && value !== stored) void save(value);
    // Cleared after a refusal as well, so a bad entry gives way to the stored value.
    setTyped(undefined);
  }

  const shown = typed ?? stored;
  const look = { label: lang(...label), onChange: setTyped, onBlur: leave };
  // A tick has no typing stage, so it saves at once and shows the stored value only.
  if (coerce === 'boolean') return <CheckboxField label={look.label} value={Boolean(stored)} onChange={save} />;
  return coerce === 'number' ? (
    <NumberField {...look} min={0} value={toAmount(shown)} />
  ) : (
    <TextField {...look} value={textOf(shown)} />
  );
}

export function EditPanel(props: EditProps) {
  return (
    <FormGrid columns={3}>
      {props.dashboard.edit.map((field) => (
        <InlineField key={field.key} {...props} field={field} />
      ))}
    </FormGrid>
  );
}
