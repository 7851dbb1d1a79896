/*
 * Lists a letter's attachments, each with a download button and, where the file can be opened, a
 * button for that. A click hands a name and a function that fetches the bytes to the attachment
 * jobs, so nothing is requested until a job starts, and a retry can call the same function again.
 * With two files or more, one button fetches them all as a zip.
 */
import { Download, Eye } from 'lucide-preact';
import type { MailMessage } from '#contract/mail/letter.ts';
import { formatFileSize } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Row } from '#ui/screen/layout.tsx';
import { currentPlace } from '../inbox/inbox-state.ts';
import { downloadFile, openFile } from './attachment-jobs.ts';
import { fetchAllAttachments, fetchAttachment, type LetterAddress } from './fetch-attachment.ts';
import { attachmentsOf, kindOf } from './file-kinds.ts';
import { canOpen } from './job-card.tsx';

/**
 * The first match wins and only the name is tested: `Report.XLSX` gives `success`, while
 * `notes.md` matches nothing and falls back to `neutral`.
 */
const FILE_TONES = [
  [/\.pdf$/i, 'danger'],
  [/\.(xlsx?|csv|ods)$/i, 'success'],
  [/\.(docx?|odt|rtf|txt)$/i, 'info'],
  [/\.(png|jpe?g|gif|webp|bmp|heic)$/i, 'highlight'],
  [/\.(zip|rar|7z|pptx?)$/i, 'warning'],
] as const;

function AttachmentRow({ address, file }: { address: LetterAddress; file: ReturnType<typeof attachmentsOf>[number] }) {
  const { index, contentType, size } = file;
  // A name of spaces alone would leave the row and its button labels blank.
  const name = file.filename.trim() || 'attachment';
  // Judged from the name and claimed type, before any bytes arrive. It decides whether progress
  // shows in the preview or on the card.
  const hasPreview = kindOf(name, contentType) !== 'file';
  // Passing `onProgress` also makes `fetchAttachment` ask for the file inline; the plain download
  // below passes none.
  const open = () => void openFile(name, (onProgress) => fetchAttachment(address, index, { onProgress }), hasPreview);
  const download = () => void downloadFile(name, () => fetchAttachment(address, index));
  return (
    <li class="read-att">
      <span class="read-att-kind" data-tone={FILE_TONES.find(([test]) => test.test(name))?.[1] ?? 'neutral'}>
        {/\.([a-z\d]{1,5})$/i.exec(name)?.[1]?.toUpperCase() ?? '•'}
      </span>
      <span class="mail-dl-copy">
        <span class="truncate" title={name}>
          {name}
        </span>
        {size > 0 && <span class="muted">{formatFileSize(size)}</span>}
      </span>
      {canOpen(name, contentType) && (
        <IconButton icon={Eye} size="small" label={`${WORDS.open()} ${name}`} onClick={open} />
      )}
      <IconButton icon={Download} size="small" label={`${WORDS.download()} ${name}`} onClick={download} />
    </li>
  );
}

export function AttachmentList({ letter }: { letter: MailMessage }) {
  const files = attachmentsOf(letter);
  if (files.length === 0) return null;
  // The letter is taken to be in the place on screen at this render. A job keeps the address it
  // started with, so its retry still asks for the same letter after a move to another folder.
  const address = { ...currentPlace(), uid: letter.uid };
  const downloadAll = () => void downloadFile('attachments.zip', () => fetchAllAttachments(address));
  return (
    <div>
      <Row justify="between">
        <span class="muted">
          {lang('Attachments', 'Viambatisho')} · {files.length}
        </span>
        {files.length > 1 && (
          <Button variant="ghost" size="small" icon={Download} onClick={downloadAll}>
            {lang('Download all', 'Pakua vyote')}
          </Button>
        )}
      </Row>
      <ul class="plain-list read-atts">
        {files.map((file) => (
          <AttachmentRow key={file.index} address={address} file={file} />
        ))}
      </ul>
    </div>
  );
}
