/*
 * Edits the credentials of one SMS gateway and saves them to the company's notification settings.
 * The chosen gateway decides the labels, examples and length limit of the fields. Stored
 * credentials are never filled in: username and password start empty, and only the sender name can
 * be carried over. Twilio may be saved beside another gateway, for numbers abroad, instead of
 * replacing it.
 */
import type { SmsProvider, SmsSender } from '#contract/notifications/senders.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { CredentialsFooter } from '#features/connection-card.tsx';
import { Form } from '#ui/form/form.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { PasswordField, TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { gatewayKey, smsGatewayName, smsGateways } from './sms-gateways.tsx';

interface SmsCredentialsFormProps {
  /**
   * Undefined when the company has no sender yet; Twilio then has nothing to stand beside.
   */
  saved: SmsSender | undefined;
  /** The gateway to start on, when that is not the saved one. */
  provider?: SmsProvider;
  /** For a caller that offers no second gateway for numbers abroad, and so does not send `international`. */
  oneGateway?: boolean;
  onSaved: (sender: SmsSender) => void;
  onCancel: () => void;
}

/**
 * Also the order of the choices in the gateway list.
 */
const PROVIDERS: SmsProvider[] = ['nextsms', 'beam', 'twilio'];

export function SmsCredentialsForm({ saved, provider: asked, oneGateway, onSaved, onCancel }: SmsCredentialsFormProps) {
  // True only for Twilio when a different gateway is already saved. It governs both the checkbox
  // and what is sent.
  const canStandBeside = (provider: SmsProvider) =>
    !oneGateway && provider === 'twilio' && saved !== undefined && saved.provider !== 'twilio';
  /** A name that one gateway has approved means nothing to another. */
  const savedName = (provider: SmsProvider) =>
    saved && gatewayKey(saved.provider) === provider ? saved.senderName : '';
  // The gateway asked for comes first, then the saved one, then NextSMS. `gatewayKey` brings an
  // older stored key to one that the list contains.
  const firstProvider = gatewayKey(asked ?? saved?.provider ?? 'nextsms');
  const form = useForm({
    initial: {
      provider: firstProvider,
      username: '',
      password: '',
      senderName: asked ? '' : savedName(firstProvider),
      internationalOnly: true,
    },
    // Spaces alone do not count as a username or sender name, but the password is taken exactly as
    // typed, here and in the request.
    validate: ({ username, password, senderName }) =>
      !(username.trim() && password && senderName.trim()) &&
      lang('All three fields are required.', 'Sehemu zote tatu zinahitajika.'),
    async submit({ provider, username, password, senderName, internationalOnly }) {
      // The tick stays true even while its box is hidden, so it counts only where Twilio can stand
      // beside. With NextSMS saved, choosing Twilio sends `true` and choosing Beem sends `false`.
      const international = oneGateway ? undefined : internationalOnly && canStandBeside(provider);
      const credentials = { provider, username: username.trim(), password, senderName: senderName.trim() };
      const result = await companyData.call('PUT /notification-settings/sms', {
        body: { ...credentials, international },
      });
      if (result.ok) return result;
      const refused = lang(`Request failed (${result.status})`, `Ombi limeshindwa (${result.status})`);
      return lang('Error: ', 'Hitilafu: ') + failureText(result, refused);
    },
    onSaved,
  });
  // Passed as a function, so the guard reads the current state when it asks.
  useUnsavedGuard(() => form.dirty.value);
  const { fields, values } = form;

  function chooseGateway(provider: SmsProvider) {
    // Replaces the name only if the user has not changed it; a name typed by hand survives the
    // switch. With `SHOP` saved for NextSMS, moving to Beem empties the field and moving back
    // restores `SHOP`. This relies on `values.provider` still being the gateway that is left.
    if (values.senderName === savedName(values.provider)) form.set({ senderName: savedName(provider) });
  }

  // A provider missing from the table borrows the NextSMS labels, so the form can still render.
  const gateway = smsGateways()[fields.provider.value] ?? smsGateways().nextsms;

  return (
    <Form id="sms-form-panel" form={form} footer={<CredentialsFooter form={form} onCancel={onCancel} />}>
      <SelectField
        id="sms-provider"
        field={fields.provider}
        label={lang('Gateway', 'Mtoa huduma')}
        options={PROVIDERS.map((value) => ({ value, label: smsGatewayName(value) }))}
        onChange={chooseGateway}
      />
      <TextField
        id="sms-sender-name"
        field={fields.senderName}
        required
        label={gateway.senderLabel}
        placeholder={gateway.senderExample}
        maxLength={gateway.longestSender}
      />
      <TextField
        id="sms-username"
        field={fields.username}
        required
        label={gateway.usernameLabel}
        placeholder={gateway.usernameExample}
      />
      <PasswordField id="sms-password" field={fields.password} required label={gateway.passwordLabel} />
      <p class="muted">{gateway.help}</p>
      {canStandBeside(fields.provider.value) && (
        <CheckboxField
          wide
          id="sms-intl-only"
          field={fields.internationalOnly}
          label={lang(
            'Use Twilio only for numbers outside Tanzania',
            'Tumia Twilio kwa namba za nje ya Tanzania pekee',
          )}
        />
      )}
    </Form>
  );
}
