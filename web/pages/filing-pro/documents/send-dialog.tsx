/*
 * Opens the dialog that sends a stored document by email, with an optional copy and SMS. The form
 * starts from the recipient kept in the document's input. On submit the values are trimmed and
 * posted, and the reply's outcome for each channel is turned into text. The email alone decides
 * whether the sending counts as a success.
 */
import { isEmailAddress } from '#contract/email-address.ts';
import type { BusinessDocument, SendOutcome } from '#contract/filing-pro/business-document.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { createMessageSave } from '#ui/form/message-save.ts';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { filingData } from '../filings/filing-data.ts';

/**
 * Gives a list so that a channel without an outcome adds nothing when spread. A failure shows the
 * error if there is one, then the status, then a general word.
 */
function outcomeText(outcome: SendOutcome | undefined, channel: string, sent: string): string[] {
  if (!outcome) return [];
  return [
    outcome.status === 'sent' ? sent : `${channel}: ${outcome.error || outcome.status || lang('failed', 'imeshindwa')}`,
  ];
}

/**
 * Blank text is no problem here, which lets the copy field stay empty. The recipient's field has
 * its own required message.
 */
function addressProblem(text: string): string | undefined {
  return text.trim() && !isEmailAddress(text.trim())
    ? lang('Invalid email address', 'Barua pepe si sahihi')
    : undefined;
}

export function openSendDialog({ documentId, input }: BusinessDocument) {
  const { email = '', phone = '' } = input?.recipient ?? {};
  // The SMS box starts ticked when the document already holds a phone number.
  const initial = { email, copy: '', phone, sendSms: phone !== '' };
  return openFormDialog({
    id: 'dgSendDialog',
    title: lang('Send Document', 'Tuma Hati'),
    description: lang(
      'A document that has been sent is final, and can no longer be deleted.',
      'Hati iliyotumwa ni ya mwisho, na haiwezi kufutwa tena.',
    ),
    size: 'small',
    submitLabel: lang('✉ Send Document', '✉ Tuma Hati'),
    busyLabel: lang('Sending...', 'Inatuma...'),
    initial,
    submit: createMessageSave<typeof initial, string>(async (values) => {
      // Spreading an empty string adds no key, so a blank copy address or phone is left out of the
      // body. A ticked SMS box without a number is sent as false.
      const [ccEmail, recipientPhone] = [values.copy.trim(), values.phone.trim()];
      const result = await filingData.call('POST /filing-pro/documents/:documentId/send', {
        bare: true,
        params: { documentId },
        body: {
          recipientEmail: values.email.trim(),
          ...(ccEmail && { ccEmail }),
          ...(recipientPhone && { recipientPhone }),
          sendSms: values.sendSms && recipientPhone !== '',
        },
      });
      if (!result.ok) return result;
      const { results = {} } = result.data;
      const parts = [
        ...outcomeText(results.email, WORDS.email(), lang('Email sent', 'Barua pepe imetumwa')),
        ...outcomeText(results.sms, 'SMS', lang('SMS sent', 'SMS imetumwa')),
      ];
      // A failed SMS does not undo a sent email: it is named beside it in the success text, as in
      // 'Email sent • SMS: failed'.
      if (results.email?.status === 'sent') return succeed(parts.join(' • '));
      // Reached when the email was not sent, even if the SMS was. The outcomes are returned as
      // plain text instead of a succeed result, and the general message covers a reply with no
      // outcomes.
      return parts.join(' | ') || lang('Send failed', 'Imeshindwa kutuma');
    }),
    success: (outcomes) => `${lang('Document sent successfully!', 'Hati imetumwa!')} ✓ ${outcomes}`,
    failure: {
      opening: lang('Send failed: ', 'Imeshindwa kutuma: '),
      fallback: lang('Unknown error', 'Hitilafu isiyojulikana'),
    },
    body: ({ fields }) => (
      <>
        <TextField
          type="email"
          field={fields.email}
          problem={addressProblem}
          required={lang('Email is required', 'Barua pepe inahitajika')}
          label={lang('Recipient email', 'Barua pepe ya mpokeaji')}
        />
        <TextField type="email" field={fields.copy} problem={addressProblem} label={lang('Copy to', 'Nakala kwa')} />
        <TextField type="tel" field={fields.phone} label={WORDS.phone()} placeholder="0712 345 678" />
        <CheckboxField field={fields.sendSms} label={lang('Also send an SMS', 'Tuma pia SMS')} />
      </>
    ),
  });
}
