import { effect } from '@preact/signals';
import { useLayoutEffect, useState } from 'preact/hooks';
import { fieldsOf } from '#contract/fields.ts';
import { draftKey, openDraft } from '#core/drafts/draft-store.ts';
import { lang } from '#core/language.ts';
import { Button } from '../actions/button.tsx';
import { Notice } from '../feedback/notice.tsx';
import type { FormState } from './use-form.ts';

type DraftedForm<Values> = Pick<FormState<Values>, 'values' | 'set' | 'reset' | 'dirty' | 'resume'>;

/** Holds what the typed fields were before, under a name that no field has. */
const BEFORE = '(before)';

const isMedia = (value: unknown) => value instanceof Blob || (typeof value === 'string' && value.startsWith('data:'));
const holdsMedia = (value: unknown) =>
  isMedia(value) || (!Array.isArray(value) && Object.values(fieldsOf(value)).some(isMedia));

/** Files and pictures do not survive storage. */
function withoutMedia(_name: string, value: unknown): unknown {
  if (Array.isArray(value)) return value.filter((entry) => !holdsMedia(entry));
  return holdsMedia(value) ? undefined : value;
}

/** An emptied box counts as typed where the form began with a text. */
function typedValues<Values extends object>(first: Values, values: Values): Partial<Values> | undefined {
  const typed: Partial<Values> = {};
  for (const name in values) {
    const text = JSON.stringify(values[name], withoutMedia);
    if (text !== undefined && text !== JSON.stringify(first[name], withoutMedia)) typed[name] = JSON.parse(text);
  }
  return Object.keys(typed).length > 0 ? typed : undefined;
}

/**
 * Fills a form from its draft, and keeps the draft until the form is saved or emptied. What another open tab is still
 * writing stays there: `onEmptied` tells that this form begins empty after all.
 */
export function keepForm<Values extends object>(form: DraftedForm<Values>, name: string, onEmptied?: () => unknown) {
  const store = openDraft<Partial<Values> & { [BEFORE]?: object }>(draftKey(name));
  const first = form.values;
  const kept = store.read();
  const { [BEFORE]: before = {}, ...typed } = kept ?? {};
  const began = { ...first, ...before };
  if (kept) form.resume(typed as Partial<Values>, before as Partial<Values>);

  function valuesToKeep() {
    const values = form.dirty.value ? typedValues(began, form.values) : undefined;
    const isTyped = ([field]: [string, unknown]) => values && field in values;
    return values && { ...values, [BEFORE]: Object.fromEntries(Object.entries(began).filter(isTyped)) };
  }
  const stopKeeping = effect(() => store.write(valuesToKeep()));
  void store.leaveToWriter().then((hasWriter) => {
    if (!hasWriter) return;
    form.reset();
    onEmptied?.();
  });
  function stop() {
    stopKeeping();
    store.close();
  }
  return { isRestored: kept !== undefined, stop };
}

/** For the `discardMessage` of a dialog that shows a `FormDraft`. */
export const draftIsKept = () =>
  lang(
    'Close the form? What you typed stays as a draft on this device, but chosen files do not.',
    'Funga fomu? Ulichoandika kitabaki kama rasimu kwenye kifaa hiki, ila mafaili uliyochagua hayatabaki.',
  );

/** Says that what is on screen was typed earlier, and offers to drop it. */
export function DraftNotice({ onAfresh }: { onAfresh: () => unknown }) {
  const afresh = (
    <Button size="small" onClick={onAfresh}>
      {lang('Start afresh', 'Anza upya')}
    </Button>
  );
  return <Notice actions={afresh}>{lang('Filled in from your draft.', 'Imejazwa kutoka rasimu yako.')}</Notice>;
}

interface FormDraftProps<Values> {
  form: DraftedForm<Values>;
  /** Names the form, and all that it was opened with: the record, the recipients. */
  name: string;
  onRestored?: () => unknown;
}

/** Stands at the top of a form that outlives the page, and says when it was filled in from a draft. */
export function FormDraft<Values extends object>({ form, name, onRestored }: FormDraftProps<Values>) {
  const [isRestored, setRestored] = useState(false);

  useLayoutEffect(() => {
    const kept = keepForm(form, name, () => {
      setRestored(false);
      onRestored?.();
    });
    setRestored(kept.isRestored);
    if (kept.isRestored) onRestored?.();
    return kept.stop;
  }, [name]);

  function startAfresh() {
    form.reset();
    setRestored(false);
  }

  return isRestored ? <DraftNotice onAfresh={startAfresh} /> : null;
}
