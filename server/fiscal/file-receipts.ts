import { isInForce, isWhollyCredited } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { inBoth } from '#contract/both-languages.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { type FilingOutcome, sendToDevice } from '#server/outside/fiscal-device.ts';
import { listInView, portionsInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { gather } from '#server/platform/long-list.ts';
import { takingTurns } from '#server/platform/turns.ts';
import { closeCaptureTask, raiseCaptureTask } from './capture-tasks.ts';
import { readyDevice } from './devices.ts';
import { markFiled, markInvoice, payloadOf, prepareReceipt, receipts, type StoredReceipt } from './receipts.ts';
import { soldPart } from './sold-part.ts';

const NO_DEVICE = {
  error: 'tra_vfd_no_device',
  message: ['No fiscal device is connected.', 'Hakuna kifaa cha VFD kilichounganishwa.'],
  mayPass: false,
} as const;
const WITHDRAWN = {
  error: 'tra_vfd_invoice_withdrawn',
  message: [
    'The invoice was voided, deleted or credited in full.',
    'Ankara ilibatilishwa, ilifutwa au ilipunguzwa yote.',
  ],
  mayPass: false,
} as const;

/** Whether it has anything that was sold and not taken back. */
export const isSold = (context: TenantContext, invoice: AccountingDocument) =>
  isInForce(invoice) && !isWhollyCredited(invoice) && soldPart(context, invoice).lines.length > 0;

export function confirmFiled(context: TenantContext, receipt: StoredReceipt, verificationCode: string): void {
  markFiled(context, receipt, verificationCode);
  closeCaptureTask(context, receipt.invoiceId, 'completed');
}

/** Sends a receipt to the device and records how that went. One that is filed already is not sent again. */
export function fileReceipt(context: TenantContext, receipt: StoredReceipt): FilingOutcome {
  const { receiptRecordId, invoiceId } = receipt;
  if (receipt.submissionStatus === 'submitted') return { verificationCode: receipt.verificationCode ?? '' };

  const invoice = documents.find(context, invoiceId);
  if (invoiceId && !(invoice && isSold(context, invoice))) {
    receipts.remove(context, receiptRecordId);
    markInvoice(context, invoiceId, { fiscalizationStatus: undefined, fiscalReceiptRecordId: undefined });
    closeCaptureTask(context, invoiceId, 'cancelled');
    return WITHDRAWN;
  }

  // The invoice may have been corrected since the last attempt.
  const requestPayload = invoice ? payloadOf(context, invoice) : receipt.requestPayload;
  const device = readyDevice(context, receipt.profileId);
  const outcome = device ? sendToDevice(device, { ...receipt, requestPayload }) : NO_DEVICE;
  const sent = receipts.update(context, receiptRecordId, {
    requestPayload,
    receiptNumber: invoice?.referenceNumber || receipt.receiptNumber,
    profileId: device?.profileId,
    attempts: receipt.attempts + 1,
    sandbox: true,
  });

  if ('verificationCode' in outcome) {
    confirmFiled(context, sent, outcome.verificationCode);
  } else {
    receipts.update(context, receiptRecordId, { submissionStatus: 'failed', lastError: inBoth(outcome.message) });
    markInvoice(context, invoiceId, { fiscalizationStatus: 'failed' });
    if (invoice) raiseCaptureTask(context, invoice, 'failed', inBoth(outcome.message));
  }
  return outcome;
}

export const isFiscalised = (invoice: AccountingDocument) =>
  invoice.fiscalizationStatus === 'submitted' || Boolean(invoice.fiscalReceiptNumber);

/** Prepares the invoice's receipt, or asks a person for it when there is no device to file with. */
export function prepareInvoice(context: TenantContext, invoice: AccountingDocument): { prepared: boolean } {
  const prepared = Boolean(readyDevice(context));
  if (prepared) prepareReceipt(context, invoice);
  else raiseCaptureTask(context, invoice, 'pending', inBoth(NO_DEVICE.message));
  return { prepared };
}

export function fileEach(context: TenantContext, queue: readonly StoredReceipt[]) {
  const failed = queue.map((receipt) => fileReceipt(context, receipt)).filter((outcome) => 'error' in outcome);
  return { processed: queue.length, failed: failed.length };
}

/** The debts of earlier books had their receipts there. A person can still file one. */
const lacksReceipt = (invoice: AccountingDocument) => !isFiscalised(invoice) && !invoice.isImported;

export const isToBeFiled = (context: TenantContext, invoice: AccountingDocument) =>
  lacksReceipt(invoice) && isSold(context, invoice);

/** Prepares every paid invoice that has no receipt, then files all that is waiting. */
export async function runProcessor(context: MemberContext) {
  const turn = takingTurns();
  const othersTurn = async () => {
    await turn();
    await context.db.whenFree();
  };
  const { portions } = portionsInView(context, documents, { documentType: 'invoice', status: 'paid' }, {});
  const unfiled = await gather(portions(), (some) => some.filter(lacksReceipt));
  for (const { invoiceId } of unfiled) {
    // The list may show less of an invoice than its receipt must say, and it may have changed since.
    const invoice = documents.find(context, invoiceId);
    if (invoice && isToBeFiled(context, invoice)) context.db.transaction(() => prepareInvoice(context, invoice));
    // oxlint-disable-next-line no-await-in-loop -- one after the other
    await othersTurn();
  }

  const run = { processed: 0, failed: 0 };
  for (const { receiptRecordId } of listInView(context, receipts, { submissionStatus: 'pending' })) {
    const waiting = receipts.findBy(context, { receiptRecordId, submissionStatus: 'pending' });
    const { processed, failed } = context.db.transaction(() => fileEach(context, waiting ? [waiting] : []));
    run.processed += processed;
    run.failed += failed;
    // oxlint-disable-next-line no-await-in-loop -- one after the other
    await othersTurn();
  }
  return run;
}
