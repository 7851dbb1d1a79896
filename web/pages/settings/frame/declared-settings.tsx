import type { ComponentType } from 'preact';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { settingText } from '#core/tenant-settings.ts';
import type { Label } from '#shell/page-declaration.ts';
import type { Binding } from '#ui/form/field.ts';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { SettingsForm } from './settings-form.tsx';

/** A plain setting. There is no kind for a secret: every member can read the settings. */
export interface DeclaredField {
  key: string;
  label: Label;
  kind?: 'email' | 'tel' | 'paragraph' | 'switch';
  /** Draws a text that is not typed, such as the address of an uploaded picture. */
  Editor?: ComponentType<Binding<string> & { label: string }>;
}

type PlainValues = Record<string, string | boolean>;

function Control({
  field: { key, label, kind, Editor },
  form,
}: {
  field: DeclaredField;
  form: FormState<PlainValues>;
}) {
  const value = form.values[key];
  const control = { id: key, label: label(), onChange: (next: string | boolean) => form.set({ [key]: next }) };
  if (Editor) return <Editor {...control} value={String(value)} />;
  if (kind === 'switch') return <SwitchField wide {...control} value={value === true} />;
  if (kind === 'paragraph') return <TextAreaField {...control} value={String(value)} />;
  return <TextField {...control} type={kind} value={String(value)} />;
}

/** A form that needs no code of its own: each field is stored as it stands, under its key. */
export function DeclaredSettings({ fields }: { fields: DeclaredField[] }) {
  const read = (settings: TenantSettings): PlainValues =>
    Object.fromEntries(
      fields.map(({ key, kind }) => [key, kind === 'switch' ? settings[key] === true : settingText(settings, key)]),
    );
  return (
    <SettingsForm read={read} write={(values) => values}>
      {(form) => fields.map((field) => <Control key={field.key} field={field} form={form} />)}
    </SettingsForm>
  );
}
