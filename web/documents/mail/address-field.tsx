/*
 * Edits a list of e-mail addresses as chips and words the message for the invalid ones. Both
 * exports use the same check, so the marked chips match the addresses named in the message.
 */
import { lang } from '#core/language.ts';
import type { Binding } from '#ui/form/field.ts';
import { TagsField } from '#ui/form/tags-field.tsx';
import type { FieldProps } from '#ui/form/use-control.ts';
import { ADDRESS_SEPARATOR, addAddresses, isRecipientAddress } from './addresses.ts';

/**
 * Undefined means that no address is wrong, which includes an empty list.
 */
export function badAddressText(addresses: string[]): string | undefined {
  const list = addresses.filter((address) => !isRecipientAddress(address)).join(', ');
  return list ? lang(`Not a valid email address: ${list}`, `Si anwani sahihi ya barua pepe: ${list}`) : undefined;
}

/** E-mail addresses as chips. One that is not valid is marked, not refused. */
export function AddressField(props: FieldProps & Binding<string[]>) {
  // The caller's props are spread last, so they can override the settings above them.
  return (
    <TagsField
      wide
      inputMode="email"
      inputClass="vdm-in"
      separator={ADDRESS_SEPARATOR}
      add={addAddresses}
      chipClass={(address) => (isRecipientAddress(address) ? 'vdm-chip' : 'vdm-chip bad')}
      {...props}
    />
  );
}
