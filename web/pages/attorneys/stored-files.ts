/*
 * Carries files to and from requests as base64 text: uploadInTurn reads and sends them,
 * storedBytes turns a reply back into a Blob. Beside them stand the size limit, the delete
 * permission and the delete question.
 */
import type { InlineFile } from '#contract/attorneys/task-requests.ts';
import { base64ToBytes, blobToBase64 } from '#core/files/base64.ts';
import { MEGABYTE } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';
import { fail, type Result, succeed } from '#core/requests/request.ts';
import { may } from './access.ts';

const MOST_FILE_BYTES = 7 * MEGABYTE;

/**
 * A file of exactly the limit still passes.
 */
export const isTooBig = (file: File) => file.size > MOST_FILE_BYTES;

/** Names the files that are over the limit; empty when there are none. */
export function tooBigText(files: readonly File[]): string {
  const names = files.filter(isTooBig).map(({ name }) => name);
  return names.length > 0 ? `${lang('Too large (max 7 MB):', 'Kubwa mno (isizidi MB 7):')} ${names.join(', ')}` : '';
}

/** One after another, up to the first failure. Answers how many there were. */
export async function uploadInTurn(
  files: readonly File[],
  send: (file: InlineFile, index: number) => Promise<Result>,
): Promise<Result<number>> {
  // Awaiting inside the loop keeps the order. If the third of five files fails, the first two stay
  // sent and the last two are never tried.
  for (const [index, file] of files.entries()) {
    // A read that throws becomes undefined, which the next line tells apart from an empty string.
    const fileData = await blobToBase64(file).catch(() => undefined);
    if (fileData === undefined) return fail(lang('Could not read file', 'Imeshindwa kusoma faili'));
    const sent = await send(
      { fileName: file.name, contentType: file.type || 'application/octet-stream', fileData },
      index,
    );
    if (!sent.ok) return sent;
  }
  return succeed(files.length);
}

export function storedBytes(reply: Result<Partial<InlineFile>>): Result<Blob> {
  if (!reply.ok) return reply;
  const { fileData, contentType = 'application/octet-stream' } = reply.data;
  // An empty string counts as missing here, so a caller that gets a success has content in the
  // Blob.
  if (!fileData) return fail(lang('File data missing', 'Data ya faili haipo'));
  return succeed(new Blob([base64ToBytes(fileData)], { type: contentType }));
}

/** A case's evidence is not for whoever may only add to it. */
export const mayDeleteCasePapers = () => may('documents.write') && may('matters.write');

export const deleteFileQuestion = (name: string) =>
  lang(
    `Delete this file? It is removed from the client file and the client portal.\n\n${name}`,
    `Futa faili hili? Litaondolewa kwenye jalada la mteja na portal ya mteja.\n\n${name}`,
  );
