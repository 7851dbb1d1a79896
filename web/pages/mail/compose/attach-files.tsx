/*
 * Puts files into the letter being written, either from the device or from the letter it forwards.
 * Both routes end in `attach`, which checks the limits, reads each file and adds it to the
 * attachments signal in `writing.fields`; the chips are drawn from that same signal. The buttons
 * hand their promise to `writing.whileReading`, and the compose sheet disables saving and sending
 * while `writing.isReading()` holds. A file that is too large opens a sheet, while too many files
 * or an unreadable one are reported through `writing.fail`.
 */
import { ExternalLink, Paperclip } from 'lucide-preact';
import { MAX_ATTACHMENTS, MAX_FILE_BYTES, MAX_TOTAL_BYTES } from '#contract/mail/outgoing-letter.ts';
import { deployment } from '#core/deployment.ts';
import { formatFileSize } from '#core/files/file-size.ts';
import { readDataUrl } from '#core/files/pictures.ts';
import { lang } from '#core/language.ts';
import { openExternal } from '#core/outside-text/safe-url.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Chip } from '#ui/form/chip.tsx';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { UNKNOWN_TYPE } from '../attachments/device-files.ts';
import { fetchAttachment } from '../attachments/fetch-attachment.ts';
import { openSheet } from '../frame/sheets.ts';
import { fileReadFailed } from './pictures-and-links.ts';
import type { Writing } from './writing.ts';

function LimitSheet({ message, close }: { message: string; close: () => void }) {
  function openDrive() {
    openExternal(deployment.driveUploadUrl);
    close();
  }
  const footer = (
    <>
      <CancelButton>{lang('Dismiss', 'Ondoa')}</CancelButton>
      {deployment.driveUploadUrl && (
        <Button id="attachOpenDrive" variant="primary" icon={ExternalLink} onClick={openDrive}>
          {lang('Upload to Drive', 'Pakia kwenye Drive')}
        </Button>
      )}
    </>
  );
  return (
    <Dialog
      id="attachLimitSheet"
      size="small"
      title={lang('Too large to attach', 'Ni kubwa mno kuambatisha')}
      footer={footer}
    >
      <p>{message}</p>
      <p class="muted">
        {lang(
          'Upload it to a cloud drive and put its link in the message.',
          'Ipakie kwenye hifadhi ya mtandaoni kisha weka kiungo chake kwenye ujumbe.',
        )}
      </p>
    </Dialog>
  );
}

function overFileLimit({ name, size }: File): string {
  const [file, max] = [`${name} (${formatFileSize(size)})`, formatFileSize(MAX_FILE_BYTES)];
  return lang(
    `${file} is over the limit of ${max} for one file.`,
    `${file} linazidi kikomo cha ${max} kwa faili moja.`,
  );
}

/**
 * `total` already counts this file: with 18 MB attached and a file of 9 MB, the caller passes 27
 * MB.
 */
function overTotalLimit({ name, size }: File, total: number): string {
  const [file, next, max] = [
    `${name} (${formatFileSize(size)})`,
    formatFileSize(total),
    formatFileSize(MAX_TOTAL_BYTES),
  ];
  return lang(
    `${file} would bring the attachments to ${next}. The limit is ${max}.`,
    `${file} lingefikisha viambatisho ${next}. Kikomo ni ${max}.`,
  );
}

/** Answers those that were taken. */
async function attach({ fields: { attachments }, fail, clearFail }: Writing, files: File[]): Promise<File[]> {
  const taken: File[] = [];
  clearFail();
  let overLimit = '';
  for (const file of files) {
    // The sum starts at this file's own size, so with 3 MB and 4 MB attached a file of 5 MB gives
    // 12 MB. It is worked out anew for each file, because the list grows in this loop and a chip
    // can be removed while a file is being read.
    const total = attachments.value.reduce((sum, { size }) => sum + size, file.size);
    if (attachments.value.length >= MAX_ATTACHMENTS) {
      fail(lang(`A message takes ${MAX_ATTACHMENTS} files at most.`, `Ujumbe hubeba mafaili ${MAX_ATTACHMENTS} tu.`));
      break;
    }
    // One oversized file is skipped and the loop goes on, so smaller files after it can still be
    // taken.
    if (file.size > MAX_FILE_BYTES) {
      overLimit = overFileLimit(file);
      continue;
    }
    // Here the loop ends, so later files are not tried even if a small one would fit. A total
    // equal to the limit passes.
    if (total > MAX_TOTAL_BYTES) {
      overLimit = overTotalLimit(file, total);
      break;
    }
    const address = await readDataUrl(file);
    const described = { filename: file.name, contentType: file.type || UNKNOWN_TYPE, size: file.size };
    if (address) {
      // Assigns a new array, since a signal does not notice a push. Of the data URL, the part
      // after the comma is kept: `data:text/plain;base64,SGk=` leaves `SGk=`.
      attachments.value = [...attachments.value, { ...described, data: address.split(',')[1] ?? '' }];
      taken.push(file);
    } else {
      fail(fileReadFailed(file));
    }
  }
  // Opened after the loop, so one sheet appears however many files were too large, with the
  // message of the last one. It is not awaited, so the caller gets `taken` while the sheet is
  // still open.
  if (overLimit) void openSheet((close) => <LimitSheet message={overLimit} close={close} />);
  return taken;
}

export function AttachButton({ writing }: { writing: Writing }) {
  return (
    <ChooseFiles id="cFiles" multiple onFiles={(files) => writing.whileReading(attach(writing, files))}>
      {(open) => <IconButton icon={Paperclip} label={lang('Attach files', 'Ambatisha faili')} onClick={open} />}
    </ChooseFiles>
  );
}

/** Those that cannot be attached stay named in the notice. */
async function attachLeftOut(writing: Writing): Promise<void> {
  const { leftOut } = writing.fields;
  if (!leftOut.value) return;
  const { letter, files } = leftOut.value;
  // The downloads run side by side. One that fails leaves `copy` undefined instead of rejecting,
  // so the others are still attached.
  const read = await Promise.all(
    files.map(async (file) => {
      const blob = await fetchAttachment(letter, file.index).catch(() => undefined);
      return { ...file, copy: blob && new File([blob], file.filename, { type: file.contentType }) };
    }),
  );
  // Dismissed meanwhile, they are not wanted.
  if (!leftOut.value) return;
  const taken = await attach(
    writing,
    read.flatMap(({ copy }) => copy ?? []),
  );
  // Compared by identity, as `attach` returns the very `File` objects it was given. If one of
  // three files fails to download and another is over the limit, those two stay in the notice and
  // can be tried again.
  const missing = read.filter(({ copy }) => !copy || !taken.includes(copy));
  leftOut.value = missing.length > 0 ? { letter, files: missing } : undefined;
  // Names just the failed downloads, since `attach` reports what it refuses. This must follow
  // `attach`, which clears the alert when it starts.
  const unread = missing.flatMap(({ filename, copy }) => (copy ? [] : filename)).join(', ');
  if (unread) writing.fail(lang(`Could not attach: ${unread}`, `Imeshindwa kuambatisha: ${unread}`));
}

/** A forwarded letter goes without its files unless they are asked for. */
export function LeftOutFiles({ writing }: { writing: Writing }) {
  const { leftOut } = writing.fields;
  if (!leftOut.value) return null;
  const names = leftOut.value.files.map(({ filename }) => filename).join(', ');
  const button = (
    <Button id="cAttachLeftOut" size="small" onClick={() => writing.whileReading(attachLeftOut(writing))}>
      {lang('Attach them', 'Ambatisha mafaili')}
    </Button>
  );
  return (
    <Notice tone="warning" actions={button} onDismiss={() => (leftOut.value = undefined)}>
      {lang(`The letter's files are not attached: ${names}`, `Mafaili ya barua hii hayajaambatishwa: ${names}`)}
    </Notice>
  );
}

export function AttachmentChips({ writing: { fields, clearFail } }: { writing: Writing }) {
  const files = fields.attachments.value;
  if (files.length === 0) return null;
  // `toSpliced` copies the list, so the signal sees a new value. The alert goes too, because a
  // limit it reports may no longer be exceeded.
  function remove(index: number) {
    fields.attachments.value = files.toSpliced(index, 1);
    clearFail();
  }
  return (
    <Row gap="tight" class="compose-files">
      {files.map(({ filename, size }, index) => (
        <Chip label={`${filename} · ${formatFileSize(size)}`} onRemove={() => remove(index)} />
      ))}
    </Row>
  );
}
