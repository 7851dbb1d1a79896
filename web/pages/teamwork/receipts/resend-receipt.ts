/*
 * Sends a task's receipt to the customer again, by email and by SMS, inside a progress dialog. The
 * dialog gets send as a callback, which reads the stored task, finds the invoice, gathers the
 * contacts and then tries the channels in turn. Each channel has its own result, so a missing
 * address or file does not hold back the SMS.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { documentFrom } from '#contract/accounting/served-document.ts';
import type { ChannelResult } from '#contract/documents/sending.ts';
import type { TaskAttachment } from '#contract/teamwork/task.ts';
import { lang } from '#core/language.ts';
import { escapeHtml } from '#core/outside-text/escape-html.ts';
import { companyData } from '#core/session/company-data.ts';
import { companyName } from '#core/session/session-store.ts';
import { channelResult, sendText } from '#documents/mail/person-messages.ts';
import { VexlaSendProgress } from '#documents/send-progress.ts';
import type { ChannelOutcome } from '#documents/send-progress/channel-outcome.ts';
import type { LocalTask } from '../tasks/local-task.ts';
import { readTask } from '../tasks/task-requests.ts';
import { documentNumberOf } from './fiscal-task.ts';

const messageGroup = 'fiscal-receipt';

/**
 * Marks a channel that was not tried, and why, as distinct from a request that was made and
 * failed.
 */
const notSent = (error: string): ChannelResult => ({ status: 'skipped', error });

async function findInvoice(
  { title }: LocalTask,
  invoiceId: string | undefined,
): Promise<AccountingDocument | undefined> {
  // The id is tried first. A missing id or a failed read falls through to the invoice number in
  // the title.
  const read = invoiceId
    ? await companyData.call('GET /accounting/invoices/:invoiceId', { params: { invoiceId } })
    : undefined;
  // The answer may wrap the invoice in an object or be the invoice itself.
  if (read?.ok) return documentFrom('invoice' in read.data ? read.data.invoice : read.data);
  // A title such as 'Receipt INV-2024-0012' gives 'INV-2024-0012'. Without such a number no search
  // is made and the result is undefined.
  const reference = /INV-\d{4}-\d+/u.exec(title)?.[0];
  const query = { documentType: 'invoice', search: reference, includeLines: 0 } as const;
  const listed = reference ? await companyData.rows('GET /accounting/invoices', 'invoices?', { query }) : undefined;
  // Only an equal reference counts: when INV-2024-12 is sought, a listed INV-2024-123 is passed
  // over.
  return listed?.ok
    ? listed.data.map(documentFrom).find(({ referenceNumber }) => referenceNumber === reference)
    : undefined;
}

/** An invoice need not repeat the contacts that its customer's record holds. */
async function contactsOf({ customerId, customerEmail, customerPhone }: AccountingDocument) {
  // The customer list is fetched only when the invoice lacks an email or a phone. Each gap is
  // filled separately, and the invoice's own value wins.
  const book =
    customerEmail && customerPhone ? undefined : await companyData.rows('GET /accounting/customers', 'customers?');
  const customer = book?.ok ? book.data.find((one) => one.customerId === customerId) : undefined;
  return { email: customerEmail || customer?.email, phone: customerPhone || customer?.phone };
}

/**
 * Address and file are checked before any request, so lacking either ends as skipped with its
 * reason.
 */
async function sendEmail(to: string | undefined, invoice: AccountingDocument, text: string, receipt?: TaskAttachment) {
  if (!to) return notSent(lang('No email address on file', 'Hakuna barua pepe'));
  if (!receipt) return notSent(lang('The receipt PDF was not found', 'PDF ya risiti haikupatikana'));
  // The text holds a company name and an invoice reference, so it is escaped before it goes into
  // HTML; an ampersand or angle bracket would otherwise be read as markup.
  const letter = {
    toEmails: [to],
    recipientName: invoice.customerName,
    subject: `Fiscal receipt for ${invoice.referenceNumber}`,
    bodyHtml: `<p>${escapeHtml(text)}</p>`,
    attachments: [{ filename: receipt.filename, contentBase64: receipt.fileData }],
    messageGroup,
  };
  return channelResult(await companyData.call('POST /email/send-message', { body: letter }));
}

async function send(task: LocalTask): Promise<ChannelOutcome> {
  const read = await readTask(task.id);
  // A failed read does not stop the sending: the local task may still lead to the invoice. The
  // email is then skipped for want of a file, while the SMS can go without a code.
  const stored = read.ok ? read.data : undefined;
  const invoice = await findInvoice(task, task.sourceEntityId || stored?.sourceEntityId);
  if (!invoice) {
    const error = lang('The invoice could not be read', 'Ankara haikusomeka');
    return { channels: { email: notSent(error), sms: notSent(error) }, error };
  }
  // Takes the first attachment that carries file content, as an entry without it could not be
  // attached to the email.
  const receipt = stored?.attachments?.find(({ fileData }) => fileData);
  const code = receipt?.verificationCode ? ` Verification code: ${receipt.verificationCode}.` : '';
  const text = `${companyName()} has issued your TRA receipt for ${invoice.referenceNumber}.${code}`;
  const { email, phone } = await contactsOf(invoice);
  const channels = {
    email: await sendEmail(email, invoice, text, receipt),
    sms: phone
      ? channelResult(await sendText('sms', phone, text, messageGroup))
      : notSent(lang('No phone number on file', 'Hakuna namba ya simu')),
  };
  return { channels, error: null };
}

export function resendFiscalReceipt(task: LocalTask) {
  return VexlaSendProgress.open({
    title: `${lang('Fiscal receipt', 'Risiti ya kodi')} ${documentNumberOf(task)}`.trim(),
    subtitle: lang('Email with the TRA PDF, and an SMS', 'Barua pepe yenye PDF ya TRA, na SMS'),
    channels: ['email', 'sms'],
    send: () => send(task),
  });
}
