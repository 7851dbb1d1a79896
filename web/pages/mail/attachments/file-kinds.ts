import type { LetterAttachment, MailMessage } from '#contract/mail/letter.ts';
import { showableFile } from '#core/files/open-uploaded-file.ts';
import { UNKNOWN_TYPE } from './device-files.ts';

export type FileKind = 'pdf' | 'image' | 'text' | 'file';

/** What a file claims to be. */
export function kindOf(name: string, type = ''): FileKind {
  if (/^application\/pdf/i.test(type) || /\.pdf$/i.test(name)) return 'pdf';
  if (/^image\/(?!svg)/i.test(type) || /\.(png|jpe?g|gif|webp|bmp)$/i.test(name)) return 'image';
  return /^text\/plain/i.test(type) || /\.txt$/i.test(name) ? 'text' : 'file';
}

/** The file as it may be shown. A picture must prove by its bytes to be a raster one, as an SVG can hold a script. */
export async function previewOf(blob: Blob, name: string): Promise<{ kind: FileKind; blob: Blob } | undefined> {
  const kind = kindOf(name, blob.type);
  if (kind !== 'image') return kind === 'file' ? undefined : { kind, blob };
  if ((await blob.slice(0, 2).text()) === 'BM') return { kind, blob: new Blob([blob], { type: 'image/bmp' }) };
  const proven = await showableFile(blob);
  return proven ? { kind: kindOf('', proven.blob.type), blob: proven.blob } : undefined;
}

/** A row of the list knows only the names. */
export function attachmentsOf({
  attachments,
  attachmentNames = [],
}: MailMessage): (LetterAttachment & { index: number })[] {
  const named = attachmentNames.filter(Boolean).map((filename) => ({ filename, contentType: UNKNOWN_TYPE, size: 0 }));
  const files: LetterAttachment[] = attachments?.length ? attachments : named;
  return files.map((file, position) => ({ ...file, index: file.index ?? position }));
}
