/*
 * Draws the fields that a person types text into: one line, a password or several lines. Each gets
 * its value, id and error state from `useControl` and writes every input event back through
 * `control.set`. `PasswordField` is a `TextField` whose type switches with a button, so it binds
 * nothing itself. The attributes from `typingAttributes` are spread after those of the control,
 * and neither set includes the value.
 */
import { Eye, EyeOff } from 'lucide-preact';
import type { ComponentChildren, Ref } from 'preact';
import { useState } from 'preact/hooks';
import { isEmailAddress } from '#contract/email-address.ts';
import { lang } from '#core/language.ts';
import { useUniqueId } from '../use-unique-id.ts';
import { FieldFrame, InputBox } from './field-frame.tsx';
import type { Binding } from './field.ts';
import { useControl, type FieldProps } from './use-control.ts';

export interface TypingProps {
  placeholder?: string;
  readOnly?: boolean;
  autoFocus?: boolean;
  maxLength?: number;
  name?: string;
  onBlur?: () => void;
  onKeyDown?: (event: KeyboardEvent) => void;
}

/** The attributes that every typed-in control hands to its element as they are. */
export function typingAttributes(props: TypingProps) {
  // Picks the props by name, so that others, such as `label` or `field`, do not end up on the
  // element. `autoFocus` and `maxLength` change to the lower-case names of the HTML attributes.
  const { placeholder, readOnly, autoFocus, maxLength, name, onBlur, onKeyDown } = props;
  return { placeholder, readOnly, autofocus: autoFocus, maxlength: maxLength, name, onBlur, onKeyDown };
}

type TextProps = FieldProps & TypingProps & Binding<string>;

type TextFieldProps = TextProps & {
  /** `email` also checks the address. */
  type?: 'text' | 'email' | 'tel' | 'url' | 'password' | 'time' | 'month';
  inputMode?: 'numeric' | 'decimal';
  autoComplete?: string;
  prefix?: ComponentChildren;
  suffix?: ComponentChildren;
  /** Offered while typing; any other text is still accepted. */
  suggestions?: readonly string[];
  /** What is wrong with the text, for a kind of field with a rule of its own. */
  problem?: (text: string) => string | undefined;
  /** Shows the problem without waiting for a try to save. */
  showProblem?: boolean;
  inputRef?: Ref<HTMLInputElement>;
};

/**
 * An empty text is no problem here, because `required` decides whether it may stay empty. Spaces
 * around the address are ignored for the check but remain in the value.
 */
function emailProblem(text: string): string | undefined {
  if (!text.trim() || isEmailAddress(text.trim())) return undefined;
  return lang('Enter a valid email address.', 'Weka anwani sahihi ya barua pepe.');
}

export function TextField(props: TextFieldProps) {
  // A `problem` from the caller replaces the email check rather than adding to it. An error it
  // returns comes before the message for a required field.
  const { problem = props.type === 'email' ? emailProblem : undefined, showProblem } = props;
  const control = useControl(props, { problem, showProblem });
  const listId = useUniqueId();
  // Typed as a plain `object`, so its members are not checked against the input's own attribute
  // types. `list` ties the input to the `datalist` below and stays undefined without suggestions.
  const kind: object = { type: props.type ?? 'text', list: props.suggestions && listId };
  return (
    <FieldFrame of={props} control={control}>
      <InputBox prefix={props.prefix} suffix={props.suffix} placeholder={props.placeholder}>
        <input
          {...control.attributes}
          {...typingAttributes(props)}
          ref={props.inputRef}
          {...kind}
          inputMode={props.inputMode}
          autocomplete={props.autoComplete ?? 'off'}
          value={control.value}
          onInput={(event) => control.set(event.currentTarget.value)}
        />
      </InputBox>
      {props.suggestions && (
        <datalist id={listId}>
          {props.suggestions.map((suggestion) => (
            <option key={suggestion} value={suggestion} />
          ))}
        </datalist>
      )}
    </FieldFrame>
  );
}

type PasswordFieldProps = TextProps & { autoComplete?: string; toggleLabels?: { show: string; hide: string } };

/**
 * The order of the props matters: `autoComplete` comes before the spread, so a caller can change
 * it, while `type` and `suffix` come after and cannot be replaced. An `autoComplete` passed as
 * undefined also overrides 'new-password', and `TextField` then falls back to 'off'.
 */
export function PasswordField(props: PasswordFieldProps) {
  const { show, hide } = props.toggleLabels ?? { show: lang('Show', 'Onyesha'), hide: lang('Hide', 'Ficha') };
  // Switching changes only the input's type. The text lives in the binding, so it is kept.
  const [revealed, setRevealed] = useState(false);
  return (
    <TextField
      autoComplete="new-password"
      {...props}
      type={revealed ? 'text' : 'password'}
      suffix={
        <button
          type="button"
          class="input-button"
          aria-label={revealed ? hide : show}
          aria-pressed={revealed}
          onClick={() => setRevealed(!revealed)}
        >
          {revealed ? <EyeOff size={16} /> : <Eye size={16} />}
        </button>
      }
    />
  );
}

/** Spans the grid unless `wide={false}`. */
export function TextAreaField(props: TextProps & { rows?: number; inputRef?: Ref<HTMLTextAreaElement> }) {
  // Has no rule but `required`, for which a text of nothing but spaces counts as empty. Below,
  // `wide: true` stands before the spread so that the caller's own `wide` wins.
  const control = useControl(props);
  return (
    <FieldFrame of={{ wide: true, ...props }} control={control}>
      <InputBox>
        <textarea
          {...control.attributes}
          {...typingAttributes(props)}
          ref={props.inputRef}
          rows={props.rows ?? 3}
          value={control.value}
          onInput={(event) => control.set(event.currentTarget.value)}
        />
      </InputBox>
    </FieldFrame>
  );
}
