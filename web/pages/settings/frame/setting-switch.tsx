/*
 * Shows one boolean tenant setting and writes it back under its key. While a save runs, the
 * flipped value is held in `pending` and hides the stored one; afterwards the shared settings
 * decide again.
 */
import { useSignal } from '@preact/signals';
import { lang } from '#core/language.ts';
import { saveTenantSettings, tenantSettings } from '#core/tenant-settings.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { SwitchField } from '#ui/form/tick-field.tsx';

interface SettingSwitchProps {
  settingKey: string;
  /** What it switches, for screen readers. */
  name: string;
  onByDefault?: boolean;
  disabled?: boolean;
}

/** A switch that is saved as soon as it is flipped, and springs back when the save fails. */
export function SettingSwitch({ settingKey, name, onByDefault = false, disabled }: SettingSwitchProps) {
  const pending = useSignal<boolean>();
  const stored = tenantSettings.data?.[settingKey];
  // Only a real boolean counts as stored: a missing key or the text 'false' falls back to
  // `onByDefault`.
  const isOn = pending.value ?? (typeof stored === 'boolean' ? stored : onByDefault);

  async function save(value: boolean) {
    pending.value = value;
    await runRequest({
      request: () => saveTenantSettings({ [settingKey]: value }),
      success: lang('Setting saved.', 'Mpangilio umehifadhiwa.'),
    });
    // A flip to the other value during the save has replaced `pending`, and this older save must
    // not clear it.
    if (pending.peek() === value) pending.value = undefined;
  }

  return (
    <SwitchField value={isOn} disabled={disabled || !tenantSettings.data} onChange={(value) => void save(value)}>
      <span class="visually-hidden">{name}: </span>
      {isOn ? lang('Enabled', 'Imewashwa') : lang('Disabled', 'Imezimwa')}
    </SwitchField>
  );
}
