/*
 * Opens or saves the receipt that belongs to an invoice. A completed record leads to the official
 * PDF, or to the verification details when the PDF cannot be fetched. Without such a record the
 * file comes from the invoice's capture tasks. The wish to view or save is handed down the whole
 * way.
 */
import type { FiscalReceipt } from '#contract/fiscal/receipt.ts';
import { lang } from '#core/language.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { readCaptureTasks, readReceipts } from '../fiscal-data.ts';
import { showVerificationDetails } from './receipt-detail.tsx';
import { fetchOfficialPdf, type FileUse, handOver, openAttachment } from './receipt-files.ts';
import { recordStatus, type RowInvoice } from './receipt-rows.ts';

async function openOfficialPdf(record: FiscalReceipt, use: FileUse): Promise<void> {
  toast(lang('Fetching official TRA receipt…', 'Inaleta risiti rasmi ya TRA…'), 'info');
  const pdf = await fetchOfficialPdf(record);
  // The two outcomes differ in what they tell: a save confirms success and explains failure, while
  // other uses let the opened file or dialog speak for itself.
  if (pdf.ok) {
    await handOver(pdf.data, `${record.receiptNumber || 'tra-receipt'}.pdf`, use);
    if (use === 'save') toast(lang('Receipt downloaded', 'Risiti imepakuliwa'));
    return;
  }
  const notReady = lang(
    'Receipt PDF not ready yet — showing verification details',
    'PDF ya risiti bado haiko tayari — inaonyesha maelezo ya uthibitisho',
  );
  if (use === 'save') toast(notReady, 'error');
  void showVerificationDetails(record);
}

async function openCapturedFile(invoiceId: string, use: FileUse): Promise<void> {
  const tasks = await readCaptureTasks({ sourceEntityId: invoiceId });
  if (!tasks.ok) return toast(lang('Failed to fetch receipt', 'Imeshindwa kuleta risiti'), 'error');
  // Takes the first attachment that has file data, across all the tasks. Tasks without attachments
  // count as empty lists.
  const attachment = tasks.data.flatMap(({ attachments = [] }) => attachments).find(({ fileData }) => fileData);
  if (attachment) await openAttachment(attachment, use);
  else toast(lang('No receipt attachment found for this invoice', 'Ankara hii haina risiti iliyoambatishwa'), 'error');
}

/** The authority's PDF when the invoice has a filed record, else the file that a person attached to its task. */
export async function openInvoiceReceipt(invoice: RowInvoice, use: FileUse): Promise<void> {
  const { referenceNumber, invoiceId } = invoice;
  // Missing values are removed, or a completed record without a receipt number would match an
  // invoice without a reference.
  const filedUnder = [referenceNumber, invoiceId].filter(Boolean);
  const records = await readReceipts({ receiptNumber: referenceNumber, invoiceId });
  // A failed read gives false here, so the attached file is tried instead of showing an error.
  const filed =
    records.ok &&
    records.data.find((record) => recordStatus(record) === 'completed' && filedUnder.includes(record.receiptNumber));
  await (filed ? openOfficialPdf(filed, use) : openCapturedFile(invoice.invoiceId, use));
}
