import { useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { Chip } from '#ui/form/chip.tsx';
import { FieldFrame } from '#ui/form/field-frame.tsx';
import type { Binding } from '#ui/form/field.ts';
import { type FieldProps, useControl } from '#ui/form/use-control.ts';
import { ADDRESS_SEPARATOR, addAddresses, isRecipientAddress } from './addresses.ts';

export function badAddressText(addresses: string[]): string | undefined {
  const list = addresses.filter((address) => !isRecipientAddress(address)).join(', ');
  return list ? lang(`Not a valid email address: ${list}`, `Si anwani sahihi ya barua pepe: ${list}`) : undefined;
}

/** E-mail addresses as chips. One that is not valid is marked, not refused. */
export function AddressField(props: FieldProps & Binding<string[]>) {
  const control = useControl(props);
  const [typed, setTyped] = useState('');
  const addresses = control.value;

  function commit(text: string) {
    if (text.trim()) control.set(addAddresses(addresses, text));
    setTyped('');
  }

  function onKeyDown(event: KeyboardEvent) {
    if (event.key === 'Backspace' && !typed) control.set(addresses.slice(0, -1));
    if (!['Enter', ',', ';'].includes(event.key) && !(event.key === 'Tab' && typed)) return;
    event.preventDefault();
    commit(typed);
  }

  function onPaste(event: ClipboardEvent) {
    const pasted = event.clipboardData?.getData('text') ?? '';
    if (!ADDRESS_SEPARATOR.test(pasted)) return;
    event.preventDefault();
    commit(typed + pasted);
  }

  return (
    <FieldFrame of={{ wide: true, ...props }} control={control}>
      <div class="input-box has-chips" onClick={(event) => event.currentTarget.querySelector('input')?.focus()}>
        {addresses.map((address) => (
          <Chip
            key={address}
            label={address}
            class={isRecipientAddress(address) ? 'vdm-chip' : 'vdm-chip bad'}
            onRemove={() => control.set(addresses.filter((other) => other !== address))}
          />
        ))}
        <input
          {...control.attributes}
          class="vdm-in"
          inputMode="email"
          autocomplete="off"
          autocapitalize="none"
          value={typed}
          onInput={(event) => setTyped(event.currentTarget.value)}
          onKeyDown={onKeyDown}
          onPaste={onPaste}
          onBlur={(event) => commit(event.currentTarget.value)}
        />
      </div>
    </FieldFrame>
  );
}
