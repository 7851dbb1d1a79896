/*
 * Lets a form hold photos and PDFs as text inside the record, next to references typed by hand.
 * Offered files are encoded as strings, and those that cannot be taken are listed as refused and
 * kept out of the value. The form's value for attachments is a list of strings, and `asRefs`
 * brings whatever a record or a form holds into that shape. The two field builders differ in what
 * they send: one passes on the attachments, the other joins typed references with the files that
 * the record had.
 */
import { Paperclip, X } from 'lucide-preact';
import { useState } from 'preact/hooks';
import { listIn, textIn } from '#contract/fleet/record-types.ts';
import { MEGABYTE } from '#core/files/file-size.ts';
import { readDataUrl } from '#core/files/pictures.ts';
import { lang } from '#core/language.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { FieldFrame } from '#ui/form/field-frame.tsx';
import type { Field } from '#ui/form/field.ts';
import { DropZone } from '#ui/form/files/drop-zone.tsx';
import { ChosenFile } from '#ui/form/files/file-field.tsx';
import { useControl } from '#ui/form/use-control.ts';
import { resizeFile } from '#widgets/photo-capture/downscale.ts';
import { humanDisplay } from '../register/display.ts';
import { handle, text } from './fields.tsx';
import type { FormField } from './form-spec.ts';

const LARGEST_PDF = 2 * MEGABYTE;

/**
 * Accepts one string, a list or nothing: 'a' gives ['a'], while '' and undefined give []. Entries
 * that are not text are dropped, among them the undefined that `encoded` returns for a refused
 * file.
 */
const asRefs = (value: unknown) =>
  [value]
    .flat()
    .filter((ref) => typeof ref === 'string')
    .filter(Boolean);
const isFile = (ref: string) => ref.startsWith('data:');

/**
 * An undefined result means refused. Images are resized instead of being measured here, so the
 * limit holds for PDFs alone, and a PDF of exactly that size still passes.
 */
async function encoded(file: File): Promise<string | undefined> {
  if (file.type.startsWith('image/')) return resizeFile(file);
  return file.type === 'application/pdf' && file.size <= LARGEST_PDF ? readDataUrl(file) : undefined;
}

/** Photos and PDFs that are kept inside the record. */
export function FilesField({
  label,
  field,
  single,
}: {
  label: string;
  field: Field<string[]>;
  single?: boolean | undefined;
}) {
  const [refused, setRefused] = useState<File[]>([]);
  const refusal =
    refused.length > 0
      ? lang('Attach a photo, or a PDF of at most 2 MB.', 'Ambatisha picha, au PDF isiyozidi MB 2.')
      : undefined;
  const control = useControl({ label, field, error: refusal ?? false }, { problem: () => refusal });

  async function add(offered: File[]) {
    const read = await Promise.all(offered.map(encoded));
    const added = asRefs(read);
    // Promise.all keeps the order of `offered`, so the same index joins a file to its result. Each
    // new offer replaces the refusals of the one before.
    setRefused(offered.filter((_file, index) => !read[index]));
    // With `single` a new file takes the place of the old one. If everything was refused, the
    // value is left as it was.
    if (added.length > 0) control.set(single ? added.slice(0, 1) : [...field.value, ...added]);
  }

  return (
    <FieldFrame of={{ label, wide: true }} control={control}>
      <DropZone accept="image/*,.pdf" multiple={!single} input={control.attributes} onFiles={add} />
      {control.value.map((ref, index) => (
        <div class="chosen-file">
          <Paperclip size={14} />
          <span class="truncate">{humanDisplay(ref)}</span>
          <IconButton
            icon={X}
            size="small"
            label={`${WORDS.remove()} ${index + 1}`}
            onClick={() => control.set(control.value.toSpliced(index, 1))}
          />
        </div>
      ))}
      {refused.map((file) => (
        <ChosenFile file={file} onRemove={() => setRefused(refused.filter((other) => other !== file))} />
      ))}
    </FieldFrame>
  );
}

/** A list of attached files, or with `single` one. */
export function files(name: string, label: string, { single = false } = {}): FormField {
  return {
    name,
    label,
    load: (record) => ({ [name]: asRefs(Reflect.get(record, name)) }),
    // With `single` a plain string is sent, '' when there is no file. `load` takes that string as
    // readily as a list.
    send: (values) => ({ [name]: single ? (asRefs(values[name])[0] ?? '') : values[name] }),
    draw: (form) => <FilesField label={label} field={handle(form, name, asRefs)} single={single} />,
  };
}

/** References typed with commas between them. Files that the record already holds stay with it. */
export function references(name: string, label: string): FormField {
  return {
    ...text(name, label, { wide: true }),
    // A data URL has a comma of its own before its content, so splitting the typed text would cut
    // it in two. Files therefore go to `keptFiles`, out of the text, and `send` adds them again
    // after the typed references.
    load(record) {
      const refs = asRefs(listIn(record, name));
      return { [name]: refs.filter((ref) => !isFile(ref)).join(', '), keptFiles: refs.filter(isFile) };
    },
    send: (values) => ({
      [name]: [
        ...asRefs(
          textIn(values, name)
            .split(',')
            .map((ref) => ref.trim()),
        ),
        ...asRefs(values.keptFiles),
      ],
    }),
  };
}
