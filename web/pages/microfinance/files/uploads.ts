import type { FileOwner, NewDocument } from '#contract/microfinance/office/filed-document.ts';
import { base64ToBytes } from '#core/files/base64.ts';
import { lang } from '#core/language.ts';
import { fail, type Failure, failureText, mapResult, type Result } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { lendingData } from '../lending-data.ts';

export const PICTURES_AND_PDFS = 'image/*,.pdf';

/** A stored file, as the documents register describes it. */
export type Upload = Required<Pick<NewDocument, 'fileUrl' | 'fileName' | 'mimeType' | 'fileSizeBytes'>>;

type Filing = FileOwner & Pick<NewDocument, 'documentType' | 'description' | 'status'>;

/** For a file that is sent once its record is stored: also without a network, the text says that it is about the file. */
export function fileError(failure: Failure, opening: string, fallback?: string): string {
  const unreachable = opening + lang('Network error.', 'Hitilafu ya mtandao.');
  return failureText(failure, { opening, fallback, unreachable });
}

/** Where several files are sent, `file` says which one it was. */
export function uploadError(failure: Failure, file?: string): string {
  const opening = lang('Upload error: ', 'Hitilafu ya kupakia: ') + (file ? `${file}: ` : '');
  return fileError(failure, opening, `Upload failed (HTTP ${failure.status})`);
}

export async function uploadMedia(file: File, { entityType, entityId }: FileOwner): Promise<Result<Upload>> {
  const result = await lendingData.call('POST /mf/media/upload', { form: { file, entityType, entityId } });
  if (!result.ok) return result;
  const { fileUrl, fileName, contentType, fileSize } = result.data;
  if (!fileUrl) return fail(lang('The file was not stored.', 'Faili halijahifadhiwa.'));
  return mapResult(result, () => ({
    fileUrl,
    fileName: fileName || file.name,
    mimeType: contentType || file.type,
    fileSizeBytes: fileSize || file.size,
  }));
}

export function fileDocument(upload: Upload, filing: Filing): Promise<Result> {
  const body = { status: 'active', ...upload, ...filing, uploadedByUserId: actingUserId() };
  return lendingData.call('POST /mf/documents', { body });
}

/** Stores the file, then enters it in the documents register. */
export async function uploadAndFile(file: File, filing: Filing): Promise<Result> {
  const upload = await uploadMedia(file, filing);
  return upload.ok ? fileDocument(upload.data, filing) : upload;
}

/** A camera photo as a data URL; nothing when the person gives up. */
export async function takePhoto(title: string): Promise<string | undefined> {
  const { capturePhoto } = await import('#widgets/photo-capture/photo-capture.tsx');
  return capturePhoto({ title });
}

export async function captureToFile(title: string, prefix: string): Promise<File | undefined> {
  const base64 = (await takePhoto(title))?.split(',')[1];
  return base64 ? new File([base64ToBytes(base64)], `${prefix}-${Date.now()}.jpg`, { type: 'image/jpeg' }) : undefined;
}

/** For a menu entry, which has no file input of its own. */
export function chooseFiles({ multiple }: { multiple: boolean }, onFiles: (files: File[]) => unknown): void {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept: PICTURES_AND_PDFS, multiple });
  input.addEventListener('change', () => input.files?.length && onFiles([...input.files]));
  input.click();
}
