/*
 * Handles the fiscal receipts that a person has to obtain by hand, using one teamwork task per
 * invoice. raiseCaptureTask opens or refreshes the task when filing is not possible or has failed,
 * and closeCaptureTask ends it. fetchPortalReceipt builds an attachment from a verification code
 * but does not save it. Once a receipt is attached, recordCapturedReceipt updates the receipt
 * record and the invoice, then sends the receipt to the customer. Tasks are found by source module
 * and invoice id, so both must be set on every task raised here.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { inBoth } from '#contract/both-languages.ts';
import type { Channel } from '#contract/documents/sending.ts';
import { CAPTURE_MODULE, receiptMessageKey, receiptTime } from '#contract/fiscal/capture.ts';
import type { TrackedMessage } from '#contract/notifications/tracking-requests.ts';
import { isReachablePhone } from '#contract/phone-number.ts';
import { isOpenTask } from '#contract/teamwork/task-state.ts';
import type { TaskAttachment, TeamworkTask } from '#contract/teamwork/task.ts';
import type { Words } from '#contract/wording.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { customers } from '#server/accounting/parties/party-books.ts';
import { dispatchMessage } from '#server/messaging/sent-messages.ts';
import { trackedMessages } from '#server/notifications/tracking-area.ts';
import { portalReceiptPdf } from '#server/outside/fiscal-device.ts';
import type { OutboxMessage } from '#server/outside/outbox.ts';
import { companyOf } from '#server/platform/company/members.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { storeFile } from '#server/platform/files.ts';
import { say } from '#server/platform/language.ts';
import { refuse } from '#server/platform/refuse.ts';
import { tasks } from '#server/teamwork/tasks.ts';
import { markFiled, markInvoice, payloadOf, prepareReceipt, receipts } from './receipts.ts';
import { soldPart } from './sold-part.ts';

/**
 * Latin-1 turns each byte into one character, so binary content cannot upset the comparison. A
 * buffer shorter than five bytes simply gives false.
 */
export const isPdf = (bytes: Buffer) => bytes.toString('latin1', 0, 5) === '%PDF-';

/**
 * Closed tasks are passed over, so an invoice that fails again after its task was closed gets a
 * new one.
 */
function openTaskOf(context: TenantContext, invoiceId: string): TeamworkTask | undefined {
  return tasks.list(context, { sourceModule: CAPTURE_MODULE, sourceEntityId: invoiceId }).find(isOpenTask);
}

/** An invoice has at most one open task, which tells the latest reason. */
export function raiseCaptureTask(
  context: TenantContext,
  invoice: AccountingDocument,
  status: 'pending' | 'failed',
  reason: string,
): void {
  const { invoiceId, referenceNumber, customerName, currencyCode, branchId } = invoice;
  // The task names the total of the sold part, which can differ from the invoice's own total.
  const { totalAmount } = soldPart(context, invoice);
  const details = {
    title: inBoth([`Issue fiscal receipt for ${referenceNumber}`, `Toa risiti ya TRA ya ${referenceNumber}`]),
    description: inBoth([
      `Sale (${currencyCode} ${totalAmount.toLocaleString('en-US')}) to ${customerName}. ${reason}`,
      `Mauzo (${currencyCode} ${totalAmount.toLocaleString('en-US')}) kwa ${customerName}. ${reason}`,
    ]),
    status,
  };
  // An open task gets a new title, description and status only. Whoever it was assigned to keeps
  // it, and its priority stays as it was.
  const open = openTaskOf(context, invoiceId);
  if (open) {
    tasks.update(context, open.taskId, details);
    return;
  }
  const source = { sourceModule: CAPTURE_MODULE, sourceEntityId: invoiceId, branchId };
  tasks.insert(context, { ...details, ...source, assignedToUserId: '', priority: 'high' });
}

/**
 * Does nothing when the invoice has no open task, so callers need not check first. The id may be
 * undefined because a receipt can exist without an invoice.
 */
export function closeCaptureTask(
  context: TenantContext,
  invoiceId: string | undefined,
  status: 'completed' | 'cancelled',
): void {
  const open = invoiceId && openTaskOf(context, invoiceId);
  if (open) tasks.update(context, open.taskId, { status, completedAt: new Date().toISOString() });
}

/**
 * Refuses with 400 when the code or time is missing or malformed, and with 404 when no receipt can
 * match. The caller has to attach the result to the task.
 */
export function fetchPortalReceipt(
  context: TenantContext,
  task: TeamworkTask,
  { verificationCode, time }: { verificationCode: string; time: string },
): TaskAttachment {
  if (!verificationCode || !receiptTime(time)) {
    refuse(400, 'verification_code_and_time_required', [
      'Give the verification code and the time.',
      'Weka namba ya uthibitisho na muda.',
    ]);
  }
  // Uses find, not get, so that a missing invoice gives the same portal answer as a code that does
  // not match.
  const invoice = documents.find(context, task.sourceEntityId);
  // The code must be 6 to 20 capital letters or digits: AB12CD passes, while ab12cd and AB-12CD do
  // not.
  if (!invoice || !/^[A-Z0-9]{6,20}$/.test(verificationCode)) {
    const words: Words = [
      inBoth(['The portal knows no such receipt', 'Tovuti ya TRA haina risiti hiyo']),
      'Tovuti ya TRA haina risiti hiyo',
    ];
    refuse(404, 'tra_receipt_fetch_failed', words, { detail: say(words) });
  }
  const pdf = portalReceiptPdf(companyOf(context).displayName, verificationCode, payloadOf(context, invoice));
  return {
    filename: `tra-receipt-${verificationCode}.pdf`,
    contentType: 'application/pdf',
    fileData: pdf.toString('base64'),
    verificationCode,
  };
}

/**
 * Leaves a tracking record for each outcome, including messages that were never sent, so that a
 * person can see why a customer got nothing. Without a phone number only SMS is recorded as
 * skipped; with an unusable one both SMS and WhatsApp are recorded as failed.
 */
function sendToCustomer(
  context: TenantContext,
  taskId: string,
  invoice: AccountingDocument,
  receipt: TaskAttachment,
): void {
  const customer = customers.find(context, invoice.customerId);
  // Contact details on the invoice win over those in the customer's record. An empty value on the
  // invoice also falls through to the customer.
  const email = invoice.customerEmail || customer?.email;
  const phone = invoice.customerPhone || customer?.phone;
  const subject = inBoth([
    `Fiscal receipt for ${invoice.referenceNumber}`,
    `Risiti ya TRA ya ${invoice.referenceNumber}`,
  ]);
  // Starts with a space because it is joined straight onto the end of the sentence below. Without
  // a code the message just ends there.
  const code = receipt.verificationCode
    ? inBoth([
        ` Verification code: ${receipt.verificationCode}.`,
        ` Namba ya uthibitisho: ${receipt.verificationCode}.`,
      ])
    : '';
  const text = inBoth([
    `${companyOf(context).displayName} has issued your TRA receipt for ${invoice.referenceNumber}.${code}`,
    `${companyOf(context).displayName} imetoa risiti yako ya TRA ya ${invoice.referenceNumber}.${code}`,
  ]);
  const attachments = [receipt.filename];

  // All channels share this one key, which ties their tracking records back to the task.
  const messageKey = receiptMessageKey(taskId);
  const track = (channel: Channel, outcome: TrackedMessage) =>
    trackedMessages.insert(context, { messageKey, channel, ...outcome });
  // Tracks after dispatching, so a dispatch that throws is not recorded as sent.
  const send = (message: OutboxMessage) => {
    dispatchMessage(context, message);
    track(message.channel, { status: 'sent' });
  };

  if (email) send({ channel: 'email', to: email, subject, text, attachments });
  else
    track('email', {
      status: 'skipped',
      failureMessage: inBoth(['No email address on file', 'Hakuna barua pepe kwenye kumbukumbu']),
    });
  if (!phone)
    return void track('sms', {
      status: 'skipped',
      failureMessage: inBoth(['No phone number on file', 'Hakuna namba ya simu kwenye kumbukumbu']),
    });
  if (!isReachablePhone(phone)) {
    const failureMessage = inBoth(['The phone number is not valid', 'Namba ya simu si sahihi']);
    for (const channel of ['sms', 'whatsapp'] as const) track(channel, { status: 'failed', failureMessage });
    return;
  }
  send({ channel: 'sms', to: phone, text });
  send({ channel: 'whatsapp', to: phone, text, attachments });
}

/** Records the receipt attached last against the task's invoice, and sends it to the customer. */
export function recordCapturedReceipt(context: TenantContext, task: TeamworkTask): void {
  // Takes the first entry as the latest receipt, so new attachments must go to the front of the
  // list.
  const attachment =
    task.attachments?.[0] ??
    refuse(409, 'efd_task_requires_attachment', ['Attach a receipt first.', 'Ambatisha risiti kwanza.']);
  const invoice = documents.get(context, task.sourceEntityId ?? '');
  // Both branches below need this record: a PDF is filed on it, and for a photo it is removed
  // again.
  const receipt = prepareReceipt(context, invoice);
  const bytes = Buffer.from(attachment.fileData, 'base64');

  if (isPdf(bytes)) {
    const { fileName } = storeFile(context, { name: attachment.filename, bytes });
    // fileReceipt sets the sandbox mark when it sends to a device. A receipt captured by a person
    // did not come that way, so the mark is cleared.
    receipts.update(context, receipt.receiptRecordId, { pdfFileName: fileName, sandbox: undefined });
    markFiled(context, receipt, attachment.verificationCode);
  } else {
    // A photo cannot be a record's PDF, so the task alone stands for this receipt.
    receipts.remove(context, receipt.receiptRecordId);
    // The submitted status makes isFiscalised true, which keeps runProcessor from preparing this
    // invoice again. The record id is cleared because that record has just been removed.
    markInvoice(context, invoice.invoiceId, { fiscalizationStatus: 'submitted', fiscalReceiptRecordId: undefined });
  }
  // Comes last, so the customer is told only after the receipt and invoice have been updated.
  sendToCustomer(context, task.taskId, invoice, attachment);
}
