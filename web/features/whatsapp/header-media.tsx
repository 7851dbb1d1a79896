/*
 * Lets the user choose a file for the top of a message, uploads it at once and puts the resulting
 * address in the given field. The field stays null until an upload has succeeded, while progress
 * and failure live in a local status text. A ref to the newest file decides whether a reply still
 * counts.
 */
import { Paperclip } from 'lucide-preact';
import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { tenantId } from '#core/session/session-store.ts';
import { messagingChecks } from '#features/messaging-data.ts';
import { Button } from '#ui/actions/button.tsx';
import type { Field } from '#ui/form/field.ts';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import { Row } from '#ui/screen/layout.tsx';

export interface HeaderMedia {
  url: string;
  filename: string;
}

/**
 * The labels are functions, so their language is settled when they are shown and not when the
 * module loads.
 */
const KINDS = {
  IMAGE: { accept: 'image/*', label: () => lang('Image for the top of the message', 'Picha ya juu ya ujumbe') },
  VIDEO: { accept: 'video/*', label: () => lang('Video for the top of the message', 'Video ya juu ya ujumbe') },
  DOCUMENT: {
    accept: 'application/pdf',
    label: () => lang('File (PDF) for the top of the message', 'Faili (PDF) la juu ya ujumbe'),
  },
};

/** Uploads the file that a template's header shows. Key it by the template, so that a late upload is dropped with it. */
export function HeaderMediaField({ format, field }: { format: keyof typeof KINDS; field: Field<HeaderMedia | null> }) {
  const [status, setStatus] = useState('');
  const latest = useRef<File>(undefined);
  // Unmounting clears the ref, so a reply that arrives afterwards matches no file and leaves the
  // field alone.
  useLayoutEffect(() => () => void (latest.current = undefined), []);

  async function upload([file]: File[]) {
    if (!file) return;
    latest.current = file;
    // The former attachment goes first, so it cannot pass for the new file while that is uploading
    // or after it has failed.
    field.value = null;
    setStatus(lang('Uploading…', 'Inapakia…'));
    const result = await messagingChecks.call('POST /social-media/media/upload', {
      query: { tenantId: tenantId() },
      form: { file },
    });
    // If file B is chosen while A is uploading, A's reply finds B in the ref and stops here,
    // whichever reply comes first.
    if (latest.current !== file) return;
    if (result.ok && result.data.url) {
      field.value = { url: result.data.url, filename: result.data.filename || file.name };
      return;
    }
    const wording = {
      opening: lang('Upload failed: ', 'Imeshindwa kupakia: '),
      fallback: lang('unknown', 'haijulikani'),
      unreachable: lang('Upload error', 'Hitilafu ya kupakia'),
    };
    // A reply can be `ok` and still have no address, so it is marked as failed before its text is
    // made.
    setStatus(failureText({ ...result, ok: false }, wording));
  }

  return (
    <Row>
      <ChooseFiles accept={KINDS[format].accept} onFiles={upload}>
        {(open) => (
          <Button icon={Paperclip} onClick={open}>
            {KINDS[format].label()}
          </Button>
        )}
      </ChooseFiles>
      <span class="muted" role="status">
        {field.value ? lang('Attached: ', 'Imeambatishwa: ') + (field.value.filename || 'file') : status}
      </span>
    </Row>
  );
}
