/*
 * Draws the input for each kind of application question and reports what the applicant enters. The
 * controls keep no answer of their own: the current one comes in through the props and each change
 * goes out through onAnswer, so the caller must feed it back. Typed, select and yes/no answers go
 * out as strings, ticked options as an array and ratings as a number. Files travel apart from
 * answers, through file and onFile.
 */
import { FileText, X } from 'lucide-preact';
import type { Answer } from '#contract/recruiting/application.ts';
import { EXAMPLE_EMAIL } from '#contract/recruiting/default-form.ts';
import type { FormField } from '#contract/recruiting/library.ts';
import { formatFileSize } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { DropZone } from '#ui/form/files/drop-zone.tsx';
import { Stars } from './stars.tsx';

export interface ControlProps {
  field: FormField;
  answer?: Answer;
  /**
   * Optional, like onFile: without it a control still draws but reports nothing.
   */
  onAnswer?: (answer: Answer) => void;
  file?: File;
  /** Called without a file when the kept one is removed. */
  onFile?: (file?: File) => void;
  /** What ties the control to its label and its error line. */
  attributes: { id: string; 'aria-invalid'?: true; 'aria-describedby': string; 'aria-required'?: boolean };
}

/**
 * Types without an entry here add nothing and leave a plain text input.
 */
const INPUT_TYPES: Partial<Record<FormField['type'], object>> = {
  email: { type: 'email', autocomplete: 'email', placeholder: EXAMPLE_EMAIL },
  phone: { type: 'tel', autocomplete: 'tel' },
  url: { type: 'url', autocomplete: 'url' },
  number: { type: 'number', step: 'any' },
  date: { type: 'date' },
};

/**
 * Shared by the input, the textarea and the select. A missing answer becomes an empty string,
 * which keeps the element controlled, and the reported value is a string even for a number
 * question.
 */
function typedAttributes({ field, answer = '', onAnswer, attributes }: ControlProps) {
  return {
    ...attributes,
    class: 'answer-box',
    'data-field': field.fieldId,
    value: String(answer),
    onInput: (event: { currentTarget: { value: string } }) => onAnswer?.(event.currentTarget.value),
  };
}

export function LineControl(props: ControlProps) {
  const { type, fieldId, required, placeholder, maxLength } = props.field;
  // Later spreads win. The question's own placeholder replaces the email example, while an empty
  // one spreads nothing and leaves the example in place.
  const kind: object = {
    autocomplete: fieldId === 'full_name' ? 'name' : 'on',
    ...INPUT_TYPES[type],
    ...(placeholder && { placeholder }),
  };
  return <input {...typedAttributes(props)} {...kind} required={required} maxlength={maxLength} />;
}

export function ParagraphControl(props: ControlProps) {
  return <textarea {...typedAttributes(props)} rows={3} placeholder={props.field.placeholder} />;
}

export function SelectControl(props: ControlProps) {
  return (
    <select {...typedAttributes(props)}>
      <option value="">{lang('Choose…', 'Chagua…')}</option>
      {props.field.options?.map((option) => (
        <option value={option}>{option}</option>
      ))}
    </select>
  );
}

export function MultiselectControl({ field, answer, onAnswer }: ControlProps) {
  const { options = [] } = field;
  const ticked = Array.isArray(answer) ? answer : [];
  // Keeps an option when exactly one of "already ticked" and "just toggled" holds. With options A,
  // B, C and C ticked, toggling A gives A and C. Filtering the options keeps the answer in their
  // order and drops ticked values that are no longer offered.
  const toggle = (option: string) => onAnswer?.(options.filter((each) => ticked.includes(each) !== (each === option)));
  return (
    <div class="answer-options">
      {options.map((option) => (
        <label class="answer-option">
          <input
            type="checkbox"
            data-msfield={field.fieldId}
            value={option}
            checked={ticked.includes(option)}
            onChange={() => toggle(option)}
          />
          {option}
        </label>
      ))}
    </div>
  );
}

export function YesNoControl({ field, answer, onAnswer, attributes }: ControlProps) {
  // The keys are what gets reported and compared, so a stored answer does not depend on the
  // reader's language.
  const options = { yes: WORDS.yes(), no: WORDS.no() };
  return (
    <div class="answer-options" data-yesno={field.fieldId}>
      {Object.entries(options).map(([value, label]) => (
        <label class="answer-option yn-opt" data-val={value}>
          <input type="radio" name={attributes.id} checked={answer === value} onChange={() => onAnswer?.(value)} />
          {label}
        </label>
      ))}
    </div>
  );
}

export function RatingControl({ field, answer, onAnswer }: ControlProps) {
  // A missing answer turns into NaN, which compares false with every star, so none is lit.
  return <Stars data-rating={field.fieldId} rating={Number(answer)} onRate={(stars) => onAnswer?.(stars)} />;
}

/**
 * Only the first of the files handed over is passed on. The chip below appears once the caller
 * returns that file as a prop.
 */
export function FileControl({ field, file, onFile, attributes }: ControlProps) {
  return (
    <>
      <DropZone
        accept={field.accept}
        title={lang('Drop a file or click to upload', 'Dondosha faili au bofya kupakia')}
        note={field.accept?.replaceAll(/\s*,\s*/g, ', ')}
        input={attributes}
        onFiles={([first]) => onFile?.(first)}
      />
      {file && (
        <div class="chosen-file" data-filechips={field.fieldId}>
          <FileText size={16} aria-hidden="true" />
          <span class="truncate">{file.name}</span>
          <small class="muted figure">{formatFileSize(file.size)}</small>
          <IconButton icon={X} size="small" label={lang('Remove file', 'Ondoa faili')} onClick={() => onFile?.()} />
        </div>
      )}
    </>
  );
}
