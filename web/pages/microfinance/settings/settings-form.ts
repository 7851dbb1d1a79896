import { useEffect } from 'preact/hooks';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { lang } from '#core/language.ts';
import { saveTenantSettings, tenantSettings } from '#core/tenant-settings.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import { useForm } from '#ui/form/use-form.ts';
import { serverReason } from '../lending-data.ts';

export interface PanelProps {
  settings: TenantSettings;
}

export const notSaved = () => serverReason(lang('Not saved: ', 'Haijahifadhiwa: '));

/** Null where nothing is stored, which shows as an empty box. */
export function storedNumbers<Key extends string>(settings: TenantSettings, keys: readonly Key[]) {
  const numbers: Record<Key, number | null> = Object.create(null);
  for (const key of keys) {
    const stored = settings[key];
    numbers[key] = typeof stored === 'number' ? stored : null;
  }
  return numbers;
}

/** A panel's form, saved as one patch. While untouched it follows what is stored, so it shows what a save made of it. */
export function useSettingsForm<Values extends object>(
  settings: TenantSettings,
  valuesOf: (settings: TenantSettings) => Values,
  patchOf: (values: Values) => TenantSettings,
  success: string,
) {
  const stored = valuesOf(settings);
  const form = useForm({
    initial: stored,
    record: editedSettings(tenantSettings, settings, valuesOf),
    submit: (values) => saveTenantSettings(patchOf(values)),
    onSaved: () => toast(success),
    failure: notSaved(),
  });
  const isSaved = form.saved.value;
  const print = JSON.stringify(stored);
  useEffect(() => {
    if (!form.dirty.value && JSON.stringify(form.values) !== print) form.reset(stored);
  }, [print, isSaved]);
  return form;
}
