/*
 * Holds two form dialogs about a single client: one blacklists the client with a reason, the other
 * sends a message over a chosen channel. Both open through the shared form dialog, trim the typed
 * text before sending it and show the server's reason on failure. They return what that dialog
 * returns, so callers can pass it on or ignore it.
 */
import { type Client, clientDisplayName } from '#contract/microfinance/clients/client.ts';
import type { Channel } from '#contract/microfinance/lending-policy.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { channels } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { RadioField } from '#ui/form/choice-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { createMessageSave } from '#ui/form/message-save.ts';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { lendingData, serverReason } from '../lending-data.ts';

/**
 * Marked as dangerous and kept small, because it asks for confirmation and the reason in one step,
 * with no second question after submit.
 */
export function blacklistClient(client: Client) {
  return openFormDialog({
    title: dotted(lang('Blacklist', 'Orodha nyeusi'), clientDisplayName(client)),
    description: lang(
      'Are you sure you want to blacklist this client?',
      'Una uhakika kumweka mteja kwenye orodha nyeusi?',
    ),
    size: 'small',
    danger: true,
    submitLabel: lang('Blacklist', 'Weka kwenye orodha nyeusi'),
    initial: { reason: '' },
    // Only the reason goes in the body; the client is named by the path, filled from the record's
    // clientId. Typing "  fraud " sends "fraud".
    submit: ({ reason }) =>
      lendingData.call('POST /mf/clients/:clientId/blacklist', {
        bare: true,
        params: client,
        body: { reason: reason.trim() },
      }),
    success: lang('Client has been blacklisted.', 'Mteja amewekwa kwenye orodha nyeusi.'),
    failure: serverReason(),
    // The required setting carries the text to show when the field is left empty, not just a flag.
    body: ({ fields }) => (
      <TextField
        label={lang('Reason (required)', 'Sababu (inahitajika)')}
        placeholder={lang('e.g. fraud', 'mf. udanganyifu')}
        required={lang('A reason is required.', 'Sababu inahitajika.')}
        field={fields.reason}
      />
    ),
  });
}

/**
 * Despite its name it is not bound to SMS: that is the channel selected at the start, and the user
 * can pick another. The number is formatted for the description only, while the request carries
 * phoneNumber as it is stored.
 */
export function sendDirectSms({ clientId, phoneNumber }: Client) {
  // The annotation keeps channel typed as Channel; without it the literal would widen to string.
  // The submit handler below takes its value type from this object, so a new field is added here
  // first.
  const initial: { channel: Channel; message: string } = { channel: 'sms', message: '' };
  return openFormDialog({
    title: lang('Send Message', 'Tuma Ujumbe'),
    description: `${lang('To', 'Kwa')}: ${formatPhone(phoneNumber)}`,
    columns: 1,
    submitLabel: WORDS.send(),
    initial,
    submit: createMessageSave(({ channel, message }: typeof initial) =>
      lendingData.call('POST /mf/notifications/send-sms', {
        body: { clientId, phoneNumber, message: message.trim(), channel },
      }),
    ),
    // Names the channel from the submitted values and not the starting one: "sms" reads as SMS in
    // the message.
    success: (_, { channel }) =>
      lang(`Message sent via ${channel.toUpperCase()}!`, `Ujumbe umetumwa kwa ${channel.toUpperCase()}!`),
    failure: serverReason(),
    // The length given in the hint is text for the user; this form sets no limit on the field
    // itself.
    body: ({ fields }) => (
      <>
        <RadioField label={lang('Channel', 'Njia')} options={channels.options()} field={fields.channel} />
        <TextAreaField
          label={lang('Message', 'Ujumbe')}
          placeholder={lang('Type your message here...', 'Andika ujumbe hapa...')}
          required={lang('Please type a message', 'Tafadhali andika ujumbe')}
          hint={lang(
            'SMS up to 320 characters. The institution and the client loan number are added so the recipient knows who wrote about which loan.',
            'SMS hadi herufi 320. Jina la taasisi na namba ya mkopo huongezwa ili mpokeaji ajue ni kampuni gani na mkopo gani.',
          )}
          rows={4}
          autoFocus
          field={fields.message}
        />
      </>
    ),
  });
}
