import { useSignal } from '@preact/signals';
import type { TargetedEvent } from 'preact';
import type { Binding } from './field.ts';
import { typingAttributes, type TypingProps } from './text-field.tsx';
import { useControl, type FieldProps } from './use-control.ts';

interface Notation<Value> {
  /** Nothing for text that cannot be read. */
  parse: (text: string) => Value | undefined;
  format: (value: Value) => string;
  /** The value of an empty box, and of one that cannot be read. */
  empty: Value;
  unreadableMessage: (text: string) => string;
  problem: (value: Value) => string | undefined;
  /** Text that may still be on its way to another value is taken only when typing ends. */
  isComplete?: (text: string) => boolean;
}

/**
 * A text box in front of a value that is not text. What was typed stays on screen until the box is
 * left, or until the value is changed from outside.
 */
export function useParsedControl<Value>(props: FieldProps & TypingProps & Binding<Value>, notation: Notation<Value>) {
  const draft = useSignal<{ text: string; value: Value; finished: boolean } | undefined>(undefined);
  const typedFor = (value: Value) => (draft.value?.value === value ? draft.value?.text : undefined);
  const textOf = (value: Value) => typedFor(value) ?? notation.format(value);
  const isUnreadable = (text: string) => text.trim() !== '' && notation.parse(text) === undefined;

  // Whatever the form says of the value, it was not what was typed.
  const shown = textOf(props.field ? props.field.value : props.value);
  const isMisread = draft.value?.finished && isUnreadable(shown);
  const error = props.error || (!props.disabled && isMisread && notation.unreadableMessage(shown));
  const control = useControl(
    { ...props, error },
    {
      isEmpty: (value) => !textOf(value).trim(),
      problem(value) {
        const text = textOf(value);
        return isUnreadable(text) ? notation.unreadableMessage(text) : notation.problem(value);
      },
      showProblem: draft.value?.finished,
      textOf: notation.format,
    },
  );

  function take(text: string, finished: boolean) {
    const ready = finished || (notation.isComplete?.(text) ?? true);
    const value = ready ? (notation.parse(text) ?? notation.empty) : control.value;
    // A typed 0 is kept as typed, since it would otherwise show as an empty box.
    const tidied = (finished && !isUnreadable(text) && notation.format(value)) || text;
    draft.value = { text: tidied, value, finished };
    if (value !== control.value) control.set(value);
  }

  function finish() {
    const text = typedFor(control.value);
    if (text !== undefined) take(text, true);
  }

  return {
    control,
    take,
    isTyped: typedFor(control.value) !== undefined,
    inputAttributes: {
      ...control.attributes,
      ...typingAttributes(props),
      autocomplete: 'off',
      value: textOf(control.value),
      onInput: (event: TargetedEvent<HTMLInputElement>) => take(event.currentTarget.value, false),
      onBlur() {
        finish();
        props.onBlur?.();
      },
      onKeyDown(event: KeyboardEvent) {
        if (event.key === 'Enter') finish();
        props.onKeyDown?.(event);
      },
    },
  };
}
