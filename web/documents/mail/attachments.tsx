/*
 * Shows a field's files as removable badges beside a button that opens a hidden file input. Chosen
 * files go through `admit` together with those already held; the list it returns replaces the
 * field's value, and its refusal text appears below. The files live in the caller's field, the
 * refusal only in this component.
 */
import { Paperclip } from 'lucide-preact';
import { useRef, useState } from 'preact/hooks';
import { formatFileSize } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import type { Field } from '#ui/form/field.ts';
import { Row } from '#ui/screen/layout.tsx';
import { addAttachments } from './attachment-limits.ts';

interface AttachmentsProps {
  field: Field<File[]>;
  /** Decides which of the chosen files fit, in place of the usual limits. */
  admit?: (attached: File[], chosen: File[]) => { files: File[]; refusal: string };
}

export function Attachments({ field, admit = addAttachments }: AttachmentsProps) {
  const chooser = useRef<HTMLInputElement>(null);
  const [refusal, setRefusal] = useState('');

  function take(input: HTMLInputElement) {
    // The spread copies the input's file list into an array, which clearing the input below leaves
    // untouched.
    const outcome = admit(field.value, [...(input.files ?? [])]);
    field.value = outcome.files;
    setRefusal(outcome.refusal);
    // So that the same file can be chosen again.
    input.value = '';
  }

  function remove(file: File) {
    // Compares the objects themselves, so another file with the same name stays.
    field.value = field.value.filter((other) => other !== file);
    // An earlier refusal may no longer hold once a file is gone.
    setRefusal('');
  }

  return (
    <>
      <Row id="vdmFiles">
        <Button size="small" icon={Paperclip} onClick={() => chooser.current?.click()}>
          {lang('Attach files', 'Ambatisha faili')}
        </Button>
        {field.value.map((file) => (
          <Badge icon={Paperclip} onRemove={() => remove(file)}>
            {`${file.name} · ${formatFileSize(file.size)}`}
          </Badge>
        ))}
        <input
          ref={chooser}
          id="vdmFileInput"
          type="file"
          multiple
          hidden
          onChange={(event) => take(event.currentTarget)}
        />
      </Row>
      {refusal && <Notice tone="danger">{refusal}</Notice>}
    </>
  );
}
