/*
 * Lets the user choose a workspace picture, previews it and uploads it. A chosen file takes two
 * routes at once: it is read in the browser as a data URL and sent to the server for a lasting
 * address. Both results go through `hold`, which updates the form control and the browser's
 * storage together.
 */
import { useRef } from 'preact/hooks';
import { MEGABYTE } from '#core/files/file-size.ts';
import { readDataUrl } from '#core/files/pictures.ts';
import { lang } from '#core/language.ts';
import { writeStored } from '#core/storage/storage.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { FieldFrame } from '#ui/form/field-frame.tsx';
import type { Binding } from '#ui/form/field.ts';
import { DropZone } from '#ui/form/files/drop-zone.tsx';
import { useControl } from '#ui/form/use-control.ts';
import { Row } from '#ui/screen/layout.tsx';
import { PicturePreview } from './picture-preview.tsx';
import { uploadFile } from './upload-file.ts';

/**
 * Each key is also the purpose sent with the upload, so a new entry must be a purpose that
 * `uploadFile` accepts.
 */
const PICTURES = {
  logo: { megabytes: 2, storageKey: 'vexla-logo-url' },
  favicon: { megabytes: 1, storageKey: 'vexla-favicon-url' },
  'og-image': { megabytes: 5, storageKey: 'vexla-og-image-url' },
};

interface PictureFieldProps {
  purpose: keyof typeof PICTURES;
  label: string;
  tooLarge: string;
  onRead: (dataUrl: string) => unknown;
}

/** Holds the picture itself at once, and its stored address when the upload has answered. A failed upload is no loss. */
export function PictureField({ purpose, tooLarge, onRead, ...props }: PictureFieldProps & Binding<string>) {
  const control = useControl<string>(props);
  const lastChosen = useRef<File>(null);
  const { megabytes, storageKey } = PICTURES[purpose];

  async function take([file]: File[]) {
    if (!file) return;
    // A file of exactly the limit passes. A refused file returns before `lastChosen` changes, so
    // an upload already under way for the former choice may still deliver its address.
    if (file.size > megabytes * MEGABYTE) return toast(tooLarge, 'error');
    lastChosen.current = file;
    // If a second file is chosen while the first is uploading, the first one's late address is
    // dropped here instead of replacing the newer picture.
    const hold = (address: string) => {
      if (lastChosen.current !== file) return;
      control.set(address);
      writeStored(storageKey, address);
    };

    // Started before the read is awaited, so the two run side by side. Its answer is awaited last,
    // so the stored address replaces the data URL even when the upload finishes first.
    const upload = uploadFile(file, purpose);
    const dataUrl = await readDataUrl(file);
    if (dataUrl) {
      hold(dataUrl);
      onRead(dataUrl);
    }
    const stored = await upload;
    if (stored.ok) hold(stored.data);
  }

  return (
    <FieldFrame of={{ wide: true, ...props }} control={control}>
      <Row wrap={false}>
        <PicturePreview address={control.value} alt={props.label} shape={purpose === 'og-image' ? 'wide' : 'square'} />
        <DropZone
          accept="image/png,image/jpeg,image/webp,image/gif"
          note={lang(`PNG, JPEG or WebP, up to ${megabytes} MB`, `PNG, JPEG au WebP, hadi MB ${megabytes}`)}
          input={control.attributes}
          onFiles={(files) => void take(files)}
        />
      </Row>
    </FieldFrame>
  );
}
