/*
 * Checks files as they are attached and turns them into the form in which they are sent.
 * `admitFile` settles type, size and name once and returns a new File carrying them, or alerts the
 * member and returns undefined. `readAttachments` later relies on that name and type and adds the
 * content as base64.
 */
import type { AgentAttachment } from '#contract/ai/agent-session.ts';
import { WORKBOOK_MEDIA_TYPE } from '#contract/files/workbook.ts';
import { blobToBase64 } from '#core/files/base64.ts';
import { MEGABYTE } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';
import { vxAlert } from '#ui/overlay/questions.tsx';

export const MAX_FILE_SIZE = 10 * MEGABYTE;

/**
 * The values double as the list of accepted types and the keys as the endings offered to the file
 * picker, so a new kind of file needs only an entry here.
 */
const TYPE_BY_EXTENSION = new Map([
  ['csv', 'text/csv'],
  ['xlsx', WORKBOOK_MEDIA_TYPE],
  ['xls', 'application/vnd.ms-excel'],
  ['pdf', 'application/pdf'],
  ['docx', 'application/vnd.openxmlformats-officedocument.wordprocessingml.document'],
  ['doc', 'application/msword'],
  ['png', 'image/png'],
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['webp', 'image/webp'],
  ['gif', 'image/gif'],
]);

export const ACCEPTED_ENDINGS = [...TYPE_BY_EXTENSION.keys()].map((ending) => `.${ending}`).join(',');

/** Undefined for a file that is not accepted. Some phones report no type at all. */
function getFileMimeType({ name, type }: File): string | undefined {
  const reported = type.replace('image/jpg', 'image/jpeg');
  // A known reported type wins over the name. Otherwise the ending decides, so `report.PDF`
  // without a type is still taken as a PDF.
  if ([...TYPE_BY_EXTENSION.values()].includes(reported)) return reported;
  return TYPE_BY_EXTENSION.get(name.split('.').at(-1)?.toLowerCase() ?? '');
}

/** Browsers call every pasted picture "image.png". */
function nameOf({ name }: File, type: string): string {
  if (name && name !== 'image.png') return name;
  // The time is UTC: a picture pasted at 14:05:09 becomes `pasted-image-140509.png`.
  return `pasted-image-${new Date().toISOString().slice(11, 19).replaceAll(':', '')}.${type.split('/')[1]}`;
}

export function admitFile(file: File): File | undefined {
  const type = getFileMimeType(file);
  // The name and type of a File are read-only, hence the copy. A file of exactly the maximum size
  // is still admitted.
  if (type && file.size <= MAX_FILE_SIZE) return new File([file], nameOf(file, type), { type });
  void vxAlert(
    type
      ? lang('File too large. Maximum size is 10MB.', 'Faili ni kubwa sana. Ukubwa wa juu ni 10MB.')
      : lang(
          'File type not accepted. Use PDF, Word (DOCX), Excel, PNG, or JPG.',
          'Aina ya faili haikubaliki. Tumia PDF, Word (DOCX), Excel, PNG, au JPG.',
        ),
  );
  return undefined;
}

/** Undefined when a file can no longer be read. */
export function readAttachments(files: File[]): Promise<AgentAttachment[] | undefined> {
  const read = async (file: File) => ({
    filename: file.name,
    mimeType: file.type,
    base64Data: await blobToBase64(file),
  });
  // One unreadable file gives up the whole set, so a message is not sent with part of its files.
  return Promise.all(files.map(read)).catch(() => undefined);
}
