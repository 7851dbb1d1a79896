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

function receiptTaskId({ paymentDetails = '' }: AccountingDocument): unknown {
  try {
    return JSON.parse(paymentDetails).receiptTaskId;
  } catch {
    return undefined;
  }
}

async function findAttachment(sourceModule: string, taskId: unknown, invoiceId: string) {
  const tasks = await accountingData.rows('GET /teamwork/tasks', 'tasks', { query: { sourceModule } });
  const found = tasks.ok && tasks.data.find((task) => task.taskId === taskId || task.sourceEntityId === invoiceId);
  return found && Array.isArray(found.attachments) ? found.attachments[0] : undefined;
}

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

  for (const sourceModule of SOURCE_MODULES) {
    const attachment = await findAttachment(sourceModule, taskId, document.invoiceId);
    if (attachment && !attachment.fileData)
      return toast(lang('Receipt file data not available.', 'Faili la risiti halipatikani.'), 'error');
    const file = attachment && decode(attachment);
    if (file) return (download ? saveFile : openUploadedFile)(file, attachment.filename || 'receipt');
  }
  return toast(lang('No receipt attachment found.', 'Kiambatisho cha risiti hakikupatikana.'), 'error');
}
