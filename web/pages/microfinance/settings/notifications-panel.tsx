/*
 * Lets staff choose which messages borrowers get, through which channels, when reminders go out
 * and under what name. Stored settings are turned into form values by one function and back into a
 * patch by another, both handed to `useSettingsForm`. The two groups of switches are records of
 * booleans, edited by the same `Switches` component. Defaults and ranges are applied on the way
 * out, so a box may be empty while someone is typing.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import { fieldsOf } from '#contract/fields.ts';
import type { MessageKind } from '#contract/microfinance/lending-policy.ts';
import { clamp } from '#contract/numbers.ts';
import { lang } from '#core/language.ts';
import { settingText } from '#core/tenant-settings.ts';
import { channels } from '#features/microfinance/terms.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import type { Field } from '#ui/form/field.ts';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { Form } from '#ui/form/form.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { type PanelProps, storedNumbers, useSettingsForm } from './settings-form.ts';

/**
 * Serves twice: as the placeholder of the empty box and as the number saved for it, so what the
 * box hints at is what gets stored.
 */
const USUAL_DAYS_BEFORE = 3;

/**
 * The keys are also the keys inside the stored `mfNotifications` record. Renaming one here would
 * make its saved switch read as unsaved, which for messages means off.
 */
const messageKinds = vocabulary<MessageKind>({
  application_received: ['Application received', 'Ombi limepokelewa'],
  loan_approved: ['Loan approved', 'Mkopo umeidhinishwa'],
  loan_rejected: ['Application rejected', 'Ombi limekataliwa'],
  loan_disbursed: ['Loan paid out', 'Mkopo umetolewa'],
  payment_received: ['Payment received', 'Malipo yamepokelewa'],
  loan_completed: ['Loan repaid in full', 'Mkopo umelipwa wote'],
  due_reminder: ['Reminder before a due date', 'Kikumbusho kabla ya siku ya malipo'],
  overdue_reminder: ['Follow-up when overdue', 'Ufuatiliaji baada ya kuchelewa'],
});

/** A switch that was never saved is `unsaved`. */
function switchesOf(stored: unknown, keys: readonly string[], unsaved: boolean): Record<string, boolean> {
  // Anything but a real boolean counts as unsaved, so a stored text or null takes the fallback and
  // is not judged by truthiness.
  const isOn = (saved: unknown) => (typeof saved === 'boolean' ? saved : unsaved);
  // The result is built from the known keys and not from what is stored. With `{ loan_approved:
  // true }` stored and a fallback of false, that kind is on, the other seven are off, and a stored
  // key outside the list is dropped.
  return Object.fromEntries(keys.map((key) => [key, isOn(fieldsOf(stored)[key])]));
}

/**
 * Each toggle assigns a copy of the record with one key changed. The other switches keep their
 * values, and the field receives a new object instead of one altered in place.
 */
function Switches({
  options,
  field,
}: {
  options: { value: string; label: string }[];
  field: Field<Record<string, boolean>>;
}) {
  return options.map(({ value, label }) => (
    <SwitchField
      key={value}
      label={label}
      value={field.value[value] === true}
      onChange={(isOn) => (field.value = { ...field.value, [value]: isOn })}
    />
  ));
}

/**
 * Message kinds start off and channels start on until someone saves them. In the patch an empty
 * reminder box becomes 3 and a typed 20 becomes 14; an empty follow-up box becomes 0 and a typed
 * 45 becomes 30. A name of nothing but spaces is left out of the patch, because spreading an empty
 * string adds no key.
 */
export function NotificationsPanel({ settings }: PanelProps) {
  const form = useSettingsForm(
    settings,
    (stored) => ({
      ...storedNumbers(stored, ['mfReminderBeforeDays', 'mfReminderOverdueFollowupDays']),
      mfNotifications: switchesOf(stored.mfNotifications, messageKinds.values, false),
      mfNotificationChannels: switchesOf(stored.mfNotificationChannels, channels.values, true),
      mfInstitutionName: settingText(stored, 'mfInstitutionName'),
    }),
    ({ mfInstitutionName, ...values }) => ({
      ...values,
      mfReminderBeforeDays: clamp(values.mfReminderBeforeDays ?? USUAL_DAYS_BEFORE, 1, 14),
      mfReminderOverdueFollowupDays: clamp(values.mfReminderOverdueFollowupDays ?? 0, 0, 30),
      ...(mfInstitutionName.trim() && { mfInstitutionName: mfInstitutionName.trim() }),
    }),
    lang('Notification settings saved!', 'Mipangilio ya arifa imehifadhiwa!'),
  );
  const { fields } = form;
  // Read from the saved settings and not from the form, so the placeholder and the example SMS
  // keep the stored name while a new one is being typed.
  const sender = settingText(settings, 'mfInstitutionName', 'companyName');

  return (
    <Card>
      <Form form={form} columns={1}>
        <FieldSet legend={lang('Messages to borrowers', 'Jumbe kwa wakopaji')}>
          <Switches options={messageKinds.options()} field={fields.mfNotifications} />
          <Row>
            {lang("A guarantor's consent code", 'Msimbo wa ridhaa ya mdhamini')}
            <Badge>{lang('Always', 'Daima')}</Badge>
          </Row>
        </FieldSet>
        <FieldSet legend={lang('Channels', 'Njia')}>
          <Switches options={channels.options()} field={fields.mfNotificationChannels} />
        </FieldSet>
        <FieldSet legend={lang('Timing and sender', 'Muda na mtumaji')} columns={3}>
          <NumberField
            label={lang('Days before a due date', 'Siku kabla ya malipo')}
            hint="1–14"
            placeholder={String(USUAL_DAYS_BEFORE)}
            nullable
            whole
            field={fields.mfReminderBeforeDays}
          />
          <NumberField
            label={lang('Days overdue before a follow-up', 'Siku za kuchelewa kabla ya ufuatiliaji')}
            hint="0–30"
            placeholder="0"
            nullable
            whole
            field={fields.mfReminderOverdueFollowupDays}
          />
          <TextField
            label={lang('Name in messages', 'Jina kwenye jumbe')}
            placeholder={sender}
            field={fields.mfInstitutionName}
          />
          <Notice title={lang('An example SMS', 'Mfano wa SMS')}>
            {`${sender}: Mkopo LN-00012 wa TSh 600,000 umetolewa. Rejesho ni TSh 212,000, la kwanza ${addDays(today(), 30)}.`}
          </Notice>
        </FieldSet>
      </Form>
    </Card>
  );
}
