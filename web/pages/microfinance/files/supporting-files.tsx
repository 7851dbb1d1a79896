/*
 * Joins two ways of adding files in one form field: FileField takes the chosen files, and a button
 * beside its label takes a photo through captureToFile.
 */
import { Camera } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import type { Field } from '#ui/form/field.ts';
import { FileField } from '#ui/form/files/file-field.tsx';
import { captureToFile, PICTURES_AND_PDFS } from './uploads.ts';

/** Photos and papers, chosen or taken with the camera. A photo's name starts with `prefix`. */
export function SupportingFilesField({ field, prefix }: { field: Field<File[]>; prefix: string }) {
  const label = lang('Photos and documents', 'Picha na nyaraka');

  async function capture() {
    const photo = await captureToFile(label, prefix);
    // The list is read only after the photo is taken, so files added meanwhile are kept. Without a
    // photo it stays as it was.
    if (photo) field.value = [...field.value, photo];
  }

  const camera = (
    <Button variant="link" size="small" icon={Camera} onClick={capture}>
      {lang('Take photo', 'Piga picha')}
    </Button>
  );
  return <FileField label={label} labelAction={camera} accept={PICTURES_AND_PDFS} multiple field={field} />;
}
