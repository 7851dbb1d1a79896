import { useState } from 'preact/hooks';
import type { FarmRecord } from '#contract/farming/manage/farm-records.ts';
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
import { changeRecord } from '../store/farm-store.ts';
import { liveRecord } from './dashboard-content.ts';
import type { DashboardSpec, EditField } from './dashboard-specs.ts';
import { memberOf, textOf } from './expressions/values.ts';

type Typed = string | number | boolean;

/** An activity goes its usual way, through the member's rights and the two approvals. */
function applyEdit(spec: DashboardSpec, id: string, key: string, value: Typed): void {
  const record = liveRecord(spec, id);
  if (!record) return toast(lang('Could not find record to edit.', 'Rekodi ya kuhariri haikupatikana.'), 'error');
  const patch = spec.list === 'vibarua' ? changeKibarua : spec.server?.patch;
  if (patch) {
    const failure = () => lang('Save failed.', 'Imeshindwa kuhifadhi.');
    return void runRequest({
      request: () => patch(id, { [key]: value }),
      success: lang('Saved.', 'Imehifadhiwa.'),
      failure,
    });
  }
  if (!spec.list) return toast(lang('This entity is not editable yet.', 'Hiki bado hakihaririki.'), 'info');
  if (spec.list === 'activities') return void saveActivityChange(record, { [key]: value });
  changeRecord(spec.list, id, { [key]: value });
  toast(lang('Saved.', 'Imehifadhiwa.'));
}

interface EditProps {
  spec: DashboardSpec;
  record: FarmRecord;
}

/** Saves when the box is left, and then shows what is stored again. */
function InlineField({ spec, record, field: { key, label, coerce } }: EditProps & { field: EditField }) {
  const [typed, setTyped] = useState<Typed>();
  const stored = memberOf(record, key);
  const save = (value: Typed) => applyEdit(spec, record.id, key, value);

  function leave() {
    const value = typeof typed === 'string' ? typed.trim() : typed;
    const isWrong = typeof value === 'number' ? value < 0 : value === '' && key === 'name';
    if (isWrong) toast(lang('Save failed.', 'Imeshindwa kuhifadhi.'), 'error');
    else if (value !== undefined && value !== stored) save(value);
    setTyped(undefined);
  }

  const look = { label: lang(...label), onChange: setTyped, onBlur: leave };
  if (coerce === 'boolean') return <CheckboxField label={look.label} value={Boolean(stored)} onChange={save} />;
  return coerce === 'number' ? (
    <NumberField {...look} min={0} value={toAmount(typed ?? stored)} />
  ) : (
    <TextField {...look} value={textOf(typed ?? stored)} />
  );
}

export function EditPanel({ spec, record }: EditProps) {
  return (
    <FormGrid columns={3}>
      {spec.edit.map((field) => (
        <InlineField key={field.key} spec={spec} record={record} field={field} />
      ))}
    </FormGrid>
  );
}
