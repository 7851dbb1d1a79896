/*
 * Provides the firm details form and the notification rules form, which edit different parts of
 * the same settings record. Both go through one hook that maps FirmSettings to form values, and
 * maps the values back to a partial settings body when saved. Defaults are filled in on the way
 * into a form, so a firm that has stored nothing still sees complete values. Both forms stay open
 * after saving and confirm with a toast.
 */
import {
  DEFAULT_NOTIFICATIONS,
  type FirmSettings,
  type NotificationKind,
  type NotificationRule,
  REMINDER_OFFSETS,
} from '#contract/attorneys/firm.ts';
import { lang } from '#core/language.ts';
import { Card } from '#ui/display/card.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { CheckboxGroupField } from '#ui/form/choice-field.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import type { Field } from '#ui/form/field.ts';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { Row } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { firm, firmSettings } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { channels, countries, reminderOffsets } from '../labels/terms.ts';

/**
 * Joins a form to the settings record through two mappers. toValues supplies the initial values
 * and is also handed to editedSettings, so it should stay a pure function of the settings; toBody
 * decides which keys are sent.
 */
function useSettingsForm<Values extends object>(
  settings: FirmSettings,
  toValues: (settings: FirmSettings) => Values,
  toBody: (values: Values) => FirmSettings,
) {
  return useForm({
    initial: toValues(settings),
    record: editedSettings(firmSettings, settings, toValues),
    // Each form patches just the keys its toBody returns: the firm form sends no notification
    // rules, and the notifications form sends nothing but those.
    submit: (values) => firm.call('PATCH /attorneys/settings', { body: toBody(values) }),
    staysOpen: true,
    onSaved: () => toast(lang('Settings saved', 'Mipangilio imehifadhiwa')),
    failure: firmFailure(),
  });
}

/**
 * A function rather than a constant, so the language is looked up when a form renders and not once
 * when the module loads.
 */
const saveLabel = () => lang('Save settings', 'Hifadhi mipangilio');

/**
 * These defaults replace undefined only. An empty letterhead that was stored stays empty, and a
 * null would pass through unchanged.
 */
const firmValues = ({ barCountry = 'TZ', defaultCurrency = 'TZS', letterhead = '' }: FirmSettings) => ({
  barCountry,
  defaultCurrency,
  letterhead,
});

export function FirmForm({ settings }: { settings: FirmSettings }) {
  // Only the currency is normalised on the way out: ' usd ' is sent as 'USD', and a field holding
  // nothing but spaces is sent as 'TZS'. Country and letterhead go out as entered.
  const form = useSettingsForm(settings, firmValues, (values) => ({
    ...values,
    defaultCurrency: values.defaultCurrency.trim().toUpperCase() || 'TZS',
  }));
  const { fields } = form;
  const footer = (
    <Row justify="end">
      <SubmitButton of={form}>{saveLabel()}</SubmitButton>
    </Row>
  );
  // Takes a function so that dirty is read when the guard asks, not fixed at the value it had
  // during this render.
  useUnsavedGuard(() => form.dirty.value);
  // The country that is offered counts only once it is saved, so the form can be saved unchanged.
  return (
    <Card>
      <Form id="attSettingsForm" form={form} columns={2} footer={footer}>
        <SelectField<string>
          field={fields.barCountry}
          label={lang('Bar country', 'Nchi ya uwakili')}
          hint={lang('Chooses the courts and institutions offered.', 'Huchagua mahakama na taasisi zinazopendekezwa.')}
          options={countries.options()}
        />
        <TextField field={fields.defaultCurrency} label={lang('Default currency', 'Sarafu ya kawaida')} maxLength={3} />
        <TextAreaField
          wide
          rows={5}
          field={fields.letterhead}
          label={lang('Letterhead', 'Kichwa cha barua')}
          hint={lang('Its first line is the name of the firm.', 'Mstari wa kwanza ni jina la kampuni.')}
        />
      </Form>
    </Card>
  );
}

const kinds = vocabulary<NotificationKind>({
  hearing_reminder: ['Remind clients of proceedings', 'Wakumbushe wateja vikao'],
  filing_deadline_reminder: ['Remind clients of filing deadlines', 'Wakumbushe wateja mwisho wa kuwasilisha'],
  compliance_reminder: ['Remind clients of renewals', 'Wakumbushe wateja kuhuisha'],
  appointment_reminder: ['Remind clients of appointments', 'Wakumbushe wateja miadi'],
  appointment_assigned: ['Tell staff of their appointments', 'Waarifu wafanyakazi miadi yao'],
  payment_link: ['Send payment links', 'Tuma viungo vya malipo'],
  portal_invite: ['Send portal invites', 'Tuma mialiko ya portal ya mteja'],
});

/**
 * Edits one rule in place of a separate input per property. Channels appear only while the rule is
 * enabled. The time choices also need an offsets key in the default rule for that kind, so an
 * offsets list in the saved rule alone does not bring them up.
 */
function NotificationRow({ kind, field }: { kind: NotificationKind; field: Field<NotificationRule> }) {
  const rule = field.value;
  // Builds a new rule object instead of changing the old one, and keeps the properties not named.
  // Switching off {enabled: true, channels: ['a']} gives {enabled: false, channels: ['a']}, so the
  // chosen channels return when it is switched on again.
  const change = (changes: Partial<NotificationRule>) => (field.value = { ...rule, ...changes });
  return (
    <Card>
      <SwitchField label={kinds.label(kind)} value={rule.enabled} onChange={(enabled) => change({ enabled })} />
      {rule.enabled && (
        <CheckboxGroupField<string>
          layout="row"
          label={lang('Send by', 'Tuma kwa')}
          options={channels.options()}
          value={rule.channels}
          onChange={(channels) => change({ channels })}
        />
      )}
      {rule.enabled && 'offsets' in DEFAULT_NOTIFICATIONS[kind] && (
        <CheckboxGroupField<string>
          layout="row"
          label={lang('When', 'Lini')}
          options={REMINDER_OFFSETS.map((value) => ({ value, label: reminderOffsets.label(value) }))}
          value={rule.offsets ?? []}
          onChange={(offsets) => change({ offsets })}
        />
      )}
    </Card>
  );
}

/**
 * The merge is one level deep. A stored rule replaces the default for its kind entirely, without
 * borrowing missing properties from it; a kind with no stored rule keeps the default. When
 * notificationDefaults is undefined, spreading it adds nothing.
 */
const rulesOf = ({ notificationDefaults }: FirmSettings): Record<NotificationKind, NotificationRule> => ({
  ...DEFAULT_NOTIFICATIONS,
  ...notificationDefaults,
});

export function NotificationsForm({ settings }: { settings: FirmSettings }) {
  // The form values are themselves the map from kind to rule, so the body only wraps them. Saving
  // therefore sends the merged map, including defaults that nobody changed.
  const form = useSettingsForm(settings, rulesOf, (notificationDefaults) => ({ notificationDefaults }));
  return (
    <Form id="attSettingsForm" form={form} columns={1} submitLabel={saveLabel()}>
      {kinds.values.map((kind) => (
        <NotificationRow key={kind} kind={kind} field={form.fields[kind]} />
      ))}
    </Form>
  );
}
