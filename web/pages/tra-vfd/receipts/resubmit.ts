/*
 * Sends receipts back for filing and tells the user how that went. Retrying and submitting one
 * record are the same request, which sets its status to pending, and differ only in their words.
 * Reconciling asks how the vendor sees a record, and retryAllFailed sends many ids in one request.
 * tellRun words the result of a whole run and is shared with the general sync.
 */
import type { FilingRun } from '#contract/fiscal/fiscal-requests.ts';
import type { FiscalReceipt } from '#contract/fiscal/receipt.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { saveOnce } from '#core/saves/save.ts';
import { companyData } from '#core/session/company-data.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { refusedAs } from '../fiscal-data.ts';
import { receiptParams } from './receipt-rows.ts';

/**
 * Kept in lower case because reconcileReceipt lowers the vendor's status before it is looked up,
 * so "Submitted" is found as "submitted".
 */
const FILED_AT_VENDOR = new Set(['', 'submitted', 'success', 'completed', 'confirmed']);

/**
 * A function and not a constant, so that the words are chosen when a retry runs and not when the
 * module loads. The single and the bulk retry share it.
 */
const retryFailed = () => refusedAs(lang('Retry failed: ', 'Imeshindwa kujaribu tena: '));

/**
 * Success means that the record was marked as pending, not that it was filed, which is why the
 * messages of both callers speak of a queue.
 */
function queueReceipt(record: FiscalReceipt) {
  return companyData.call('PUT /tra-vfd/receipts/:receiptRecordId', {
    params: receiptParams(record),
    body: { submissionStatus: 'pending' },
    bare: true,
  });
}

export function retryReceipt(record: FiscalReceipt) {
  toast(lang('Retrying receipt submission...', 'Inajaribu tena kuwasilisha risiti...'), 'info');
  return runRequest({
    request: () => queueReceipt(record),
    success: lang('Receipt queued for resubmission', 'Risiti imewekwa foleni kuwasilishwa tena'),
    failure: retryFailed(),
  });
}

export function submitReceipt(record: FiscalReceipt) {
  toast(lang('Submitting receipt to TRA...', 'Inawasilisha risiti TRA...'), 'info');
  return runRequest({
    request: () => queueReceipt(record),
    success: lang('Receipt queued for TRA submission', 'Risiti imewekwa foleni kuwasilishwa TRA'),
    failure: refusedAs(lang('Submission failed: ', 'Imeshindwa kuwasilisha: ')),
  });
}

/**
 * Expects a status in lower case. One that is neither filed nor pending is shown to the user as it
 * came: "rejected" gives "The vendor has not filed this receipt (rejected)."
 */
function tellVendorStatus(status: string): void {
  if (FILED_AT_VENDOR.has(status)) {
    toast(lang('Receipt confirmed as filed with TRA.', 'Imethibitishwa kuwa risiti imewasilishwa TRA.'));
  } else if (status === 'pending') {
    toast(
      lang(
        'Still queued at the vendor — check again shortly.',
        'Bado iko foleni kwa mtoa huduma — angalia tena baadaye.',
      ),
      'info',
    );
  } else {
    toast(
      lang(`The vendor has not filed this receipt (${status}).`, `Mtoa huduma hajawasilisha risiti hii (${status}).`),
      'error',
    );
  }
}

export async function reconcileReceipt(record: FiscalReceipt): Promise<void> {
  toast(lang('Checking with the fiscal vendor...', 'Inamuuliza mtoa huduma wa VFD...'), 'info');
  const params = receiptParams(record);
  const result = await companyData.call('POST /tra-vfd/receipts/:receiptRecordId/reconcile', { params });
  if (result.ok) {
    tellVendorStatus(result.data.providerStatus?.toLowerCase() ?? '');
  } else if (result.data.error === 'tra_vfd_receipt_already_confirmed') {
    // The server refused, yet the receipt is already in the state the user hoped for, so this is
    // told as information and not as an error.
    toast(lang('This receipt is already confirmed.', 'Risiti hii imeshathibitishwa.'), 'info');
  } else {
    toast(failureText(result, refusedAs(lang('Status check failed: ', 'Imeshindwa kuangalia hali: '))), 'error');
  }
}

/** A run in which some receipts were refused is not announced as a plain success. */
export function tellRun(message: string, { failed }: FilingRun): void {
  // With a count of 2 the message gains "; 2 failed" and becomes a warning. A count of 0, or none
  // at all, leaves it as it was.
  if (failed) toast(message + lang(`; ${failed} failed`, `; ${failed} zimeshindwa`), 'warning');
  else toast(message);
}

export async function retryAllFailed(receiptIds: string[]): Promise<void> {
  // Counts the ids handed over, not the receipts that went through; tellRun adds how many of them
  // failed.
  const sent = receiptIds.length;
  // Stops before any request, as there is nothing to send.
  if (sent === 0) return toast(lang('No receipts in retry queue', 'Hakuna risiti za kujaribu tena'), 'info');
  toast(lang(`Retrying ${sent} failed receipt(s)...`, `Inajaribu tena risiti ${sent}...`), 'info');
  const result = await saveOnce(() => companyData.call('POST /tra-vfd/retry-queue', { body: { receiptIds } }));
  if (!result.ok) return toast(failureText(result, retryFailed()), 'error');
  tellRun(lang(`Retry submitted for ${sent} receipt(s)`, `Risiti ${sent} zimetumwa tena`), result.data);
}
