/*
 * Holds the two small dialogs of the task table: one adds a column, the other links two tasks.
 * Each collects a few fields and hands an edit to the shared record, which applies it to what is
 * stored at that time.
 */
import { lang } from '#core/language.ts';
import { randomUuid } from '#core/uuid.ts';
import { WORDS } from '#ui/common-words.ts';
import { RadioField } from '#ui/form/choice-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SearchSelectField } from '#ui/form/search-select-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { vxAlert } from '#ui/overlay/questions.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import type { LocalTask } from '../tasks/local-task.ts';
import { tasks } from '../tasks/task-store.ts';
import { TASK_WORDS } from '../tasks/task-terms.ts';
import { customFields, dependencies, withLink } from './table-records.ts';

/**
 * These keys are stored as the column's type, and the cell editor picks its field by them. A key
 * added here alone would be edited as text.
 */
const cellTypes = vocabulary<string>({
  text: ['Text', 'Maandishi'],
  number: ['Number', 'Namba'],
  date: ['Date', 'Tarehe'],
  checkbox: ['Checkbox', 'Kisanduku'],
  rating: ['Rating', 'Nyota'],
  dropdown: ['Dropdown', 'Orodha ya kuchagua'],
});

export function addCustomField(): void {
  // Made once per dialog, not per submit. If a submit is repeated, the filter below takes out the
  // column with this id before adding it, so there is never a second one.
  const id = `cf-${randomUuid()}`;
  void openFormDialog({
    title: lang('Add column', 'Ongeza safu'),
    size: 'small',
    initial: { label: '', type: 'text', choices: '' },
    submit({ label, type, choices }) {
      // Blank choices are dropped: “Red, , Blue” gives Red and Blue.
      const options = choices
        .split(',')
        .map((choice) => choice.trim())
        .filter(Boolean);
      // Only a dropdown gets options. For other types the spread of false adds nothing, even if
      // choices were typed before the type was changed.
      const field = { id, label, type, ...(type === 'dropdown' && { options }) };
      return customFields.change((all) => [...all.filter((other) => other.id !== id), field]);
    },
    body: ({ fields }) => (
      <>
        <TextField field={fields.label} label={lang('Column name', 'Jina la safu')} required autoFocus />
        <SelectField field={fields.type} label={WORDS.type()} options={cellTypes.options()} />
        {fields.type.value === 'dropdown' && (
          <TextField
            field={fields.choices}
            label={lang('Options (comma-separated)', 'Machaguo (tenganisha kwa koma)')}
            placeholder={lang('Option 1, Option 2', 'Chaguo 1, Chaguo 2')}
            required
          />
        )}
      </>
    ),
  });
}

export function addDep({ id, title }: LocalTask): void {
  // The task itself is left out, so it cannot be linked to itself.
  const others = tasks.all.filter((task) => task.id !== id).map((task) => ({ value: task.id, label: task.title }));
  if (others.length === 0) return void vxAlert(lang('No other tasks available.', 'Hakuna kazi nyingine.'));
  void openFormDialog({
    title: lang('Add link', 'Ongeza kiungo'),
    description: title,
    size: 'small',
    initial: { kind: 'blocks', target: '' },
    // The first id passed to withLink is the one that blocks. For task A and target B, “blocks”
    // links A to B, and “blocked” swaps them so that B blocks A.
    submit: ({ kind, target }) =>
      dependencies.change((all) => (kind === 'blocks' ? withLink(all, id, target) : withLink(all, target, id))),
    body: ({ fields }) => (
      <>
        <RadioField
          field={fields.kind}
          aria-label={WORDS.type()}
          layout="column"
          options={[
            { value: 'blocks', label: lang('This task blocks another', 'Kazi hii inazuia nyingine') },
            { value: 'blocked', label: lang('This task is blocked by another', 'Kazi hii inazuiwa na nyingine') },
          ]}
        />
        <SearchSelectField field={fields.target} label={TASK_WORDS.task()} options={others} required />
      </>
    ),
  });
}
