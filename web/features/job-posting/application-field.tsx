/*
 * Turns one form field into a labelled question with its help text and error line.
 * ApplicationField settles the ids and accessibility attributes, then LabelledControl picks the
 * control by field type and the way its label is attached. The ids are derived from fieldId, so
 * that must be unique within a form.
 */
import type { ComponentType } from 'preact';
import type { FormField } from '#contract/recruiting/library.ts';
import { classNames } from '#ui/class-names.ts';
import {
  FileControl,
  LineControl,
  MultiselectControl,
  ParagraphControl,
  RatingControl,
  SelectControl,
  YesNoControl,
  type ControlProps,
} from './answer-controls.tsx';
import './application-field.css';

type Controls = Partial<Record<FormField['type'], ComponentType<ControlProps>>>;

/**
 * A type found neither here nor among the groups falls back to LineControl.
 */
const SINGLE_CONTROLS: Controls = { long_text: ParagraphControl, select: SelectControl, file: FileControl };
/**
 * These controls consist of several inputs or buttons, so one label cannot point at them. They get
 * a fieldset whose legend holds the question.
 */
const CONTROL_GROUPS: Controls = { multiselect: MultiselectControl, yes_no: YesNoControl, rating: RatingControl };

function LabelledControl(props: ControlProps) {
  const { field, attributes } = props;
  const question = <span class={classNames('question-text', field.required && 'is-required')}>{field.label}</span>;
  const Group = CONTROL_GROUPS[field.type];
  const Control = SINGLE_CONTROLS[field.type] ?? LineControl;

  // The box stands inside its own label, with the question after it. The answer is a boolean, and
  // anything but true shows as unticked.
  if (field.type === 'consent') {
    return (
      <label class="question-consent">
        <input
          {...attributes}
          type="checkbox"
          data-field={field.fieldId}
          checked={props.answer === true}
          onChange={(event) => props.onAnswer?.(event.currentTarget.checked)}
        />
        {question}
      </label>
    );
  }
  return (
    <>
      {Group ? (
        <fieldset aria-describedby={attributes['aria-describedby']}>
          <legend>{question}</legend>
          <Group {...props} />
        </fieldset>
      ) : (
        <>
          <label for={attributes.id}>{question}</label>
          <Control {...props} />
        </>
      )}
      {field.helpText && <small class="muted">{field.helpText}</small>}
    </>
  );
}

/** One question as applicants see it. The browser's own controls are used, being lightest on cheap phones. */
export function ApplicationField({ error, ...props }: Omit<ControlProps, 'attributes'> & { error?: string }) {
  const { fieldId, type, label, required } = props.field;
  // A section is a heading between questions and takes no answer, so it needs no ids or error
  // line.
  if (type === 'section') return <h3 class="question-section">{label}</h3>;

  const errorId = `err_${fieldId}`;
  // The error element is drawn even without an error, so aria-describedby has a target from the
  // start. aria-invalid is left out altogether while there is no error.
  const attributes: ControlProps['attributes'] = {
    id: `answer_${fieldId}`,
    'aria-describedby': errorId,
    'aria-required': required,
    ...(error && { 'aria-invalid': true }),
  };
  return (
    <div class={classNames('application-question', error && 'has-error')} data-wrap={fieldId}>
      <LabelledControl {...props} attributes={attributes} />
      <small id={errorId} class="question-error">
        {error}
      </small>
    </div>
  );
}
