/*
 * Keeps the choice of whether saving an invoice or quotation also sends it, and wraps an editor's
 * save so that sending follows. The switch writes a signal first and the stored business setting
 * second; `sendsOnSave` prefers the signal, so a change shows before the server has answered.
 * `savedAndSent` does not look at the choice itself: its caller picks which save to use.
 */
import { computed, signal } from '@preact/signals';
import { lang } from '#core/language.ts';
import { saveTenantSettings, tenantSettings } from '#core/tenant-settings.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import type { SaveChoice } from './document-editor.tsx';

/**
 * `undefined` means the switch has not been touched since the page loaded, so the stored setting
 * counts. A `false` chosen here passes through `??` and overrides a stored `true`.
 */
const chosenHere = signal<boolean | undefined>(undefined);

/** One setting for the whole business, shared by the invoice and quotation editors. Off until somebody turns it on. */
export const sendsOnSave = computed(() => chosenHere.value ?? tenantSettings.data?.accountingSendOnSave === true);

/** The same save, followed by sending. What went through without its corrections is first to be put right. */
export function savedAndSent(kind: 'invoice' | 'quotation', save: SaveChoice): SaveChoice {
  return {
    ...save,
    label: lang('Save & Send', 'Hifadhi na Tuma'),
    success: (saved, warning) =>
      warning ? `${save.success(saved)} ${lang('It was not sent.', 'Haikutumwa.')}` : save.success(saved),
    async afterwards(saved, warning) {
      if (warning) return;
      const { sendDocToCustomer } = await import('./send-document.ts');
      // No `keepStatus` is passed, so a saved draft is issued before it is sent.
      await sendDocToCustomer(kind, saved);
    },
  };
}

async function toggleSendOnSave(accountingSendOnSave: boolean) {
  // Set before the request and not taken back if that fails: the choice then lasts only until the
  // page is reloaded.
  chosenHere.value = accountingSendOnSave;
  const { ok } = await saveTenantSettings({ accountingSendOnSave });
  if (!ok) {
    toast(
      lang(
        'Applied to this form only — could not save the setting for your business.',
        'Imetumika kwa fomu hii tu — mpangilio wa biashara yako haukuhifadhiwa.',
      ),
      'warning',
    );
  } else if (accountingSendOnSave) {
    toast(lang('Documents will be sent to customers on save.', 'Hati zitatumwa kwa wateja zinapohifadhiwa.'));
  } else {
    toast(
      lang(
        'Sending is off — documents are saved and recorded only.',
        'Utumaji umezimwa — hati zinahifadhiwa na kurekodiwa tu.',
      ),
    );
  }
}

export function SendOnSaveSwitch({ prefix }: { prefix: string }) {
  return (
    <SwitchField
      id={`${prefix}_sendOnSave`}
      label={lang('Send to the customer on save', 'Tuma kwa mteja ukihifadhi')}
      value={sendsOnSave.value}
      onChange={(isOn) => void toggleSendOnSave(isOn)}
    />
  );
}
