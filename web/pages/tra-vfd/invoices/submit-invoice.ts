import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { api, isNetworkFailure, failureText } from '#core/request.ts';
import { runRequest } from '#ui/run-request.ts';
import { toast } from '#ui/toast.tsx';
import { fiscalRecords, reasonOf, receiptPath, refusedAs } from '../fiscal-data.ts';

export function prepareInvoice({ invoiceId }: AccountingDocument) {
  return runRequest({
    request: () =>
      api.post<{ prepared: boolean }>(`/payments/invoices/${encodeURIComponent(invoiceId)}/fiscalization/prepare`),
    success: ({ prepared }) =>
      prepared
        ? lang('Receipt prepared. Submit it to TRA.', 'Risiti imeandaliwa. Iwasilishe TRA.')
        : lang(
            'No device is connected, so a task was raised to add the receipt by hand.',
            'Hakuna kifaa kilichounganishwa, hivyo kazi imeundwa ya kuongeza risiti kwa mkono.',
          ),
    reload: fiscalRecords,
  });
}

export async function submitInvoiceToTRA({ invoiceId, fiscalReceiptRecordId }: AccountingDocument): Promise<void> {
  if (!fiscalReceiptRecordId) {
    return toast(lang('No prepared receipt found for this invoice', 'Ankara hii haina risiti iliyoandaliwa'), 'error');
  }
  const refusal = refusedAs(
    lang('TRA submission failed: ', 'Kuwasilisha TRA kumeshindwa: '),
    lang('TRA submission failed', 'Kuwasilisha TRA kumeshindwa'),
  );
  toast(lang('Submitting to TRA...', 'Inawasilisha TRA...'), 'info');
  const filed = await api.post(receiptPath(fiscalReceiptRecordId, '/submit'));
  if (!filed.ok && isNetworkFailure(filed)) return toast(failureText(filed, refusal), 'error');
  // A voided invoice has nothing left to file, so it must not count as failed.
  if (!filed.ok && filed.data.error === 'tra_vfd_invoice_withdrawn') {
    fiscalRecords.invalidate();
    return toast(failureText(filed, refusal), 'error');
  }

  const outcome = filed.ok
    ? { fiscalizationStatus: 'submitted', fiscalReceiptNumber: fiscalReceiptRecordId }
    : { fiscalizationStatus: 'failed' };
  const written = await api.put(`/accounting/invoices/${encodeURIComponent(invoiceId)}`, outcome);
  fiscalRecords.invalidate();

  if (!filed.ok) return toast(failureText(filed, refusal), 'error');
  if (written.ok) return toast(lang('Invoice submitted to TRA successfully', 'Ankara imewasilishwa TRA'));
  const notWritten = lang(
    'The receipt was filed with TRA, but the invoice could not be updated: ',
    'Risiti imewasilishwa TRA, lakini ankara haikusasishwa: ',
  );
  toast(notWritten + reasonOf(written), 'error');
}
