import { CircleAlert } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { useEffect, useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { Button, type ButtonProps } from '../actions/button.tsx';
import { classNames } from '../class-names.ts';
import { WORDS } from '../common-words.ts';
import { useUnsavedGuard } from '../overlay/unsaved-guard.ts';
import { FormContext } from './form-context.ts';
import { FormGrid, type Columns } from './form-layout.tsx';
import { firstOnScreen, type FormStatus } from './use-form.ts';
import './form.css';

export type Submittable = FormStatus & { submit: () => Promise<unknown> };

/**
 * Why the last try did not save. Scrolls into view after each, since a long form may hide it; but rather the field that
 * somebody else has changed too, where there is no room for both.
 */
export function FormMessage({ form, id }: { form: FormStatus; id?: string | undefined }) {
  const shown = new Set(Array.from(form.mounted, (field) => field.name));
  const contested = Object.entries(form.others.value).filter(([name]) => !shown.has(name));
  const isTheirs = contested.some(([, other]) => other?.isTheirs);
  const line = useRef<HTMLDivElement>(null);
  const lastTry = useRef(0);
  const message = form.message.value;
  const tries = form.tries.value;
  useEffect(() => {
    const others = form.others.peek();
    const mounted = [...form.mounted];
    const isNewTry = tries !== lastTry.current;
    lastTry.current = tries;
    // The field that stopped this try has the focus by now. One that was changed during the save has stopped nothing.
    if (isNewTry && mounted.some(({ isWrong }) => isWrong())) return;
    const field = firstOnScreen(mounted.filter(({ name }) => name && others[name]?.isTheirs));
    for (const element of [line.current, field?.element]) element?.scrollIntoView({ block: 'nearest' });
  }, [message, tries]);
  if (!message) return null;
  return (
    <div ref={line} id={id} class="form-message" role="alert">
      <CircleAlert size={16} />
      <span>
        {message}
        {contested.map(([name, other]) => other?.text && <div key={name}>{other.text}</div>)}
      </span>
      {contested.length > 0 && (
        <Button size="small" onClick={() => form.exchange(contested.map(([name]) => name))}>
          {isTheirs ? lang('Take theirs', 'Tumia ya kwake') : lang('Back to mine', 'Rudisha yangu')}
        </Button>
      )}
    </div>
  );
}

export function SubmitButton({ of: form, children, ...button }: ButtonProps & { of: FormStatus }) {
  return (
    <Button type="submit" variant="primary" busy={form.busy.value} {...button}>
      {children ?? WORDS.save()}
    </Button>
  );
}

interface SaveBarProps {
  form: FormStatus;
  submitLabel?: string;
  busyLabel?: string;
  /** Further buttons, before the primary one. */
  actions?: ComponentChildren;
}

function SaveBar({ form, submitLabel, busyLabel, actions }: SaveBarProps) {
  const dirty = form.dirty.value;
  useUnsavedGuard(() => form.dirty.value);
  useEffect(() => void (form.staysOpen ??= true), []);
  return (
    <div class={classNames('save-bar', dirty && 'is-dirty')}>
      <span class="save-bar-state" role="status">
        {dirty && lang('Unsaved changes', 'Mabadiliko hayajahifadhiwa')}
        {form.saved.value && lang('Saved', 'Imehifadhiwa')}
      </span>
      {actions}
      <SubmitButton of={form} busyLabel={busyLabel}>
        {submitLabel}
      </SubmitButton>
    </div>
  );
}

interface FormProps extends SaveBarProps {
  form: Submittable;
  columns?: Columns;
  /** Replaces the save bar and its guard: for a form that ends in its own `SubmitButton`. */
  footer?: ComponentChildren;
  id?: string;
  messageId?: string;
  class?: string;
  children: ComponentChildren;
}

/** A form within a screen: its fields in a grid, the failure line and a save bar. */
export function Form({ columns, footer, id, messageId, children, ...props }: FormProps) {
  const { form } = props;

  function submit(event: Event) {
    event.preventDefault();
    void form.submit();
  }

  return (
    <form id={id} class={classNames('form', props.class)} noValidate onSubmit={submit}>
      <FormContext.Provider value={form}>
        <FormGrid columns={columns}>{children}</FormGrid>
      </FormContext.Provider>
      <FormMessage form={form} id={messageId} />
      {footer === undefined ? <SaveBar {...props} /> : footer}
    </form>
  );
}
