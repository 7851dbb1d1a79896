/*
 * Draws the setup fields that a provider's credential definitions ask for and fills in what may be
 * shown of a saved profile. All the values live in one `Credentials` record under the definition's
 * key, and every control reads and replaces that record.
 */
import type { CredentialDefinition, DeviceProfile } from '#contract/fiscal/device.ts';
import { lang } from '#core/language.ts';
import type { Field } from '#ui/form/field.ts';
import { PasswordField, TextAreaField, TextField } from '#ui/form/text-field.tsx';

export type Credentials = Record<string, string>;

const INPUT_TYPES = ['email', 'tel', 'url'] as const;

/** The stored settings that may be shown back: never a secret. */
export function shownCredentials(definitions: CredentialDefinition[], profile: DeviceProfile | undefined): Credentials {
  // Every definition gets an entry, with an empty string for a secret or an unknown value, so a
  // secret field always starts blank.
  return Object.fromEntries(
    definitions.map(({ key, secret }) => [key, (!secret && profile?.maskedFields?.[key]) || '']),
  );
}

interface CredentialFieldsProps {
  definitions: CredentialDefinition[];
  field: Field<Credentials>;
  /** The profile being edited, whose secrets the server keeps when they are left blank. */
  profile: DeviceProfile | undefined;
}

export function CredentialFields({ definitions, field, profile }: CredentialFieldsProps) {
  function control({ key, label, inputType, secret, required, placeholder, helpText }: CredentialDefinition) {
    // A secret counts as saved when the profile is ready for submission or has a masked value for
    // it. It is then no longer required, and the hint says that blank keeps it.
    const isKept = secret && (profile?.configuredForSubmission || profile?.maskedFields?.[key]);
    const props = {
      id: `vc-f-${key}`,
      label,
      placeholder,
      required: required && !isKept,
      hint: isKept ? lang('Leave blank to keep the saved value.', 'Acha wazi ili kubaki na iliyohifadhiwa.') : helpText,
      value: field.value[key] ?? '',
      // Writes a new record instead of changing the old one, so the field sees a new value and the
      // other keys are kept.
      onChange: (value: string) => (field.value = { ...field.value, [key]: value }),
    };
    if (inputType === 'textarea') return <TextAreaField key={key} {...props} wide rows={3} />;
    if (secret) return <PasswordField key={key} {...props} autoComplete="new-password" />;
    return <TextField key={key} {...props} type={INPUT_TYPES.find((type) => type === inputType)} />;
  }
  return <>{definitions.map(control)}</>;
}
