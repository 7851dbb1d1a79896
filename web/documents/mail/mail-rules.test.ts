/*
 * Checks the mail rules that need no screen: splitting typed addresses, the default letter and
 * subject, the attachment limits, the server guess and the reasons for skipped channels. The
 * functions are called directly with small inputs. The expected texts are the English ones, so the
 * tests depend on `lang` answering in English.
 */
import { expect, test } from 'vitest';
import { MEGABYTE } from '#core/files/file-size.ts';
import { succeed } from '#core/requests/request.ts';
import { documentSendOutcome } from '../send-progress/channel-outcome.ts';
import { addAddresses } from './addresses.ts';
import { addAttachments } from './attachment-limits.ts';
import { defaultLetter, defaultSubject } from './default-letter.ts';
import { guessPreset, presetServer } from './mail-providers.ts';

// The rows cover a repeat that differs only in case, a comma inside a quoted name, and a name that
// follows an address after just a space.
test.each([
  ['Asha Mushi <asha@x.tz>, juma@x.tz; ASHA@X.TZ', ['asha@x.tz', 'juma@x.tz']],
  ['"Mushi, Asha" <asha@x.tz> \'juma@x.tz\'', ['asha@x.tz', 'juma@x.tz']],
  ['juma@x.tz Asha <asha@x.tz>', ['juma@x.tz', 'asha@x.tz']],
])('%s becomes chips', (typed, chips) => expect(addAddresses([], typed)).toEqual(chips));

// The final `<` in an expected text pins the end of the sentence, so nothing may follow the full
// stop inside its `div`.
test.each([
  [{ docType: 'invoice', amount: 'TSh 5', date: '1 May' }, 'attached invoice N-1 for TSh 5, due on 1 May.<'],
  [{ docType: 'quotation', amount: 'TSh 5' }, 'our quotation N-1 for TSh 5.<'],
  [{ docType: 'receipt' }, 'Thank you for your payment. Please find attached Receipt N-1.<'],
  [{ docType: 'sales_order', customerName: '<b>Ali' }, 'Dear &lt;b&gt;Ali,'],
  [{ docType: 'message', messageOnly: true }, 'Dear Client,'],
])('the letter for %o', (facts, words) => expect(defaultLetter({ ref: 'N-1', ...facts })).toContain(words));

test('the subject names the document and the company', () => {
  expect(defaultSubject({ docType: 'delivery_note', ref: 'DN-1', companyName: 'Juma' })).toBe(
    'Delivery Note DN-1 from Juma',
  );
  expect(defaultSubject({ docType: 'message', messageOnly: true })).toBe('Message');
});

test('a file that does not fit is skipped, and a smaller one still follows', () => {
  const file = (name: string, megabytes: number) => ({ name, size: megabytes * MEGABYTE });
  const { files, refusal } = addAttachments([file('a', 5)], [file('b', 3), file('c', 2)]);
  expect(files.map(({ name }) => name)).toEqual(['a', 'c']);
  // Taking "c" afterwards does not clear the refusal of "b".
  expect(refusal).toBe('"b" is too large — attachments can total 7 MB.');
});

// The last row has no domain, so the guess is `other`, whose host is empty.
test.each([
  ['a@GMAIL.com', 'smtp.gmail.com'],
  ['a@yahoo.co.uk', 'smtp.mail.yahoo.com'],
  ['a@duka.co.tz', 'mail.duka.co.tz'],
  ['a', ''],
])('the mail server of %s', (email, host) => expect(presetServer(guessPreset(email), email).host).toBe(host));

test('a skipped channel is explained from what was asked and answered', () => {
  const skipped = { status: 'skipped' } as const;
  const channelResults = { email: skipped, sms: skipped, whatsapp: skipped };
  const reply = succeed({ channelResults, sentChannelCount: 0, recipientEmail: 'a@x.tz', recipientPhone: '' });
  // `whatsapp: false` marks that channel as not asked for, and the empty `recipientPhone` explains
  // the SMS. The e-mail had an address, so its error stays empty.
  const { channels } = documentSendOutcome(reply, { whatsapp: false });
  expect(Object.values(channels).map(({ error }) => error)).toEqual(['', 'no_phone', 'not_requested']);
});
