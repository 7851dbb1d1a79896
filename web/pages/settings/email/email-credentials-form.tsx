/*
 * Edits the mailbox that notification emails are sent from. A preset provider brings its own
 * servers, while a business mailbox has them looked up from its address and shown for correction.
 * `handEdits` records which servers the user typed, and the lookup reads it when an answer
 * arrives, so that the answer fills only the rest. Saving sends the whole form, and a failure is
 * reworded before it is shown.
 */
import { useRef } from 'preact/hooks';
import type { EmailSender } from '#contract/notifications/senders.ts';
import { lang } from '#core/language.ts';
import { failureText, mapResult } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { settingText, tenantSettings } from '#core/tenant-settings.ts';
import { presetServer, providerHint, providerOptions } from '#documents/mail/mail-providers.ts';
import { CredentialsFooter } from '#features/connection-card.tsx';
import { notificationSettings } from '#features/notification-settings.ts';
import { Text } from '#ui/display/text.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { Form } from '#ui/form/form.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { PasswordField, TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { discoveredServers, explainEmailFailure, type HandEdits, IMAP_PORT, SSL_PORT } from './mail-rules.ts';
import { useMailLookup } from './use-mail-lookup.ts';

/**
 * The value stored as `provider` for a mailbox on the company's own domain. It has no preset, so
 * it alone shows the server fields.
 */
const BUSINESS_MAILBOX = 'custom';
const PRESETS = ['gmail', 'outlook', 'zoho', 'yahoo'] as const;

/**
 * The starting values for a company without a sender. They also stand in for fields that a saved
 * sender lacks.
 */
const NO_MAILBOX: EmailSender = {
  provider: '',
  user: '',
  host: '',
  port: SSL_PORT,
  secure: true,
  imapHost: '',
  imapPort: IMAP_PORT,
};

/**
 * Narrows a free string to one of the presets. An empty string and `custom` both give undefined,
 * which callers use to tell a preset from a business mailbox.
 */
const presetOf = (provider: string) => PRESETS.find((preset) => preset === provider);

/** One mailbox is no use with another one's servers. */
const MAILBOX = ['provider', 'user', 'host', 'port', 'secure', 'imapHost', 'imapPort'] as const;

/**
 * `password` comes last in the spread so that it starts blank whatever was saved. The user types
 * it again for each save.
 */
const valuesOf = (saved?: EmailSender) => ({ ...NO_MAILBOX, ...saved, password: '' });

/**
 * Fetches the current settings and keeps only the email part, giving `editedSettings` the same
 * shape as the `saved` sender it is compared with.
 */
const readSender = async () => mapResult(await notificationSettings.reload({ quietly: true }), ({ email }) => email);

interface EmailCredentialsFormProps {
  saved: EmailSender | undefined;
  onSaved: (sender: EmailSender) => void;
  onCancel: () => void;
}

export function EmailCredentialsForm({ saved, onSaved, onCancel }: EmailCredentialsFormProps) {
  // Servers that were saved earlier are as good as typed: leaving the address field must not replace them.
  const handEdits = useRef<HandEdits>(saved?.provider === BUSINESS_MAILBOX ? { outgoing: true, incoming: true } : {});
  const form = useForm({
    initial: valuesOf(saved),
    record: saved && editedSettings(readSender, saved, valuesOf, { together: MAILBOX }),
    async submit(values) {
      const result = await companyData.call('PUT /notification-settings/email', { body: values });
      // A success passes through unchanged. A failure is returned as the explained text instead of
      // the server's raw words.
      return result.ok ? result : explainEmailFailure(failureText(result));
    },
    onSaved,
  });
  // Reads the signal when asked, so the guard sees the form as it is then and not as it was at
  // this render.
  useUnsavedGuard(() => form.dirty.value);
  // `handEdits.current` is read when the answer arrives, not when the lookup starts. A server
  // typed while the lookup was running is therefore kept.
  const lookup = useMailLookup((found) => form.set(discoveredServers(found, handEdits.current)));
  const { fields } = form;
  const isBusinessMailbox = fields.provider.value === BUSINESS_MAILBOX;

  // Switching provider drops what belonged to the former one: the lookup and the record of hand
  // edits. A preset then fills its servers and stops there; a business mailbox goes on to a
  // lookup.
  function chooseProvider(provider: string) {
    const preset = presetOf(provider);
    // Must come before the fields are set: an answer still on its way for the former choice would
    // otherwise overwrite the new servers.
    lookup.forget();
    handEdits.current = {};
    if (preset) return form.set({ ...presetServer(preset, ''), imapHost: '' });
    form.set({ host: '', imapHost: '' });
    // Fills in the company's address only when the field is blank; an address already typed stays
    // and is the one looked up.
    fields.user.value ||= settingText(tenantSettings.data, 'email');
    void lookup.lookUp(fields.user.value);
  }

  // Offers only those known providers that are also in `PRESETS`, with the business mailbox last.
  const providers = [
    ...providerOptions().filter(({ value }) => presetOf(value)),
    { value: BUSINESS_MAILBOX, label: lang('Business email (my own domain)', 'Barua pepe ya biashara (kikoa changu)') },
  ];
  // Shared by both port fields. 65,535 is the highest TCP port, and `ungrouped` keeps 465 or 1025
  // free of separators.
  const port = { label: lang('Port', 'Mlango'), whole: true, ungrouped: true, min: 1, max: 65_535 };

  // Changing the address clears the hand edits, since servers typed for one mailbox do not fit
  // another. Leaving the field then starts a lookup, for a business mailbox only.
  return (
    <Form id="email-form-panel" form={form} footer={<CredentialsFooter form={form} onCancel={onCancel} />}>
      <SelectField
        wide
        required
        id="email-provider"
        field={fields.provider}
        label={lang('Provider', 'Mtoa huduma')}
        placeholder={lang('Choose a provider', 'Chagua mtoa huduma')}
        options={providers}
        hint={lookup.state?.detail}
        onChange={chooseProvider}
      />
      <TextField
        required
        id="email-user"
        type="email"
        field={fields.user}
        label={lang('Email address', 'Anwani ya barua pepe')}
        onChange={() => (handEdits.current = {})}
        onBlur={() => isBusinessMailbox && void lookup.lookUp(fields.user.value)}
      />
      <PasswordField
        required
        field={fields.password}
        label={lang('Password', 'Nenosiri')}
        hint={fields.provider.value && providerHint(presetOf(fields.provider.value) ?? 'cpanel')}
      />
      {isBusinessMailbox && (
        <FieldSet
          id="email-advanced-panel"
          legend={lang('Mail servers', 'Seva za barua pepe')}
          description={lookup.state && <Text tone={lookup.state.tone}>{lookup.state.text}</Text>}
        >
          <TextField
            required
            id="email-host"
            field={fields.host}
            label={lang('Outgoing server (SMTP)', 'Seva ya kutuma (SMTP)')}
            onChange={() => (handEdits.current.outgoing = true)}
          />
          <NumberField id="email-port" field={fields.port} {...port} />
          <TextField
            id="email-imap-host"
            field={fields.imapHost}
            label={lang('Incoming server (IMAP)', 'Seva ya kupokea (IMAP)')}
            onChange={() => (handEdits.current.incoming = true)}
          />
          <NumberField id="email-imap-port" field={fields.imapPort} {...port} />
          <CheckboxField id="email-secure" field={fields.secure} label={lang('Use SSL', 'Tumia SSL')} />
        </FieldSet>
      )}
    </Form>
  );
}
