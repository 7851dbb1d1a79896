/*
 * Finds the file of a captured receipt and opens or saves it. The document's payment details give
 * a task id, without which nothing is requested. The task is then read directly, and after that
 * the task lists of the source modules are searched one at a time. The first attachment that
 * decodes ends the search, and a toast tells of a search that came to nothing.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { TaskAttachment } from '#contract/teamwork/task.ts';
import { base64ToBytes } from '#core/files/base64.ts';
import { openUploadedFile } from '#core/files/open-uploaded-file.ts';
import { saveFile } from '#core/files/save-file.ts';
import { lang } from '#core/language.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { accountingData } from '../accounting-api.ts';

/** A captured receipt hangs on a teamwork task, filed under one of these. */
const SOURCE_MODULES = ['expenses', 'bills'];

/**
 * The details are JSON text: '{"receiptTaskId":42}' gives '42' and '{}' gives ''. Empty, null or
 * malformed details throw inside the `try` and also end as ''.
 */
function receiptTaskId({ paymentDetails = '' }: AccountingDocument): string {
  try {
    return String(JSON.parse(paymentDetails).receiptTaskId ?? '');
  } catch {
    return '';
  }
}

/**
 * The reply may wrap the task or be the task itself. A failed request counts as no attachment, so
 * the caller goes on to the lists.
 */
async function attachmentOf(taskId: string): Promise<TaskAttachment | undefined> {
  const reply = await accountingData.call('GET /teamwork/tasks/:taskId', { params: { taskId } });
  if (!reply.ok) return undefined;
  return ('task' in reply.data ? reply.data.task : reply.data).attachments?.[0];
}

/** Reads every task with its files, for a receipt whose own task is gone or has none. */
async function findAttachment(sourceModule: string, taskId: string, invoiceId: string) {
  const tasks = await accountingData.rows('GET /teamwork/tasks', 'tasks', { query: { sourceModule } });
  const found = tasks.ok && tasks.data.find((task) => task.taskId === taskId || task.sourceEntityId === invoiceId);
  return found && Array.isArray(found.attachments) ? found.attachments[0] : undefined;
}

/**
 * Undecodable data gives undefined, which sends the caller to the next way. A file without a
 * content type is taken for a PDF.
 */
function decode({ fileData, contentType }: TaskAttachment): Blob | undefined {
  try {
    return new Blob([base64ToBytes(fileData)], { type: contentType || 'application/pdf' });
  } catch {
    return undefined;
  }
}

/** Shows or saves the receipt of an expense or a bill. Only a PDF or a picture is ever shown. */
export async function viewExpenseReceipt(document: AccountingDocument, download: boolean): Promise<unknown> {
  const taskId = receiptTaskId(document);
  if (!taskId) return toast(lang('No receipt linked.', 'Hakuna risiti iliyounganishwa.'), 'warning');

  // These are functions and not promises, so a list is requested only after the earlier ways gave
  // no file.
  const ways = [
    () => attachmentOf(taskId),
    ...SOURCE_MODULES.map((sourceModule) => () => findAttachment(sourceModule, taskId, document.invoiceId)),
  ];
  for (const find of ways) {
    const attachment = await find();
    // An attachment that has no data at all stops the search, unlike one that fails to decode.
    if (attachment && !attachment.fileData)
      return toast(lang('Receipt file data not available.', 'Faili la risiti halipatikani.'), 'error');
    const file = attachment && decode(attachment);
    if (file) return (download ? saveFile : openUploadedFile)(file, attachment.filename || 'receipt');
  }
  return toast(lang('No receipt attachment found.', 'Kiambatisho cha risiti hakikupatikana.'), 'error');
}
