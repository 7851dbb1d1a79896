import { useEffect, useLayoutEffect, useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { tenantJson, type TenantValue } from '#core/storage/tenant-storage.ts';
import { Button } from '#ui/actions/button.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import type { FormState } from '#ui/form/use-form.ts';

type DraftStore<Values> = TenantValue<{ savedAt: string; values: Partial<Values> }>;

/** Each company has its own draft of a form. */
export function draftStore<Values>(name: string): DraftStore<Values> {
  return tenantJson(`${name}:`);
}

const withoutFiles = (_name: string, value: unknown) =>
  Array.isArray(value) ? value.filter((entry) => !(entry instanceof File)) : value;

/** Files and pictures do not survive storage. An empty box leaves room for what an opener fills in. */
function typedValues<Values extends object>(values: Values): Partial<Values> {
  const typed: Partial<Values> = { ...values };
  for (const name in values) {
    const value = values[name];
    if (value === '' || (typeof value === 'object' && !Array.isArray(value))) delete typed[name];
  }
  return JSON.parse(JSON.stringify(typed, withoutFiles));
}

export const draftIsKept = () =>
  lang(
    'Close the form? What you typed stays as a draft on this device, but chosen files do not.',
    'Funga fomu? Ulichoandika kitabaki kama rasimu kwenye kifaa hiki, ila mafaili uliyochagua hayatabaki.',
  );

interface DraftProps<Values> {
  form: Pick<FormState<Values>, 'values' | 'set' | 'reset' | 'dirty'>;
  store: DraftStore<Values>;
  onRestored?: () => unknown;
}

/** Fills a new record's form from its draft, and keeps the draft at every keystroke. A save must clear the store. */
export function Draft<Values extends object>({ form, store, onRestored }: DraftProps<Values>) {
  const [isRestored, setRestored] = useState(false);
  const { values } = form;

  useLayoutEffect(() => {
    const kept = store.read()?.values;
    if (!kept) return;
    form.set(kept);
    setRestored(true);
    onRestored?.();
  }, []);

  useEffect(() => {
    if (form.dirty.value) store.write({ savedAt: new Date().toISOString(), values: typedValues(form.values) });
  }, [values]);

  function startAfresh() {
    form.reset();
    store.write(null);
    setRestored(false);
  }

  if (!isRestored) return null;
  const afresh = (
    <Button size="small" onClick={startAfresh}>
      {lang('Start afresh', 'Anza upya')}
    </Button>
  );
  return <Notice actions={afresh}>{lang('Filled in from your draft.', 'Imejazwa kutoka rasimu yako.')}</Notice>;
}
