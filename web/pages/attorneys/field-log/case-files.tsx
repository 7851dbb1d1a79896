/*
 * Stores a report's attachments as documents of its case and opens stored ones again. uploadFiles
 * looks in a module-wide WeakMap for files the case has already, sends the others in turn and
 * answers with the ids. The File object is the key, so saving the same report again does not
 * repeat uploads that succeeded.
 */
import { Paperclip } from 'lucide-preact';
import { MAX_FILE_MEGABYTES } from '#contract/attorneys/case-records.ts';
import { openUploadedFile } from '#core/files/open-uploaded-file.ts';
import { lang } from '#core/language.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { askOnce } from '#core/saves/save.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import type { Field } from '#ui/form/field.ts';
import { FileField } from '#ui/form/files/file-field.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { may } from '../access.ts';
import { firm } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { storedBytes, uploadInTurn } from '../stored-files.ts';

/** Files that are stored already, for a report that is saved again. */
const storedFiles = new WeakMap<File, { matterId: string; documentId: string }>();

/** Stores the files as documents of the case, and answers their ids; nothing when there are none. */
export async function uploadFiles(matterId: string, files: readonly File[]): Promise<Result<string[] | undefined>> {
  // An id counts only for the case it was stored under; the same file on another case is uploaded
  // again.
  const idOf = (file: File) => {
    const stored = storedFiles.get(file);
    return stored?.matterId === matterId ? [stored.documentId] : [];
  };
  const missing = files.filter((file) => idOf(file).length === 0);
  // Apart from the save of the report, so that one that was corrected after a lost request goes out as corrected.
  const uploaded = await askOnce(() =>
    uploadInTurn(missing, async (file, index) => {
      const sent = await firm.call('POST /attorneys/matters/:matterId/documents/upload', {
        params: { matterId },
        body: { ...file, title: file.fileName, category: 'other' },
      });
      // The id may come inside the document or beside it. A failed send gives false, and nothing
      // is noted.
      const documentId = sent.ok && (sent.data.document?.documentId ?? sent.data.documentId);
      // Noted file by file, so one that arrived is skipped next time even if a later one fails.
      // The index counts within missing, not files.
      if (documentId && missing[index]) storedFiles.set(missing[index], { matterId, documentId });
      return sent;
    }),
  );
  // Worked out after the upload, so old and new ids come together in the order of files.
  const ids = files.flatMap(idOf);
  return mapResult(uploaded, () => (ids.length > 0 ? ids : undefined));
}

export function AttachmentsField({ field }: { field: Field<File[]> }) {
  if (!may('documents.write')) return null;
  return (
    <FileField
      wide
      multiple
      field={field}
      label={lang('Attachments', 'Viambatisho')}
      maxMegabytes={MAX_FILE_MEGABYTES}
    />
  );
}

async function openDocument(documentId: string): Promise<Result> {
  const reply = await firm.call('GET /attorneys/documents/:documentId/file', { params: { documentId } });
  const bytes = storedBytes(reply);
  if (reply.ok && bytes.ok) await openUploadedFile(bytes.data, reply.data.fileName ?? documentId);
  // Answers with the outcome of storedBytes, so that contents it cannot read count as a failure
  // too.
  return bytes;
}

export function AttachedFiles({ files }: { files: readonly { documentId: string; title?: string | undefined }[] }) {
  if (files.length === 0) return null;
  return (
    <Row>
      {files.map(({ documentId, title }, index) => (
        <Button
          key={documentId}
          size="small"
          icon={Paperclip}
          onClick={() => runRequest({ request: () => openDocument(documentId), failure: firmFailure() })}
        >
          {title || `${lang('File', 'Faili')} ${index + 1}`}
        </Button>
      ))}
    </Row>
  );
}
