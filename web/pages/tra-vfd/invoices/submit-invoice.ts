/*
 * Takes an invoice through the two steps of fiscalization. Preparing asks the server for a receipt
 * record, or learns that a task was raised instead. Submitting needs the record id that the
 * invoice carries, files that record with TRA and then writes the outcome back to the invoice.
 * Both steps tell the user how they ended, and the submission does so with toasts alone, as its
 * promise carries no value.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { announceChanges, writeInBulk } from '#core/requests/changes.ts';
import { failureText, isNetworkFailure } from '#core/requests/request.ts';
import { saveOnce } from '#core/saves/save.ts';
import { companyData } from '#core/session/company-data.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { reasonOf, refusedAs } from '../fiscal-data.ts';

export function prepareInvoice(invoice: AccountingDocument) {
  return runRequest({
    request: () =>
      companyData.call('POST /payments/invoices/:invoiceId/fiscalization/prepare', {
        params: { invoiceId: invoice.invoiceId },
        bare: true,
      }),
    success: ({ prepared }) =>
      prepared
        ? lang('Receipt prepared. Submit it to TRA.', 'Risiti imeandaliwa. Iwasilishe TRA.')
        : lang(
            'No device is connected, so a task was raised to add the receipt by hand.',
            'Hakuna kifaa kilichounganishwa, hivyo kazi imeundwa ya kuongeza risiti kwa mkono.',
          ),
  });
}

async function submitPrepared({ invoiceId, fiscalReceiptRecordId }: AccountingDocument): Promise<void> {
  // The id is read from the invoice object as passed in, so one that was loaded before its receipt
  // was prepared stops here and nothing is sent.
  if (!fiscalReceiptRecordId) {
    return toast(lang('No prepared receipt found for this invoice', 'Ankara hii haina risiti iliyoandaliwa'), 'error');
  }
  const refusal = refusedAs(
    lang('TRA submission failed: ', 'Imeshindwa kuwasilisha TRA: '),
    lang('TRA submission failed', 'Imeshindwa kuwasilisha TRA'),
  );
  toast(lang('Submitting to TRA...', 'Inawasilisha TRA...'), 'info');
  const filed = await saveOnce(() =>
    companyData.call('POST /tra-vfd/receipts/:receiptRecordId/submit', {
      params: { receiptRecordId: fiscalReceiptRecordId },
      bare: true,
    }),
  );
  // After a network failure nobody knows whether TRA got the receipt, so the invoice keeps its
  // status instead of being marked failed.
  if (!filed.ok && isNetworkFailure(filed)) return toast(failureText(filed, refusal), 'error');
  // A voided invoice has nothing left to file, so it must not count as failed.
  if (!filed.ok && filed.data.error === 'tra_vfd_invoice_withdrawn') {
    // This path returns before the invoice write below, so the change to the fiscal data is
    // announced here.
    announceChanges('/tra-vfd');
    return toast(failureText(filed, refusal), 'error');
  }

  // Runs for a filed receipt and for a refused one. A reply without a verification code stores the
  // record id as the receipt number, so the number is not left empty.
  const written = await companyData.call('PUT /accounting/invoices/:invoiceId', {
    params: { invoiceId },
    body: filed.ok
      ? { fiscalizationStatus: 'submitted', fiscalReceiptNumber: filed.data.verificationCode || fiscalReceiptRecordId }
      : { fiscalizationStatus: 'failed' },
    bare: true,
  });

  // The refusal is what the user hears of, whether or not the failed status could be written.
  if (!filed.ok) return toast(failureText(filed, refusal), 'error');
  if (written.ok) return toast(lang('Invoice submitted to TRA successfully', 'Ankara imewasilishwa TRA'));
  // The filing has succeeded by now, so the message keeps it apart from the invoice write that did
  // not.
  const notWritten = lang(
    'The receipt was filed with TRA, but the invoice could not be updated: ',
    'Risiti imewasilishwa TRA, lakini ankara haikusasishwa: ',
  );
  toast(notWritten + reasonOf(written), 'error');
}

export function submitInvoiceToTRA(invoice: AccountingDocument): Promise<void> {
  return writeInBulk(() => submitPrepared(invoice));
}
