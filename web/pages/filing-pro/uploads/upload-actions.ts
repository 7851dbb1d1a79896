/*
 * Uploads, opens, renames and deletes the documents of the filing area. An upload first sorts the
 * chosen files into a queue and a list of refusals, then sends the queue one file at a time as
 * base64 text. `store` holds the server's list together with the storage figures, and `uploading`
 * tells the page which file is on its way. Stored files come back as base64 too and are turned
 * into a blob before they are shown or saved.
 */
import { signal } from '@preact/signals';
import { fileExtension } from '#contract/files/file-name.ts';
import {
  MOST_STORED_BYTES,
  MOST_UPLOAD_BYTES,
  UPLOAD_EXTENSIONS,
  type UploadedDocument,
  uploadName,
} from '#contract/filing-pro/uploaded-document.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { base64ToBytes, blobToBase64 } from '#core/files/base64.ts';
import { formatFileSize } from '#core/files/file-size.ts';
import { openUploadedFile } from '#core/files/open-uploaded-file.ts';
import { saveFile } from '#core/files/save-file.ts';
import { lang } from '#core/language.ts';
import { fail, failureText } from '#core/requests/request.ts';
import { actingUserId, actor, memberName } from '#core/session/session-store.ts';
import { askAndSend } from '#ui/actions/ask-and-send.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { filingData } from '../filings/filing-data.ts';
import { FILING_WORDS } from '../words.ts';

const ANY_FILE = 'application/octet-stream';

export const store = filingData.resource('GET /filing-pro/uploaded-docs');
/**
 * Undefined means that no upload is running, and the page relies on that to block a second one.
 * `sent` counts the files finished before the current one, so it is 0 during the first.
 */
export const uploading = signal<{ sent: number; total: number; name: string }>();

/**
 * `||` lets a reported limit of 0 fall back to the default as well, which keeps the page from
 * dividing by a zero limit.
 */
export const storageUse = () => ({ usage: store.data?.usage ?? 0, limit: store.data?.maxStorage || MOST_STORED_BYTES });

/**
 * Gives the reason for refusing a file, or undefined when it may be sent. The extension is
 * lower-cased first, so `Report.PDF` counts the same as `Report.pdf`.
 */
function problemWith({ name, size }: File): string | undefined {
  if (!UPLOAD_EXTENSIONS.includes(fileExtension(name).toLowerCase())) {
    return lang(
      `Unsupported file type: ${name}. Use PDF, DOC, DOCX, XLS, XLSX, or CSV.`,
      `Aina ya faili haikubaliki: ${name}. Tumia PDF, DOC, DOCX, XLS, XLSX au CSV.`,
    );
  }
  // The limit is inclusive: a file of exactly `MOST_UPLOAD_BYTES` passes.
  if (size <= MOST_UPLOAD_BYTES) return undefined;
  return lang(
    `File too large: ${name} (${formatFileSize(size)}). Max 25 MB.`,
    `Faili ni kubwa mno: ${name} (${formatFileSize(size)}). Mwisho ni MB 25.`,
  );
}

/** The files that can be stored, and why another one cannot. */
function sift(files: File[]): { queue: File[]; refusals: string[] } {
  const { usage, limit } = storageUse();
  const [queue, refusals]: [File[], string[]] = [[], []];
  for (const file of files) {
    const problem = problemWith(file);
    if (problem) refusals.push(problem);
    else if (usage + file.size <= limit) queue.push(file);
    else {
      refusals.push(
        lang(
          'Storage limit reached (500 MB). Delete some files first.',
          'Nafasi imejaa (MB 500). Futa baadhi ya mafaili kwanza.',
        ),
      );
      // Stops at the first file without room, so the storage message appears once and not again
      // for each file after it.
      break;
    }
  }
  return { queue, refusals };
}

async function sendFile(file: File) {
  // A file can become unreadable after it was chosen, for instance when it is moved. That is
  // turned into an ordinary failure, so `uploadFiles` reports it in the same way as a failed
  // request.
  const fileData = await blobToBase64(file).catch(() => undefined);
  if (fileData === undefined) return fail(lang('Could not read file', 'Imeshindwa kusoma faili'));
  return filingData.call('POST /filing-pro/uploaded-docs', {
    body: {
      fileName: file.name,
      contentType: file.type || ANY_FILE,
      fileData,
      uploadedByUserId: actingUserId(),
      uploadedByName: actor.value?.displayName || memberName(),
    },
  });
}

/**
 * Sends the files in order and gives up at the first failure. Files stored before that stay
 * stored. Refused files do not hold up the others; they are reported at the end, or along with the
 * failure.
 */
export async function uploadFiles(files: File[]) {
  const { queue, refusals } = sift(files);
  const failed = lang('Upload failed', 'Imeshindwa kupakia');
  for (const [sent, file] of queue.entries()) {
    uploading.value = { sent, total: queue.length, name: file.name };
    // Starts at the current file, since that one has not arrived either. If the second of three
    // fails, `sent` is 1 and the message names the second and third.
    const left = queue.slice(sent).map(({ name }) => name);
    const wording = {
      opening: `${failed}: `,
      fallback: lang('Unknown error', 'Hitilafu isiyojulikana'),
      unreachable: failed,
    };
    // The failure text has to include the refusals, because the early return below skips the toast
    // that would otherwise show them. The names of unsent files are added only when more than one
    // was queued.
    const isStored = await runRequest({
      request: () => sendFile(file),
      failure: (failure) =>
        dotted(
          failureText(failure, wording),
          queue.length > 1 && lang(`Not uploaded: ${left.join(', ')}`, `Hazijapakiwa: ${left.join(', ')}`),
          ...refusals,
        ),
    });
    // Cleared before the result is checked, so a failure also frees the page for another upload.
    // When more files follow, the next pass sets it again without a pause in between, so no drop
    // can slip in.
    uploading.value = undefined;
    if (!isStored) return;
  }
  // The list shows what was stored, so the refused files are what needs a word.
  if (refusals.length > 0) toast(refusals.join(' '), 'error');
  else if (queue.length > 0)
    toast(lang(`${counted(queue.length, 'file')} uploaded`, `Faili ${queue.length} zimepakiwa`));
}

/** Hands the stored file to `use`: `openUploadedFile` shows a PDF and saves anything else. */
async function withFile({ docId }: UploadedDocument, use: (file: Blob, name: string) => Promise<unknown>) {
  // `fileData` is fetched here, when a document is opened or saved, with `docId` as the key.
  const result = await filingData.call('GET /filing-pro/uploaded-docs/:docId', { bare: true, params: { docId } });
  if (!result.ok) return toast(FILING_WORDS.documentNotLoaded(), 'error');
  const { fileData, contentType, fileName } = result.data;
  // The blob needs a type and the file a name, so missing ones fall back to the general binary
  // type and 'document'.
  await use(new Blob([base64ToBytes(fileData)], { type: contentType || ANY_FILE }), fileName || 'document');
}

export const viewUpload = (upload: UploadedDocument) => withFile(upload, openUploadedFile);
export const downloadUpload = (upload: UploadedDocument) => withFile(upload, saveFile);

export function renameUpload(upload: UploadedDocument) {
  return askAndSend({
    question: lang('New name', 'Jina jipya'),
    value: uploadName(upload),
    // Only `displayName` is sent; the stored `fileName` is not part of the request.
    request: (displayName) =>
      filingData.call('PATCH /filing-pro/uploaded-docs/:docId/rename', {
        bare: true,
        params: { docId: upload.docId },
        body: { displayName },
      }),
    success: lang('Renamed', 'Jina limebadilishwa'),
    failure: () => lang('Rename failed', 'Imeshindwa kubadilisha jina'),
  });
}

export function deleteUpload(upload: UploadedDocument) {
  // Asks first, naming the document as the list shows it, because a deletion cannot be taken back.
  return runRequest({
    confirm: lang(
      `Delete "${uploadName(upload)}"? This cannot be undone.`,
      `Futa "${uploadName(upload)}"? Hili haliwezi kutenduliwa.`,
    ),
    request: () =>
      filingData.call('DELETE /filing-pro/uploaded-docs/:docId', { bare: true, params: { docId: upload.docId } }),
    success: FILING_WORDS.documentDeleted(),
    failure: { opening: lang('Delete failed: ', 'Imeshindwa kufuta: ') },
  });
}
