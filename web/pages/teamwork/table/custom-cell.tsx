/*
 * Edits one cell of a column that the company added to the task table. A cell shows its draft
 * while there is one, else the stored value, and both ways of editing end in saveCell.
 */
import { useSignal } from '@preact/signals';
import { Stars } from '#features/job-posting/stars.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import type { LocalTask } from '../tasks/local-task.ts';
import { type CellValue, type CustomField, taskFields } from './table-records.ts';

export function saveCell(taskId: string, fieldId: string, value: CellValue): Promise<boolean> {
  return runRequest({
    // The edit builds on the record handed to it, not on the one on screen, so other tasks and
    // columns keep their values. A task with no values yet starts from an empty row.
    request: () => taskFields.change((all) => ({ ...all, [taskId]: { ...all[taskId], [fieldId]: value } })),
  });
}

/**
 * What is typed is saved when the cell is left, and stays in it after a failure. What is chosen is saved at once, and
 * goes back.
 */
export function CustomCell({ task, field }: { task: LocalTask; field: CustomField }) {
  // Undefined means that nothing is pending. Null is a real draft, a number field that was
  // emptied, so `??` could not tell the two apart.
  const draft = useSignal<CellValue | undefined>(undefined);
  const stored = taskFields.data?.[task.id]?.[field.id] ?? null;
  const value = draft.value === undefined ? stored : draft.value;

  async function save() {
    const entered = draft.peek();
    if (entered === undefined) return;
    // The draft may have changed during the wait. It is dropped only if it is still what was
    // saved; newer typing stays for its own save.
    if ((await saveCell(task.id, field.id, entered)) && draft.peek() === entered) draft.value = undefined;
  }
  const type = (typed: CellValue) => void (draft.value = typed);
  async function choose(chosen: CellValue) {
    type(chosen);
    await save();
    // After a failed save the draft is still there, and dropping it brings the stored value back.
    if (draft.peek() === chosen) draft.value = undefined;
  }

  const name = { 'aria-label': `${field.label}: ${task.title}` };
  const typing = { ...name, class: 'task-cell', onChange: type, onBlur: () => void save() };
  const text = String(value ?? '');
  switch (field.type) {
    case 'number':
      return <NumberField {...typing} nullable value={typeof value === 'number' ? value : null} />;
    case 'date':
      return <DateField {...name} class="task-cell" value={text} onChange={choose} />;
    case 'checkbox':
      return <CheckboxField {...name} value={value === true} onChange={choose} />;
    case 'rating':
      // Choosing the present rating clears it: with 4 stored, a click on the fourth star saves 0.
      return <Stars rating={Number(value)} onRate={(stars) => choose(stars === value ? 0 : stars)} />;
    case 'dropdown':
      return (
        <SelectField<string>
          {...name}
          class="task-cell"
          value={text}
          onChange={choose}
          options={[{ value: '', label: '—' }, ...(field.options ?? [])]}
        />
      );
    default:
      return <TextField {...typing} value={text} />;
  }
}
