/*
 * Checks document sending and the mailbox settings through the API, and reads the results from the
 * outbox, the SMS balance and the stored collections. Most of the sending tests start from
 * invoiceFor, which makes a fresh company with one customer and one invoice, and returns helpers
 * to send it and to list the channels used since then.
 */
import { describe, expect, test } from 'vitest';
import type { SentDocument } from '#contract/documents/sending.ts';
import type { SmsHistory } from '#contract/documents/sms-history.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { definedCollections } from '#server/platform/store/collection.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { smsAccount } from '#server/sms-credits/sms-account.ts';

/**
 * The contact given here is stored on the customer, so a test decides which channels have
 * somewhere to send by passing an email, a phone or both.
 */
async function invoiceFor(contact: { email?: string; phone?: string }) {
  const company = await testCompany();
  const { api, context } = company;
  await api.post('/api/accounting/customers', { displayName: 'Juma Builders', ...contact });
  await api.post('/api/accounting/invoices', {
    customerName: 'Juma Builders',
    lines: [{ description: 'Cement', unitPrice: 18_000 }],
  });

  const documentId = documents.list(context)[0]?.invoiceId;
  // Messages already in the outbox are counted first, so that sentChannels leaves out anything the
  // setup itself sent.
  const before = context.outbox.messages().length;
  return {
    ...company,
    // Extras are spread last and can override the document type or id.
    send: (extras = {}) =>
      api.post<SentDocument>('/api/email/send-document', { documentType: 'invoice', documentId, ...extras }),
    sentChannels: () =>
      context.outbox
        .messages()
        .slice(before)
        .map(({ channel }) => channel),
  };
}

describe('sending a document', () => {
  test("uses the customer's own contact, debits the SMS and files it in the history", async () => {
    const { api, context, send, sentChannels } = await invoiceFor({
      email: 'juma@example.test',
      phone: '0712 345 678',
    });
    const credits = smsAccount.read(context).balance;

    // Email and SMS go out and WhatsApp is switched off, hence the count of 2.
    expect(await send({ notifyChannels: { whatsapp: false } })).toMatchObject({
      sentChannelCount: 2,
      recipientEmail: 'juma@example.test',
    });
    expect(sentChannels()).toEqual(['email', 'sms']);
    expect(smsAccount.read(context).balance).toBe(credits - 1);
    // The phone was typed with spaces, yet the history is found under the number without them.
    const { summary } = await api.get<SmsHistory>('/api/bulk-sms/recipients/0712345678/history');
    expect(summary).toMatchObject({ totalMessages: 1, delivered: 1 });
  });

  test('names it and what is owed in the language of whoever sends it', async () => {
    const { api, context } = await invoiceFor({ phone: '0712345678' });
    // The default object keeps the types simple when the list is empty; the pay call needs a real
    // invoice id.
    const [{ invoiceId, referenceNumber } = { invoiceId: '', referenceNumber: '' }] = documents.list(context);
    // Paying 8,000 of the 18,000 invoice leaves the 10,000 that the message must end with.
    await api.post(`/api/accounting/invoices/${invoiceId}/pay`, { paidAmount: 8000 });
    await api.post('/api/email/send-document?lang=sw', { documentType: 'invoice', documentId: invoiceId });
    const { text } = context.outbox.messages().findLast(({ channel }) => channel === 'sms') ?? {};
    expect(text).toContain(`hii hapa ankara ${referenceNumber} kutoka`);
    expect(text).toMatch(/Deni: TSh 10,000\.$/);
  });

  test('goes out once on WhatsApp for each send key', async () => {
    const { send, sentChannels } = await invoiceFor({ phone: '0712345678' });
    // The sends are awaited one after another, because a repeated key is recognised only once the
    // first send has recorded it. Three sends with two different keys give two messages.
    for (const sendKey of ['a', 'a', 'b']) await send({ sendKey, notifyChannels: { sms: false } });
    expect(sentChannels()).toEqual(['whatsapp', 'whatsapp']);
  });

  test.each([
    ['0712345678', 'out_of_sms_credits'],
    ['+254712345678', 'twilio_required'],
  ])('to %s reports each refused channel and still sends the rest', async (phone, error) => {
    const { context, send, sentChannels } = await invoiceFor({ email: 'juma@example.test', phone });
    // The balance is zero in both rows, so the second row also shows that a foreign number is
    // refused for its own reason before credits matter. Email fails because the sender asks for a
    // personal mailbox and has none, which leaves WhatsApp as the one channel sent.
    smsAccount.merge(context, { balance: 0 });

    expect((await send({ fromMode: 'me' })).channelResults).toEqual({
      email: { status: 'failed', error: 'personal_sender_not_connected' },
      sms: { status: 'failed', error },
      whatsapp: { status: 'sent' },
    });
    expect(sentChannels()).toEqual(['whatsapp']);
  });
});

test("a mailbox's password is sealed, kept when left empty, and its owner's alone", async () => {
  const company = await testCompany();
  const mailbox = {
    email: 'asha@duka.test',
    displayName: '',
    host: 'mail.duka.test',
    port: 465,
    secure: true,
    user: 'asha',
  };
  const connect = (pass: string) => company.api.put('/api/email/my-sender', { ...mailbox, pass });

  // The order of these calls matters: an empty password is refused while nothing is stored, and
  // accepted once one has been sealed.
  await expect(connect('')).rejects.toMatchObject({ error: 'password_required' });
  await connect('siri-kubwa');
  expect((await connect('')).sender).toEqual(mailbox);
  // Searches the contents of every defined collection, so the plain password may not turn up in
  // any of them.
  expect(JSON.stringify(definedCollections().map((collection) => collection.list(company.context)))).not.toContain(
    'siri-kubwa',
  );
  // A second member of the same company must not see the first one's mailbox.
  expect(await company.addMember({}).api.get('/api/email/my-sender')).toMatchObject({ sender: null });
});
