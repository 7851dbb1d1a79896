/*
 * Shows the SMS sender and balance, edits the birthday greetings and the opt-out footer, and lists
 * the contacts who opted out. `View` loads the settings and mounts `GreetingsForm` only once they
 * are there, since the form takes its starting values from them. The form saves all four values
 * with one PUT, whether it is submitted as a whole or by its switch. The sender is only displayed
 * here; changing it happens behind `LINK_SETTINGS`, the same link that the warning uses.
 */
import type { BulkContact, BulkSettings } from '#contract/solvane/bulk.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { balanceText, buySms, buySmsLabel, eventsSmsBalance, smsLink } from '#features/events-sms.ts';
import { Button, LinkButton } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import { Form } from '#ui/form/form.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Row } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { phoneColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { bulkData, signed } from '../bulk-data.ts';
import { MessageField } from '../compose/message-field.tsx';
import { actOnContacts } from '../contacts/phonebook-state.ts';
import { BULK_WORDS, contactName } from '../words.ts';
import { LINK_SETTINGS, SenderWarning } from './sender-warning.tsx';

/**
 * The values are the numbers 0 to 23 and only the label is padded, so hour 7 reads "07:00".
 */
const HOURS = Array.from({ length: 24 }, (_, hour) => ({ value: hour, label: `${String(hour).padStart(2, '0')}:00` }));

/**
 * Picks the fields that this form edits. The starting values and the `record` check both go
 * through it, so they have the same shape; a new field must be added here to be part of either.
 */
function greetingValues({ birthdayEnabled, birthdayTemplate, birthdayHour, optOutFooter }: BulkSettings) {
  return { birthdayEnabled, birthdayTemplate, birthdayHour, optOutFooter };
}

function GreetingsForm({ stored }: { stored: BulkSettings }) {
  // `editedSettings` gets a way to read the settings again, the copy that the form started from,
  // and the same picker as `initial`.
  const form = useForm({
    initial: greetingValues(stored),
    record: editedSettings(() => bulkData.call('GET /solvane/bulk/settings'), stored, greetingValues),
    submit: (settings) => bulkData.call('PUT /solvane/bulk/settings', { body: signed(settings) }),
    onSaved: () => toast(BULK_WORDS.saved()),
  });
  const { fields, values } = form;

  /** It is saved at once, and springs back when that fails. */
  async function switchGreetings(isOn: boolean) {
    // The value must be in the form before the submit, because the submit takes its values from
    // there.
    form.set({ birthdayEnabled: isOn });
    // A falsy result means that nothing was saved. Only the switch is put back; text typed in the
    // other fields stays as it is.
    if (!(await form.submit())) form.set({ birthdayEnabled: !isOn });
  }

  return (
    <Card title={BULK_WORDS.birthdays()}>
      <Form form={form}>
        <SwitchField
          label={lang('Greet contacts on their birthday', 'Tuma salamu siku ya kuzaliwa')}
          value={values.birthdayEnabled}
          onChange={switchGreetings}
          wide
        />
        <MessageField
          value={values.birthdayTemplate}
          onChange={(text) => form.set({ birthdayTemplate: text })}
          maxLength={918}
        />
        <SelectField field={fields.birthdayHour} label={lang('Hour', 'Saa')} options={HOURS} />
        <TextField
          field={fields.optOutFooter}
          label={lang('Opt-out footer', 'Maelezo ya kujitoa')}
          maxLength={160}
          hint={lang('Added to the end of every campaign.', 'Huongezwa mwisho wa kila kampeni.')}
        />
      </Form>
    </Card>
  );
}

export function View() {
  const settings = bulkData.useResource('GET /solvane/bulk/settings');
  // The sender name, the balance and the warning come from resources shared with other pages, so
  // both are freshened when this screen is shown.
  useFresh(smsLink);
  useFresh(eventsSmsBalance);
  const actions = (
    <Row>
      <LinkButton href={LINK_SETTINGS}>{lang('Change the sender', 'Badilisha mtumaji')}</LinkButton>
      <Button onClick={buySms}>{buySmsLabel()}</Button>
    </Row>
  );
  return (
    <Screen title={WORDS.settings()} narrow>
      <SenderWarning />
      <Card footer={actions}>
        <Facts
          facts={[
            { label: lang('Sender name', 'Jina la mtumaji'), value: smsLink.data?.sms?.senderName },
            { label: WORDS.balance(), value: balanceText() },
          ]}
        />
      </Card>
      <Loaded resource={settings}>{(stored) => <GreetingsForm stored={stored} />}</Loaded>
      <RecordList<BulkContact>
        heading={<h2>{lang('Opted out', 'Waliojitoa')}</h2>}
        source={bulkData.useList('GET /solvane/bulk/optouts', 'contacts?')}
        rowKey={(contact) => contact.id}
        search={false}
        columns={[
          textColumn(WORDS.name(), contactName, { strong: true }),
          phoneColumn((contact) => contact.phone, { phone: 'wide' }),
        ]}
        empty={lang('Nobody has opted out.', 'Hakuna aliyejitoa.')}
        rowActions={({ id }) => [
          {
            label: lang('Opt in', 'Rudisha'),
            // The same bulk action as in the phonebook, with a list of one. What it resolves to is
            // itself the message for the user, so `success` passes it on unchanged.
            run: () => runRequest({ request: () => actOnContacts('opt_in', [id]), success: (told) => told }),
          },
        ]}
      />
    </Screen>
  );
}
