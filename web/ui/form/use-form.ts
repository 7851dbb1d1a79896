import { batch, computed, signal, type ReadonlySignal, type Signal } from '@preact/signals';
import { useRef, useState } from 'preact/hooks';
import { isSame } from '#contract/same-value.ts';
import { lang } from '#core/language.ts';
import { failureText, type FailureWording, isNetworkFailure } from '#core/requests/request.ts';
import { whileSaving } from '#core/saves/underway.ts';
import { addToToast, toast, WARNING_MS } from '../feedback/toast.tsx';
import type { EditedRecord } from './edited-record.ts';
import { fieldsOf, type Fields } from './field.ts';
import { createFormSave, type FormAttempt, type SubmitOutcome, wentThrough } from './form-save.ts';
import { createRecordJoin, type RecordJoin } from './record-join.ts';
import type { SaveHold } from './save-hold.ts';
import type { DrawnControl } from './use-control.ts';

/** Each time, somebody else was quicker to save the same record. */
const MOST_ROUNDS = 4;

/** Says that an earlier save went through without what was changed since, where no toast tells of the save. */
export const tellWarning = (text: string) => toast(text, 'warning', { duration: WARNING_MS });

const keptText = () =>
  lang('What somebody else changed meanwhile was kept.', 'Alichobadilisha mtu mwingine kimebaki pia.');

type Message = string | false | null | undefined;

/** A message for each wrong field (`name: !name && 'Name is required.'`), or one for the form. */
export type FormErrors<Values> = { [Name in keyof Values]?: Message } | Message;

type Edited<Values> = EditedRecord<Values> | undefined;

export interface FormOptions<Values, Saved> {
  initial: Values;
  /**
   * What the form edits, by `editedRecord`: a save then changes only what the person changed. A function where the record
   * is picked in the form, which then goes on from it by `resume`.
   */
  record?: Edited<NoInfer<Values>> | ((values: NoInfer<Values>) => Edited<NoInfer<Values>>);
  validate?: (values: Values) => FormErrors<Values>;
  /**
   * Returns nothing when the person backed out, at a confirmation for instance. A form that sends only what differs
   * compares with `stored`: the record may have changed since the form opened, also by a save whose reply was lost.
   */
  submit: (values: Values, stored: Values) => SubmitOutcome<Saved> | Promise<SubmitOutcome<Saved>>;
  /** The fields that this submission saves, in a form that is saved step by step. What was typed in others stays unsaved. */
  part?: () => readonly (keyof Values)[];
  /**
   * Which button was pressed, in a form that can be saved in several ways. A save in another way is no repeat. A ref holds
   * the earlier button while an earlier save is finished, so that `submit` and `onSaved` go by what was asked for then.
   */
  choice?: (() => unknown) | { current: unknown };
  /** With a `warning`, an earlier save went through, and `values` are not those on screen: what was corrected is not in it. */
  onSaved?: (saved: Saved, values: Values, warning?: string) => void;
  /**
   * Whether what is typed during a save is still on screen after it, to be saved next. Else the person is told that it came
   * too late. A form with a save bar stays open unless it says otherwise.
   */
  staysOpen?: boolean;
  /** Where `onSaved` goes on to another page, which would take a toast with it. */
  readWarning?: (warning: string) => Promise<void>;
  /** As for `failureText`: a plain text is shown when a failed reply gives no reason of its own. */
  failure?: FailureWording;
}

/** A control on screen, which knows its own rules (required, a real date, within limits). */
interface MountedField {
  name: string | undefined;
  element: HTMLElement | null;
  isWrong: () => boolean;
  focus: () => void;
  control: DrawnControl;
}

/** What the frame around a form, and the controls in it, need to know of it. */
export interface FormStatus extends Pick<RecordJoin<object>, 'others' | 'exchange'> {
  busy: ReadonlySignal<boolean>;
  dirty: ReadonlySignal<boolean>;
  /** True from a successful save until the next edit. */
  saved: ReadonlySignal<boolean>;
  /** How often a save was tried since the form was last fresh. */
  tries: ReadonlySignal<number>;
  /** Errors stay out of sight until the first try to save. */
  attempted: ReadonlySignal<boolean>;
  /** Why the last try did not save, when no single field is to blame. */
  message: ReadonlySignal<string>;
  mounted: Set<MountedField>;
  /** Set while a save has to wait for what a text in a picker's box stands for. */
  hold: { busy: Signal<boolean>; current?: SaveHold | undefined };
  staysOpen?: boolean | undefined;
}

export interface FormState<Values, Saved = unknown> extends FormStatus {
  fields: Fields<Values>;
  /** The current values. Reading them while rendering redraws on every edit. */
  readonly values: Values;
  set: (changes: Partial<Values>) => void;
  /** Sets what the form knows by itself: nobody has typed it, so leaving the form would lose nothing. */
  prefill: (changes: Partial<Values>) => void;
  /** Goes on with what was typed earlier, when the fields still held `before`: the record may have changed since. */
  resume: (typed: Partial<Values>, before: Partial<Values>) => void;
  /** Goes back to the last saved values, or starts afresh from the given ones. */
  reset: (values?: Values) => void;
  /** Validates and saves. Resolves with nothing when the form was not saved. */
  submit: () => Promise<{ data: Saved } | undefined>;
}

export function firstOnScreen(fields: MountedField[]): MountedField | undefined {
  const follows = (one: MountedField, other: MountedField) =>
    one.element &&
    other.element &&
    one.element.compareDocumentPosition(other.element) & Node.DOCUMENT_POSITION_PRECEDING;
  return fields.toSorted((one, other) => (follows(one, other) ? 1 : -1))[0];
}

/** A form that lives outside a component. Inside one, use `useForm`. */
export function createForm<Values extends object, Saved>(
  options: FormOptions<Values, Saved>,
): FormState<Values, Saved> {
  const values = signal(options.initial);
  const baseline = signal(options.initial);
  const busy = signal(false);
  const everSaved = signal(false);
  const failed = signal('');
  const isRefused = signal(false);
  const tries = signal(0);
  const attempted = computed(() => tries.value > 0);
  const mounted = new Set<MountedField>();
  const hold: FormStatus['hold'] = { busy };
  const record = () => (typeof options.record === 'function' ? options.record(values.peek()) : options.record);
  const join = createRecordJoin(values, { ...options.initial, ...record()?.before });
  const pressed = {
    get current() {
      return typeof options.choice === 'function' ? options.choice() : options.choice?.current;
    },
    set current(button) {
      if (typeof options.choice === 'object') options.choice.current = button;
    },
  };
  const save = createFormSave((sent: Values) => options.submit(sent, join.stored()), pressed);

  const dirty = computed(() => JSON.stringify(values.value) !== JSON.stringify(baseline.value));
  /** What was sent and got no reply. It may be stored by now, and no rule is to find it in a list as its own copy. */
  let unanswered: Values | false = false;
  /** What was last sent, with what the form has filled in since. Anything else on screen is the person's correction. */
  let expected = options.initial;
  // Each try validates afresh, since a rule may rest on more than the values.
  const errors = computed(() => tries.value > 0 && values.value !== unanswered && options.validate?.(values.value));
  const fieldErrors = computed((): { [Name in keyof Values]?: Message } =>
    typeof errors.value === 'object' && errors.value ? errors.value : {},
  );

  /** The form-wide error, else an error of a field that has no control on screen. */
  function unplacedError(): string {
    if (typeof errors.value === 'string') return errors.value;
    const shown = new Set(Array.from(mounted, (field) => field.name));
    const unplaced = Object.entries(fieldErrors.value).find(([name, error]) => error && !shown.has(name));
    return unplaced ? String(unplaced[1]) : '';
  }

  // What a rule found wrong is said until it is put right, be it by data that was still on its way.
  const message = computed(() => failed.value || (isRefused.value ? unplacedError() : ''));

  function passesChecks(): boolean {
    tries.value += 1;
    failed.value = '';
    isRefused.value = unplacedError() !== '';
    const wrongField = firstOnScreen([...mounted].filter((field) => field.isWrong()));
    wrongField?.focus();
    return !wrongField && !message.value;
  }

  function startFrom(next: Values, saved: boolean) {
    batch(() => {
      join.startFrom(next, saved);
      baseline.value = next;
      tries.value = 0;
      failed.value = '';
      everSaved.value = saved;
    });
  }

  /** Reads the record again, and puts on it only what was changed here. */
  async function saveChanges(): Promise<FormAttempt<Values, Saved>> {
    let hasTheirs = false;
    for (let round = 1; ; round += 1) {
      const ready = await join.catchUp(record(), options.part?.());
      if ('hindrance' in ready) return { outcome: ready.hindrance, sent: values.value };
      hasTheirs ||= ready.hasTheirs;
      if (ready.hasTheirs && !passesChecks()) return { outcome: undefined, sent: values.value };
      expected = values.value;
      const attempt = await save(expected, ready.read);
      if (!attempt.readsAgain || round === MOST_ROUNDS) return { ...attempt, hasTheirs };
    }
  }

  /** The values as they are stored after this save. */
  function storedAfter(sent: Values): Values {
    const part = options.part?.();
    if (!part) return sent;
    const isUnsaved = ([name]: [string, unknown]) => name in sent && !part.some((saved) => saved === name);
    return { ...sent, ...Object.fromEntries(Object.entries(join.stored()).filter(isUnsaved)) };
  }

  async function submit() {
    if (busy.value || (await hold.current?.settle()) === false) return undefined;
    if (!passesChecks()) return undefined;
    const button = pressed.current;
    return saveAndTell().finally(() => (pressed.current = button));
  }

  async function saveAndTell() {
    const wording = typeof options.failure === 'string' ? { fallback: options.failure } : options.failure;
    const fallback = wording?.fallback ?? lang('Save failed', 'Imeshindwa kuhifadhi');
    busy.value = true;
    let attempt: FormAttempt<Values, Saved>;
    try {
      attempt = await whileSaving(saveChanges);
    } catch (error) {
      failed.value = fallback;
      throw error;
    } finally {
      busy.value = false;
    }

    const { outcome, sent, hasTheirs } = attempt;
    if (outcome === undefined) return undefined;
    unanswered = typeof outcome === 'object' && !outcome.ok && isNetworkFailure(outcome) && sent;
    if (typeof outcome === 'string' || !outcome.ok) {
      failed.value = typeof outcome === 'string' ? outcome : failureText(outcome, { ...wording, fallback });
      return undefined;
    }
    const isAllSaved = form.staysOpen || isSame(values.value, expected);
    const warning = attempt.warning ?? (isAllSaved ? undefined : wentThrough());
    startFrom(storedAfter(sent), true);
    if (hasTheirs) addToToast(keptText());
    if (warning && options.readWarning) await options.readWarning(warning);
    else if (warning) addToToast(warning, 'warning');
    options.onSaved?.(outcome.data, sent, warning);
    return warning ? undefined : { data: outcome.data };
  }

  const form: FormState<Values, Saved> = {
    fields: fieldsOf(values, (name) => {
      const error = fieldErrors.value[name];
      return error ? String(error) : undefined;
    }),
    get values() {
      return values.value;
    },
    set(changes) {
      values.value = { ...values.value, ...changes };
    },
    prefill(changes) {
      const next = { ...values.value, ...changes };
      expected = { ...expected, ...changes };
      if (!dirty.peek()) startFrom(next, false);
      values.value = next;
    },
    resume(typed, before) {
      join.resume(before);
      values.value = { ...values.value, ...typed };
    },
    reset(next = baseline.value) {
      startFrom(next, false);
      values.value = next;
    },
    submit,
    busy,
    dirty,
    saved: computed(() => everSaved.value && !dirty.value),
    tries,
    attempted,
    message,
    mounted,
    hold,
    staysOpen: options.staysOpen,
    others: join.others,
    exchange: join.exchange,
  };
  return form;
}

/** `initial` is read once; the callbacks always see the latest render. */
export function useForm<Values extends object, Saved>(options: FormOptions<Values, Saved>): FormState<Values, Saved> {
  const latest = useRef(options);
  latest.current = options;
  const [form] = useState(() =>
    createForm<Values, Saved>({
      ...options,
      validate: (values) => latest.current.validate?.(values),
      submit: (values, stored) => latest.current.submit(values, stored),
      get choice() {
        return latest.current.choice;
      },
      get record() {
        return latest.current.record;
      },
      get failure() {
        return latest.current.failure;
      },
      get part() {
        return latest.current.part;
      },
      onSaved: (saved, values, warning) => latest.current.onSaved?.(saved, values, warning),
    }),
  );
  return form;
}
