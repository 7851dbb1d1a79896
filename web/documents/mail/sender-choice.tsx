/*
 * Keeps whom a letter goes from and draws the select that changes it. The wanted mode is kept in
 * device storage, while the mode in force is derived from it and from the loaded sender. Managing
 * the sender opens a dialog and then loads again; a sender found by that load becomes the choice.
 */
import { computed, signal } from '@preact/signals';
import { lang } from '#core/language.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { present } from '#ui/present.ts';
import { namedAddress } from './addresses.ts';
import type { CompanyIdentity } from './mail-options.ts';
import { NO_SENDER, type SenderApi } from './sender-api.ts';
import { openSenderDialog } from './sender-dialog.tsx';

const FROM_KEY = 'vexla-docmail-from';

type FromMode = 'company' | 'me';

/** Whom a letter goes from. Every composer on the device shares the last choice. */
export function createSenderChoice(adapter: SenderApi | undefined) {
  const state = signal(NO_SENDER);
  const wanted = signal(readStored(FROM_KEY));

  function choose(mode: FromMode) {
    wanted.value = mode;
    writeStored(FROM_KEY, mode);
  }

  async function load() {
    const loaded = await adapter?.load();
    // Without an adapter `loaded` is undefined, which ends like a failed load: no sender, and so
    // the company's address.
    state.value = loaded?.ok ? loaded.data : NO_SENDER;
  }

  async function manage() {
    // Waits so that an early click does not open the dialog on the empty state. `firstLoad` is
    // declared below, but it is set before `manage` is handed out.
    await firstLoad;
    if (!adapter || !(await openSenderDialog(adapter, state.peek()))) return;
    await load();
    if (state.peek().sender) choose('me');
  }

  const firstLoad = load();
  // A stored `me` counts only once a sender is loaded: the mode starts as `company` and turns to
  // `me` by itself when the load brings one.
  const mode = computed<FromMode>(() => (wanted.value === 'me' && state.value.sender ? 'me' : 'company'));
  return { state, mode, choose, manage: adapter && manage };
}

export type SenderChoice = ReturnType<typeof createSenderChoice>;

interface SenderSelectProps extends CompanyIdentity {
  choice: SenderChoice;
  id?: string;
}

/** The From select, of the Send Mail sheet and of any module's own composer. */
export function SenderSelect({ choice, companyName, companyEmail, id }: SenderSelectProps) {
  const { sender } = choice.state.value;
  const manageLabel = sender
    ? lang('Manage my email & signature…', 'Simamia barua pepe na sahihi yangu…')
    : lang('+ Send from my own email…', '+ Tuma kwa barua pepe yangu…');
  // `connect` is an action and not a mode: it opens the dialog and is never stored. Without a
  // sender or an adapter the matching entry is left out.
  const options = present<{ value: FromMode | 'connect'; label: string }>([
    { value: 'company', label: namedAddress(companyName || lang('Company', 'Kampuni'), companyEmail) },
    sender && { value: 'me', label: namedAddress(sender.displayName, sender.email) },
    choice.manage && { value: 'connect', label: manageLabel },
  ]);
  return (
    <SelectField<FromMode | 'connect'>
      id={id}
      label={lang('From', 'Kutoka')}
      wide
      options={options}
      value={choice.mode.value}
      onChange={(value) => (value === 'connect' ? void choice.manage?.() : choice.choose(value))}
    />
  );
}
