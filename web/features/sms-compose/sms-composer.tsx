/*
 * Opens a form dialog that sends one SMS and reports whether it went. On submit the typed number
 * passes through the phone rule, which also decides whether it counts as foreign. A foreign number
 * is held back until freshly reloaded settings show a connected Twilio account, and other numbers
 * go straight to the server. Failures come back as texts for the form, so the dialog can stay open
 * with the message in it.
 */
import { isInternationalPhone, normalizePhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { twilioConnected } from '#core/sms-routes.ts';
import { PhoneSearch } from '#features/audience/phone-search.tsx';
import { failedWith, messagingData } from '#features/messaging-data.ts';
import { notificationSettings } from '#features/notification-settings.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { draftIsKept, FormDraft } from '#ui/form/form-draft.tsx';
import { createMessageSave } from '#ui/form/message-save.ts';
import { TextField } from '#ui/form/text-field.tsx';
import { openTwilioSetUp, RouteNote } from './route-note.tsx';
import { SmsBodyField } from './sms-body-field.tsx';

/**
 * Every option may be left out: the form then starts with an empty number and no search.
 */
interface SmsComposerOptions {
  phone?: string;
  /** Brings the typed number to the form that is sent; `normalizePhone` unless given. */
  phoneRule?: (typed: string) => string;
  /** Sent in place of an empty sender field. Without it, the field goes as typed. */
  defaultSender?: () => string;
  /** Offers a search of leads and contacts. */
  search?: boolean;
}

/**
 * Opens the Twilio set-up without waiting for it, so the text returned reaches the form at once as
 * the reason for not sending.
 */
function askForTwilio(): string {
  void openTwilioSetUp();
  return lang('Connect Twilio for numbers outside Tanzania.', 'Unganisha Twilio kwa namba za nje ya Tanzania.');
}

/** One SMS to one number. Resolves with whether it was sent. */
export async function openSmsComposer(options: SmsComposerOptions = {}): Promise<boolean> {
  const { phoneRule = normalizePhone, defaultSender = () => '' } = options;
  // Judged after `phoneRule`, so the check and the request see the same form of the number.
  const isAbroad = (phone: string) => isInternationalPhone(phoneRule(phone.trim()));

  // Answers the successful result itself, or a text that says why nothing was sent.
  async function send({ phone, senderId, body }: Record<'phone' | 'senderId' | 'body', string>) {
    if (isAbroad(phone)) {
      // Reloaded rather than read from memory, so that an account connected since the last attempt
      // counts.
      const settings = await notificationSettings.reload();
      if (!settings.ok) return failureText(settings, failedWith());
      if (!twilioConnected(settings.data)) return askForTwilio();
    }
    const result = await messagingData.call('POST /bulk-sms/messages', {
      body: {
        recipientPhoneNumber: phoneRule(phone.trim()),
        senderId: senderId.trim() || defaultSender(),
        body: body.trim(),
        requestedByUserId: actingUserId(),
      },
    });
    if (result.ok) return result;
    // The server can ask for Twilio too, even for a number that passed the check above; both cases
    // lead to the same set-up.
    return result.data.error === 'twilio_required' ? askForTwilio() : failureText(result, failedWith());
  }

  const sent = await openFormDialog({
    title: lang('Compose SMS', 'Andika SMS'),
    submitLabel: lang('Send SMS', 'Tuma SMS'),
    busyLabel: lang('Sending...', 'Inatuma...'),
    discardMessage: draftIsKept(),
    initial: { phone: options.phone ?? '', senderId: '', body: '' },
    // A message of spaces alone counts as empty; `false` means that the field has no problem.
    validate: ({ body }) => ({ body: !body.trim() && lang('Write a message first', 'Andika ujumbe kwanza') }),
    submit: createMessageSave(send),
    success: (_reply, { phone }) =>
      isAbroad(phone)
        ? lang('SMS sent via Twilio', 'SMS imetumwa kupitia Twilio')
        : lang('SMS sent successfully', 'SMS imetumwa'),
    body: (form) => (
      <>
        <FormDraft form={form} name={`sms:${options.phone ?? ''}`} />
        {options.search && (
          <PhoneSearch onPick={(phone) => (form.fields.phone.value = phone.replaceAll(/[\s+-]/g, ''))} />
        )}
        <TextField
          required
          type="tel"
          field={form.fields.phone}
          label={lang('Phone number', 'Namba ya simu')}
          placeholder="0712 345 678"
          hint={isInternationalPhone(form.fields.phone.value) && <RouteNote />}
        />
        <TextField
          field={form.fields.senderId}
          label={lang('Sender ID', 'Jina la mtumaji')}
          placeholder={defaultSender()}
        />
        <SmsBodyField field={form.fields.body} />
      </>
    ),
  });
  // The dialog yields `undefined` when it ends without a sent message.
  return sent !== undefined;
}
