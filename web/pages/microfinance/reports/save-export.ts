/*
 * Requests a file and saves it, with a toast at the start and another for success or failure; a
 * save that the person cancels ends without a further toast.
 */
import { saveFile } from '#core/files/save-file.ts';
import { failureText, type Result } from '#core/requests/request.ts';
import { toast } from '#ui/feedback/toast.tsx';

interface ServerExport {
  request: () => Promise<Result<Blob>>;
  nameOf: (file: Blob) => string;
  words: { started: string; done: string; failed: string };
}

/** Fetches a file that the server makes, and saves it. */
export async function saveExport({ request, nameOf, words }: ServerExport): Promise<void> {
  toast(words.started, 'info');
  const file = await request();
  // Without a status there is no number to show, so failureText words the reason.
  if (!file.ok)
    return toast(words.failed + (file.status ? `Export failed: ${file.status}` : failureText(file)), 'error');
  if (!(await saveFile(file.data, nameOf(file.data))).canceled) toast(words.done);
}
