import type { ComponentChildren } from 'preact';
import { useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { Button } from '../actions/button.tsx';
import { classNames } from '../class-names.ts';
import { useFittingPlaceholder } from './fitting-placeholder.ts';
import type { Alternative, Control, FieldProps } from './use-control.ts';
import './field.css';

/** Somebody else has changed the same field meanwhile: shows what it says now, and offers to take it. */
function OtherValueNote({ text, isTheirs, take }: Alternative) {
  const value = text && `“${text}”`;
  const theirs = lang(
    `Somebody else has ${value === '' ? 'emptied this' : `changed this${value ? ` to ${value}` : ''}`}.`,
    `Mtu mwingine ${value === '' ? 'amefuta hapa' : `amebadilisha hapa${value ? ` kuwa ${value}` : ''}`}.`,
  );
  const own = value ? lang(`You had ${value}.`, `Wewe uliandika ${value}.`) : '';
  return (
    <div class="field-alternative" role="status">
      <span>{isTheirs ? theirs : own}</span>
      <Button variant="link" size="small" onClick={take}>
        {isTheirs ? lang('Take theirs', 'Tumia ya kwake') : lang('Back to mine', 'Rudisha yangu')}
      </Button>
    </div>
  );
}

interface FieldFrameProps {
  of: FieldProps;
  control: Omit<Control<unknown>, 'value' | 'set'>;
  /** The element that the label names, when not the control's own id. `false` for a group. */
  labelFor?: string | false;
  children: ComponentChildren;
}

/** The label above a control and the hint or error below it. */
export function FieldFrame({ of: props, control, labelFor, children }: FieldFrameProps) {
  if (control.isHidden) return null;
  const labelClass = classNames(
    'field-label',
    Boolean(props.required || control.attributes['aria-required']) && 'is-required',
  );
  return (
    <div ref={control.frame} class={classNames('field', props.wide && 'is-wide', props.class)}>
      {props.label && (
        <div class="field-heading">
          {labelFor === false ? (
            <span id={control.labelId} class={labelClass}>
              {props.label}
            </span>
          ) : (
            <label id={control.labelId} class={labelClass} for={labelFor ?? control.attributes.id}>
              {props.label}
            </label>
          )}
          {props.labelAction}
        </div>
      )}
      {children}
      {(control.error || props.hint) && (
        <div id={control.noteId} class={control.error ? 'field-error' : 'field-hint'}>
          {control.error ?? props.hint}
        </div>
      )}
      {control.alternative && <OtherValueNote {...control.alternative} />}
    </div>
  );
}

interface InputBoxProps {
  prefix?: ComponentChildren;
  suffix?: ComponentChildren;
  /** The input's own, to be shortened where a phone has no room for it. */
  placeholder?: string | undefined;
  children: ComponentChildren;
}

/** The bordered box of a control, with room for a unit, icon or button on either side. */
export function InputBox({ prefix, suffix, placeholder, children }: InputBoxProps) {
  const box = useRef<HTMLDivElement>(null);
  useFittingPlaceholder(box, placeholder);
  return (
    <div ref={box} class="input-box">
      {prefix && <span class="input-affix">{prefix}</span>}
      {children}
      {suffix && <span class="input-affix">{suffix}</span>}
    </div>
  );
}

/** The ARIA attributes of a control that is a group of inputs. */
export function groupAttributes(props: FieldProps, control: FieldFrameProps['control']) {
  const { id, 'aria-label': name, 'aria-describedby': note } = control.attributes;
  return {
    id,
    'aria-label': name,
    'aria-labelledby': props.label ? control.labelId : undefined,
    'aria-describedby': note,
  };
}
