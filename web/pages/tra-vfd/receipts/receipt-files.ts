/*
 * Carries receipt PDFs between the server and the user's device. Files held by a capture task
 * arrive as base64, are rebuilt as a Blob and end in handOver, which shows or saves them. The
 * official PDF is fetched for one fiscal record and goes straight to saving. An upload runs the
 * other way: the chosen file is checked, read as base64 and posted against its record.
 */
import type { FiscalReceipt } from '#contract/fiscal/receipt.ts';
import type { TaskAttachment } from '#contract/teamwork/task.ts';
import { base64ToBytes, blobToBase64 } from '#core/files/base64.ts';
import { openUploadedFile } from '#core/files/open-uploaded-file.ts';
import { saveFile } from '#core/files/save-file.ts';
import { lang } from '#core/language.ts';
import { type Failure, isNetworkFailure, type Result } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { reasonOf } from '../fiscal-data.ts';
import { type CaptureTask, receiptParams, recordId } from './receipt-rows.ts';

export type FileUse = 'view' | 'save';

/**
 * Either sign is enough: a type that contains "pdf", or a name that ends in .pdf in upper or lower
 * case. So "SCAN.PDF" passes even when the browser gives it no type.
 */
const isPdfFile = (type: string | undefined, name: string) => Boolean(type?.includes('pdf')) || /\.pdf$/i.test(name);

/** Whatever its uploader called it, a file is shown only when it is truly a PDF or a picture. */
export async function handOver(file: Blob, name: string, use: FileUse): Promise<void> {
  await (use === 'view' ? openUploadedFile(file, name) : saveFile(file, name));
}

export function openAttachment({ fileData, contentType, filename }: TaskAttachment, use: FileUse): Promise<void> {
  // An attachment that states no type is taken for a PDF.
  const file = new Blob([base64ToBytes(fileData)], { type: contentType || 'application/pdf' });
  return handOver(file, filename || 'fiscal-receipt.pdf', use);
}

/** A list may hold the names of the files alone. */
async function filesOf({ taskId, attachments = [] }: CaptureTask): Promise<TaskAttachment[]> {
  // One entry without its data is enough to load the whole task again. An empty list passes this
  // test too, so a task without attachments costs no request.
  if (attachments.every(({ fileData }) => fileData)) return attachments;
  const reply = await companyData.call('GET /teamwork/tasks/:taskId', { params: { taskId } });
  // A failed load ends as an empty list, so openTaskReceipt then tells the user that no PDF was
  // found.
  if (!reply.ok) return [];
  // The reply is either the task itself or an object that holds it under `task`.
  return ('task' in reply.data ? reply.data.task : reply.data).attachments ?? [];
}

export async function openTaskReceipt(task: CaptureTask, use: FileUse): Promise<void> {
  const attachments = await filesOf(task);
  // An entry that has a name but no data is passed over, since openAttachment would have nothing
  // to decode.
  const pdf = attachments.find(({ fileData, contentType, filename }) => fileData && isPdfFile(contentType, filename));
  if (pdf) await openAttachment(pdf, use);
  else toast(lang('No PDF attachment found', 'Hakuna kiambatisho cha PDF'), 'error');
}

export function fetchOfficialPdf(record: FiscalReceipt): Promise<Result<Blob>> {
  const params = receiptParams(record);
  return companyData.call('GET /tra-vfd/receipts/:receiptRecordId/pdf', { params, as: 'file', bare: true });
}

export async function downloadTraReceiptPdf(record: FiscalReceipt): Promise<void> {
  toast(lang('Fetching official TRA receipt PDF…', 'Inaleta PDF rasmi ya risiti ya TRA…'), 'info');
  const pdf = await fetchOfficialPdf(record);
  if (!pdf.ok) {
    const lead = lang('Could not get TRA PDF: ', 'Imeshindwa kupata PDF ya TRA: ');
    return toast(lead + reasonOf(pdf, `HTTP ${pdf.status}`), 'error');
  }
  await saveFile(pdf.data, `tra-receipt-${recordId(record)}.pdf`);
  toast(lang('TRA receipt PDF downloaded', 'PDF ya risiti ya TRA imepakuliwa'));
}

function uploadFailure(failure: Failure): string {
  // A request that got no answer is worded apart from one that the server turned down.
  const lead = isNetworkFailure(failure)
    ? lang('Upload error: ', 'Hitilafu ya kupakia: ')
    : lang('Upload failed: ', 'Imeshindwa kupakia: ');
  return lead + reasonOf(failure, lang('error', 'hitilafu'));
}

/** True once the PDF is attached. */
export async function uploadTraReceiptPdf(record: FiscalReceipt, file: File): Promise<boolean> {
  // Checked before the file is read, so a wrong choice costs neither the reading nor a request.
  if (!isPdfFile(file.type, file.name)) {
    toast(lang('Please choose a PDF file', 'Tafadhali chagua faili la PDF'), 'error');
    return false;
  }
  // A file that cannot be read becomes undefined here, which keeps the rejection from reaching the
  // caller and leads to the toast below.
  const pdfBase64 = await blobToBase64(file).catch(() => undefined);
  if (pdfBase64 === undefined) {
    toast(lang('Could not read file', 'Imeshindwa kusoma faili'), 'error');
    return false;
  }
  return runRequest({
    request: () =>
      companyData.call('POST /tra-vfd/receipts/:receiptRecordId/pdf/upload', {
        params: receiptParams(record),
        body: { pdfBase64 },
        bare: true,
      }),
    success: lang('PDF uploaded & attached to receipt', 'PDF imepakiwa na kuambatishwa kwenye risiti'),
    failure: uploadFailure,
  });
}
