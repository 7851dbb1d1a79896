import type { ComponentChildren } from 'preact';
import { MINUTE_MS } from '#contract/durations.ts';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { lang } from '#core/language.ts';
import { failureText, type FailureWording } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { changeTenantSettings, saveTenantSettings, tenantSettings } from '#core/tenant-settings.ts';
import { markLetterheadChanged } from '#documents/letterhead/tenant-context.ts';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import { Form } from '#ui/form/form.tsx';
import { type FormErrors, type FormState, useForm } from '#ui/form/use-form.ts';
import { changesTo } from './changes-to.ts';

interface WithSettingsProps {
  /** Asks the server again, for a form that writes a whole object back. */
  afresh?: boolean;
  children: (settings: TenantSettings) => ComponentChildren;
}

/** Draws its children once the settings have been read, so that no form can save its blanks over them. */
export function WithSettings({ afresh, children }: WithSettingsProps) {
  // A copy of its own: a later read that fails must not take a half-filled form off the screen.
  const settings = useResource(() => {
    tenantSettings.renew(afresh ? 0 : MINUTE_MS);
    return tenantSettings.load();
  });
  return (
    <Loaded resource={settings} failed={lang('Could not load the settings.', 'Imeshindwa kupakia mipangilio.')}>
      {children}
    </Loaded>
  );
}

export const showSaved = () => toast(lang('Settings saved.', 'Mipangilio imehifadhiwa.'));

interface SettingsFormProps<Values> {
  read: (settings: TenantSettings) => Values;
  /** The keys to send, of which only those go that differ from `stored`. `before` holds its values. */
  write: (values: Values, before: Values, stored: TenantSettings) => TenantSettings;
  /** Reads the settings again before it writes, for a key that holds a whole object. */
  afresh?: boolean;
  validate?: (values: Values) => FormErrors<Values>;
  submitLabel?: string;
  success?: string;
  failure?: FailureWording;
  onSaved?: (values: Values) => void;
  children: (form: FormState<Values>) => ComponentChildren;
}

function LoadedForm<Values extends object>({
  settings,
  ...props
}: SettingsFormProps<Values> & { settings: TenantSettings }) {
  const wording =
    props.failure ?? lang('Failed to save. Check your connection.', 'Imeshindwa kuhifadhi. Angalia mtandao wako.');
  const form = useForm<Values, unknown>({
    initial: props.read(settings),
    record: editedSettings(tenantSettings, settings, props.read),
    validate: props.validate,
    async submit(values, before) {
      const write = (stored: TenantSettings = {}) => changesTo(stored, props.write(values, before, stored));
      const result = await (props.afresh
        ? changeTenantSettings(write)
        : saveTenantSettings(write(tenantSettings.data)));
      return result.ok ? result : failureText(result, wording);
    },
    onSaved(_reply, values) {
      markLetterheadChanged();
      if (props.success) toast(props.success);
      else showSaved();
      props.onSaved?.(values);
    },
  });
  return (
    <Form form={form} submitLabel={props.submitLabel}>
      {props.children(form)}
    </Form>
  );
}

/** A card that edits some keys of the company's settings, and saves only those. */
export function SettingsForm<Values extends object>(props: SettingsFormProps<Values>) {
  return (
    <Card>
      <WithSettings>{(settings) => <LoadedForm {...props} settings={settings} />}</WithSettings>
    </Card>
  );
}
