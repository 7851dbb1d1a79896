import type { ReadonlySignal } from '@preact/signals';
import { type ComponentChildren, createContext, type RefObject } from 'preact';
import { useContext, useLayoutEffect, useRef } from 'preact/hooks';
import { isRequired } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '../common-words.ts';
import { useUniqueId } from '../use-unique-id.ts';
import type { Binding, Field } from './field.ts';
import { FormContext } from './form-context.ts';

/** What every field takes. Without `label` it is the bare control, for cells and toolbars. */
export interface FieldProps {
  label?: string;
  /** The name of a bare control. */
  'aria-label'?: string;
  id?: string;
  /** The id of the line that shows the hint or the error. */
  noteId?: string;
  hint?: ComponentChildren;
  /** An error from outside the form, shown as long as it is given. */
  error?: string | false;
  /** A text here is the message for the empty field. */
  required?: boolean | string;
  disabled?: boolean;
  /** Spans every column of the grid. */
  wide?: boolean;
  /** A small link or button at the end of the label's line. */
  labelAction?: ComponentChildren;
  class?: string;
}

export type FieldMode = 'required' | 'optional' | 'hidden';

/** Makes the fields below it required or hidden, by their names, for a form that the company shapes. */
export const FieldModes = createContext<Partial<Record<string, FieldMode>>>({});

interface ControlRules<Value> {
  isEmpty?: (value: Value) => boolean;
  /** What is wrong with the entry, whether or not it gave a value. */
  problem?: (value: Value) => string | undefined;
  /** Shows the problem without waiting for a try to save. */
  showProblem?: boolean;
  /** As long as it is true, the problem stays out of sight. */
  isTyping?: ReadonlySignal<boolean>;
  /** How the control would show a value; nothing where only the control itself can. */
  textOf?: (value: Value) => string | undefined;
  /** It only holds other controls, which tell of each edit themselves. */
  isGroup?: boolean;
}

/** A control as it was last drawn. */
export interface DrawnControl {
  frame: RefObject<HTMLDivElement | null>;
  props: { field?: Field<unknown> | undefined; value?: unknown; onChange?: (value: never) => void };
}

/** Hear of what a person enters, just before the control takes it. `redo` enters it again. */
export const editListeners = new Set<(control: DrawnControl, redo?: () => unknown) => void>();

/** Another value that the field may have: somebody else's, or the person's own after theirs was taken. */
export interface Alternative {
  text: string | undefined;
  isTheirs: boolean;
  take: () => void;
}

export interface Control<Value> {
  value: Value;
  /**
   * Takes what a person entered, with `redo` where entering it again takes more than the value. Answers what `onChange`
   * did: a control that saves at once answers with its save.
   */
  set: (value: Value, redo?: () => unknown) => unknown;
  error: string | undefined;
  isHidden?: boolean;
  alternative?: Alternative | undefined;
  labelId: string;
  noteId: string;
  frame: RefObject<HTMLDivElement | null>;
  /** To spread on the element that takes the focus. */
  attributes: {
    id: string;
    disabled: boolean | undefined;
    'aria-label': string | undefined;
    'aria-required': true | undefined;
    'aria-invalid': true | undefined;
    'aria-describedby': string | undefined;
  };
}

const FOCUSABLE = ':is(input:not([type=hidden]), textarea, [role=combobox], [role=textbox])';

function isBlank(value: unknown): boolean {
  if (typeof value === 'string') return !value.trim();
  if (Array.isArray(value)) return value.length === 0;
  return value === null || value === undefined || value === false;
}

function plainText(value: unknown): string | undefined {
  if (typeof value === 'boolean') return value ? WORDS.yes() : WORDS.no();
  return typeof value === 'string' || typeof value === 'number' ? String(value) : undefined;
}

function requiredMessage({ required, label, 'aria-label': bareName }: FieldProps): string {
  if (typeof required === 'string') return required;
  const name = label ?? bareName;
  return name ? lang(...isRequired([name, name])) : lang('This field is required.', 'Jaza sehemu hii.');
}

/** Binds a control to its value and enrols it in the checks of the form around it. */
export function useControl<Value>(
  props: FieldProps & Binding<Value>,
  { isEmpty = isBlank, problem, showProblem, isTyping, textOf = plainText, isGroup }: ControlRules<Value> = {},
): Control<Value> {
  const form = useContext(FormContext);
  const mode = useContext(FieldModes)[props.field?.name ?? ''];
  const isRequired = Boolean(props.required) || mode === 'required';
  const ownId = useUniqueId();
  const frame = useRef<HTMLDivElement>(null);
  const drawn = useRef<DrawnControl>({ frame, props }).current;
  drawn.props = props;
  const read = () => (props.field ? props.field.value : props.value);

  const missing = () => (isRequired && isEmpty(read()) ? requiredMessage(props) : undefined);
  const ownError = () => problem?.(read()) ?? missing();
  const isWrong = () => mode !== 'hidden' && Boolean(props.field?.error ?? (!props.disabled && ownError()));

  useLayoutEffect(() => {
    const entry = {
      name: props.field?.name,
      element: frame.current,
      isWrong,
      focus: () => frame.current?.querySelector<HTMLElement>(FOCUSABLE)?.focus(),
      control: drawn,
    };
    form?.mounted.add(entry);
    return () => void form?.mounted.delete(entry);
  });

  const value = read();
  const visibleProblem = !isTyping?.value && (showProblem || form?.attempted.value) && problem?.(value);
  const visibleOwnError = visibleProblem || (form?.attempted.value && missing());
  const error = props.error || props.field?.error || (!props.disabled && visibleOwnError) || undefined;
  const noteId = props.noteId ?? `${ownId}-note`;
  const { name } = props.field ?? {};
  const other = name ? form?.others.value[name] : undefined;

  return {
    value,
    set(next, redo) {
      if (!isGroup) editListeners.forEach((hear) => hear(drawn, redo));
      if (props.field) props.field.value = next;
      return props.onChange?.(next);
    },
    error,
    isHidden: mode === 'hidden',
    alternative: other && {
      text: other.text ?? textOf(other.value as Value),
      isTheirs: other.isTheirs,
      take: () => name && form?.exchange([name]),
    },
    labelId: `${ownId}-label`,
    noteId,
    frame,
    attributes: {
      id: props.id ?? ownId,
      disabled: props.disabled,
      'aria-label': props['aria-label'],
      'aria-required': isRequired ? true : undefined,
      'aria-invalid': error ? true : undefined,
      'aria-describedby': error || props.hint ? noteId : undefined,
    },
  };
}
