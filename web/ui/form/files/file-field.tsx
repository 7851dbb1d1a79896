/*
 * Draws a form field whose value is a list of files. What comes from the drop zone is tested
 * against the allowed kinds and size: files that pass go into the control's value, the others into
 * state of the component. Both lists are shown with remove buttons, and the first refused file
 * gives the field its error, which the control also gets as its problem.
 */
import { Paperclip, X } from 'lucide-preact';
import { useState } from 'preact/hooks';
import { formatFileSize, MEGABYTE } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';
import { IconButton } from '../../actions/button.tsx';
import { WORDS } from '../../common-words.ts';
import { FieldFrame } from '../field-frame.tsx';
import type { Binding } from '../field.ts';
import { useControl, type FieldProps } from '../use-control.ts';
import { DropZone } from './drop-zone.tsx';

interface FileRules {
  /** As in a file input: ".pdf,image/*". */
  accept?: string;
  maxMegabytes?: number;
}

type FileFieldProps = FieldProps & FileRules & Binding<File[]> & { multiple?: boolean; title?: string; note?: string };

function isAccepted(file: File, accept: string): boolean {
  return accept.split(',').some((entry) => {
    const kind = entry.trim().toLowerCase();
    return kind.startsWith('.') ? file.name.toLowerCase().endsWith(kind) : file.type.startsWith(kind.replace('*', ''));
  });
}

function refusalOf(file: File, { accept, maxMegabytes }: FileRules): string | undefined {
  if (accept && !isAccepted(file, accept)) {
    return lang(`${file.name} is not an accepted kind of file.`, `${file.name} si aina ya faili inayokubalika.`);
  }
  // A file of exactly the limit passes. No limit, or 0, lets any size through.
  if (maxMegabytes && file.size > maxMegabytes * MEGABYTE) {
    return lang(`${file.name} is larger than ${maxMegabytes} MB.`, `${file.name} ni kubwa kuliko MB ${maxMegabytes}.`);
  }
  return undefined;
}

interface ChosenFileProps {
  file: File;
  disabled?: boolean | undefined;
  onRemove: () => void;
}

export function ChosenFile({ file, disabled, onRemove }: ChosenFileProps) {
  return (
    <div class="chosen-file">
      <Paperclip size={14} />
      <span class="truncate">{file.name}</span>
      <small class="muted figure">{formatFileSize(file.size)}</small>
      <IconButton
        icon={X}
        size="small"
        label={`${WORDS.remove()} ${file.name}`}
        disabled={disabled}
        onClick={onRemove}
      />
    </div>
  );
}

/**
 * Holds the chosen files: at most one unless `multiple`. Uploading them is the form's `submit`. A refused file stops the
 * save until it is removed or another choice is made, so that nobody takes it for stored.
 */
export function FileField(props: FileFieldProps) {
  const [refused, setRefused] = useState<File[]>([]);
  // Worked out at each render, not stored, so it goes when the refused file is removed and the
  // caller's own error shows again.
  const error = (refused[0] && refusalOf(refused[0], props)) ?? props.error;
  const control = useControl({ ...props, error }, { problem: () => error || undefined });
  const files = control.value;

  function add(offered: File[]) {
    const accepted = offered.filter((file) => !refusalOf(file, props));
    // Replaces the refusals of the choice before, so that a choice which passes clears the error.
    setRefused(offered.filter((file) => !accepted.includes(file)));
    // Without `multiple` the new file takes the place of the held one. When nothing passes, the
    // held files stay as they are.
    if (accepted.length > 0) control.set(props.multiple ? [...files, ...accepted] : accepted);
  }

  return (
    <FieldFrame of={{ wide: true, ...props }} control={control}>
      <DropZone
        accept={props.accept}
        multiple={props.multiple}
        title={props.title}
        note={props.note}
        input={control.attributes}
        onFiles={add}
      />
      {files.map((file) => (
        <ChosenFile
          file={file}
          disabled={props.disabled}
          onRemove={() => control.set(files.filter((other) => other !== file))}
        />
      ))}
      {refused.map((file) => (
        <ChosenFile
          file={file}
          disabled={props.disabled}
          onRemove={() => setRefused(refused.filter((other) => other !== file))}
        />
      ))}
    </FieldFrame>
  );
}
