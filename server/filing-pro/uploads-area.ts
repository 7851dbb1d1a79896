/*
 * Stores documents that members upload, with the bytes in file storage and a record of each in the
 * uploads collection. The record's storedName is the link between the two, so reading and deleting
 * both start from the record. An upload must pass the checks on type, size and total storage
 * before anything is written. Renaming only sets a displayName on the record and leaves the stored
 * file as it is.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { requiredName, shortText } from '#contract/field-shapes.ts';
import { fileExtension, safeFileName } from '#contract/files/file-name.ts';
import {
  MOST_STORED_BYTES,
  MOST_UPLOAD_BYTES,
  UPLOAD_EXTENSIONS,
  type UploadedDocument,
} from '#contract/filing-pro/uploaded-document.ts';
import { sumBy } from '#contract/money.ts';
import { defineArea } from '#server/platform/area.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { kindOf, readStoredFile, removeFile, storeFile } from '#server/platform/files.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

/**
 * fileName is the cleaned name the member gave, while storedName is the one file storage returned.
 * Reading or removing the bytes needs storedName.
 */
const uploads = defineCollection<UploadedDocument & { storedName: string }, 'docId'>({
  name: 'filing-pro-uploads',
  module: 'filing_pro',
  noun: 'document',
  idField: 'docId',
});

/** The file comes as base64 inside JSON, for production takes it so. */
const uploadInput = v.object({
  fileName: requiredName(inBoth(['The file needs a name.', 'Faili linahitaji jina.'])),
  contentType: v.optional(shortText, 'application/octet-stream'),
  fileData: v.pipe(v.string(), v.nonEmpty(inBoth(['The file is empty.', 'Faili halina kitu.']))),
});

/**
 * Added up from the records at each call, so there is no running total to keep in step when a
 * document is added or deleted.
 */
const usageOf = (context: TenantContext) => sumBy(uploads.list(context), (upload) => upload.fileSizeBytes);

/**
 * The checks run from type to size to total storage, and the first that fails decides the answer.
 */
function addUpload(context: MemberContext, { fileData, contentType, ...named }: v.InferOutput<typeof uploadInput>) {
  const fileName = safeFileName(named.fileName, 'document');
  // Lower case lets a name such as Return.PDF match the list and also reach the PDF check below.
  const extension = fileExtension(fileName).toLowerCase();
  // The limits below apply to these decoded bytes, not to the longer base64 text, where four
  // characters carry three bytes.
  const bytes = Buffer.from(fileData, 'base64');
  // A file named as a PDF must also be one by its content. The other kinds are judged by their
  // extension alone.
  if (!UPLOAD_EXTENSIONS.includes(extension) || (extension === 'pdf' && kindOf(bytes).type !== 'application/pdf')) {
    refuse(415, 'unsupported_file_type', [
      'The file must be a PDF, DOC, DOCX, XLS, XLSX or CSV file.',
      'Faili lazima liwe PDF, DOC, DOCX, XLS, XLSX au CSV.',
    ]);
  }
  if (bytes.length > MOST_UPLOAD_BYTES)
    refuse(413, 'file_too_large', ['A file may hold 25 MB at most.', 'Faili linaweza kuwa na MB 25 au chini.']);
  // The new file is counted before it is stored, and reaching the limit exactly is allowed. With
  // 490 MB in use, a 10 MB file fits and an 11 MB file is refused.
  if (usageOf(context) + bytes.length > MOST_STORED_BYTES) {
    refuse(413, 'storage_limit_reached', [
      'The company may store 500 MB at most.',
      'Kampuni inaweza kuhifadhi MB 500 au chini.',
    ]);
  }
  // The file goes in first because the record needs the name that storage gives it.
  const storedName = storeFile(context, { name: fileName, bytes }).fileName;
  return uploads.insert(context, {
    fileName,
    contentType,
    storedName,
    fileSizeBytes: bytes.length,
    uploadedByName: context.member.fullName,
  });
}

/**
 * Returns the bytes as base64 inside JSON, the same form in which they were uploaded. A record
 * without a content type is served as plain binary data.
 */
export function readUpload(context: TenantContext, docId: string) {
  const { fileName, contentType = 'application/octet-stream', storedName } = uploads.get(context, docId);
  return { fileName, contentType, fileData: Buffer.from(readStoredFile(context, storedName)).toString('base64') };
}

export const uploadsArea = defineArea({
  modules: ['filing_pro'],
  routes: [
    serve('GET /filing-pro/uploaded-docs', { modules: ['filing_pro', 'attorneys'] }, (context) => ({
      docs: uploads.list(context).toReversed(),
      usage: usageOf(context),
      maxStorage: MOST_STORED_BYTES,
    })),
    serve('POST /filing-pro/uploaded-docs', { body: uploadInput }, (context) =>
      reply(201, addUpload(context, context.body)),
    ),
    serve('GET /filing-pro/uploaded-docs/:docId', (context) => readUpload(context, context.params.docId)),
    serve(
      'PATCH /filing-pro/uploaded-docs/:docId/rename',
      { body: v.object({ displayName: requiredName() }) },
      (context) => uploads.update(context, context.params.docId, context.body),
    ),
    serve('DELETE /filing-pro/uploaded-docs/:docId', (context) => {
      // storedName has to be read before the record is removed, for nothing else here says which
      // file belongs to the document.
      const { docId, storedName } = uploads.get(context, context.params.docId);
      removeFile(context, storedName);
      uploads.remove(context, docId);
      return { ok: true };
    }),
  ],
});
