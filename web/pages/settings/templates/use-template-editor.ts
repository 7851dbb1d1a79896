/*
 * Holds the state of the template editor: which type is open, what was last saved, and a form with
 * the unsaved edits of all types. The open type's entry is worked out from the form at each render
 * with its defaults filled in, and edits go back through the change function. A save turns the
 * form's values into the stored record, sends it, and then updates the saved state and the local
 * copy.
 */
import { useSignal } from '@preact/signals';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { lang } from '#core/language.ts';
import { succeed, failureText } from '#core/requests/request.ts';
import { companyCopy } from '#core/storage/tenant-storage.ts';
import { saveTenantSettings, tenantSettings } from '#core/tenant-settings.ts';
import { markLetterheadChanged } from '#documents/letterhead/tenant-context.ts';
import { editedSettings } from '#ui/form/edited-record.ts';
import { useForm } from '#ui/form/use-form.ts';
import { showSaved } from '../frame/settings-form.tsx';
import type { TemplateType } from './document-types.ts';
import { entryOf, type TemplateEntry, templateRecord, type Templates, templatesOf } from './template-entries.ts';

/** Letters and contracts fall back to this copy for a signature when the server's settings cannot be read. */
const localCopy = companyCopy('vexla-setting-templateSettings:');

export function keepTemplates(record: TenantSettings['templateSettings']): void {
  localCopy.write(record);
  markLetterheadChanged();
}

/**
 * The time zone is fixed so that the date does not depend on the computer's own: 22:30 UTC on Mar
 * 14 gives "Mar 15, 2026".
 */
const stampOfToday = () =>
  new Date().toLocaleDateString('en-US', { dateStyle: 'medium', timeZone: 'Africa/Dar_es_Salaam' });

/** The edits of every document type are held together, and saved together. */
export function useTemplateEditor(settings: TenantSettings) {
  const openType = useSignal<TemplateType>('invoice');
  const saved = useSignal<Templates>(templatesOf(settings));

  const form = useForm({
    initial: saved.peek(),
    record: editedSettings(tenantSettings, settings, templatesOf),
    async submit(templates) {
      const templateSettings = templateRecord(templates, openType.peek(), stampOfToday());
      const result = await saveTenantSettings({ templateSettings });
      if (result.ok) return succeed(templateSettings);
      return failureText(result, {
        fallback: lang('Failed to save template settings.', 'Imeshindwa kuhifadhi mipangilio ya violezo.'),
        unreachable: lang(
          'Network error. Template settings were not saved.',
          'Hitilafu ya mtandao. Mipangilio ya violezo haikuhifadhiwa.',
        ),
      });
    },
    onSaved(record, sent) {
      // The entries come from the record and not from the form, since the record has the date and
      // the filled-in defaults. This has to precede the reset, which reads it.
      saved.value = { ...sent, perDoc: record.perDoc };
      // What was typed while the save was on its way stays, as unsaved.
      if (form.values === sent) form.reset(saved.peek());
      keepTemplates(record);
      showSaved();
    },
  });

  const type = openType.value;
  const entry = entryOf(form.values, type);
  // The first edit of a type puts its whole entry into the form, defaults included, because
  // changes are laid over the completed entry.
  const change = (changes: Partial<TemplateEntry>) =>
    form.set({ perDoc: { ...form.values.perDoc, [type]: { ...entryOf(form.values, type), ...changes } } });

  return {
    form,
    settings,
    saved: saved.value,
    type,
    entry,
    change,
    open: (next: TemplateType) => (openType.value = next),
  };
}

export type TemplateEditor = ReturnType<typeof useTemplateEditor>;
