/*
 * Makes the form behind the mail sheet: starting values from the options, the checks, and a submit
 * that reads the attachments, calls `options.send` and turns the answer into success or an error
 * text. When the e-mail failed, the submit first narrows the SMS and WhatsApp ticks to those that
 * failed too, so that a second try does not repeat what went out.
 */
import { blobToBase64 } from '#core/files/base64.ts';
import { lang } from '#core/language.ts';
import { htmlToText } from '#core/outside-text/sanitise.ts';
import { succeed } from '#core/requests/request.ts';
import { createMessageSave } from '#ui/form/message-save.ts';
import { createForm } from '#ui/form/use-form.ts';
import { ALL_CHANNELS } from '../send-progress/channel-outcome.ts';
import { badAddressText } from './address-field.tsx';
import { addAddresses } from './addresses.ts';
import { defaultLetter, defaultSubject } from './default-letter.ts';
import { sanitiseLetter } from './letter-field.tsx';
import type { DocMailOptions } from './mail-options.ts';
import type { SenderChoice } from './sender-choice.tsx';

function initialValues(options: DocMailOptions) {
  return {
    toEmails: addAddresses([], options.email ?? ''),
    ccEmails: Array<string>(),
    bccEmails: Array<string>(),
    subject: defaultSubject(options),
    bodyHtml: sanitiseLetter(defaultLetter(options)),
    files: options.files ?? [],
    recipientPhone: options.phone ?? '',
    // Someone who has only a phone is texted without first having to untick e-mail.
    email: Boolean(options.email || !options.messageOnly || !options.phone),
    sms: options.smsOn ?? false,
    whatsapp: options.waOn ?? false,
  };
}

type MailValues = ReturnType<typeof initialValues>;

function validate(values: MailValues, { messageOnly }: DocMailOptions) {
  if (!ALL_CHANNELS.some((channel) => values[channel])) {
    return lang('Choose at least one way to send.', 'Chagua angalau njia moja ya kutuma.');
  }
  // For a document the service looks the customer's contact up itself; a message has only what is typed here.
  const lacksAddress = messageOnly && values.email && values.toEmails.length === 0;
  // A phone number of spaces only counts as missing; the submit trims it in the same way.
  const lacksPhone = messageOnly && (values.sms || values.whatsapp) && !values.recipientPhone.trim();
  return {
    toEmails: lacksAddress
      ? lang('Add at least one recipient.', 'Weka angalau mpokeaji mmoja.')
      : badAddressText(values.toEmails),
    ccEmails: badAddressText(values.ccEmails),
    bccEmails: badAddressText(values.bccEmails),
    bodyHtml: !htmlToText(values.bodyHtml) && lang('Write a message.', 'Andika ujumbe.'),
    recipientPhone: lacksPhone && lang('Enter a phone number.', 'Weka namba ya simu.'),
  };
}

function readAttachments(files: File[]) {
  return Promise.all(files.map(async (file) => ({ filename: file.name, contentBase64: await blobToBase64(file) })));
}

export function createMailForm(options: DocMailOptions, from: SenderChoice, onSent: () => void) {
  const form = createForm({
    initial: initialValues(options),
    validate: (values) => validate(values, options),
    onSaved: onSent,
    submit: createMessageSave(async ({ files, email, sms, whatsapp, recipientPhone, ...letter }: MailValues) => {
      // One unreadable file rejects the whole `Promise.all`, and the catch turns that into
      // undefined. With no files the result is an empty array, which is truthy, so the send goes
      // on.
      const attachments = await readAttachments(files).catch(() => undefined);
      if (!attachments) return lang('An attachment could not be read.', 'Kiambatisho kimoja hakisomeki.');

      const notifyChannels = { email, sms, whatsapp };
      const outcome = await options.send(
        { ...letter, attachments, fromMode: from.mode.peek(), notifyChannels, recipientPhone: recipientPhone.trim() },
        ALL_CHANNELS.filter((channel) => notifyChannels[channel]),
      );
      // `any` is asked before `ok`, and no answer, or one with neither flag, counts as sent. So `{
      // any: true, ok: false }` goes on, while `{ ok: false }` stops at the next line.
      const wentOut = !outcome || (outcome.any ?? outcome.ok ?? true);
      if (!wentOut) return outcome?.why || lang('Nothing was sent.', 'Hakuna kilichotumwa.');
      // A failed SMS alone still ends in success. With all three ticked and `failed: ['email',
      // 'sms']`, the e-mail stays ticked, SMS stays ticked and WhatsApp is cleared.
      if (!outcome?.failed?.includes('email')) return succeed(null);
      // The letter is still to go, and what has gone out must not go again with it.
      form.set({ sms: outcome.failed.includes('sms'), whatsapp: outcome.failed.includes('whatsapp') });
      return outcome.why || lang('The email was not sent.', 'Barua pepe haikutumwa.');
    }),
  });
  return form;
}

export type MailForm = ReturnType<typeof createMailForm>;
