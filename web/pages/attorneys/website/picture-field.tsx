/*
 * Shows a text field for a picture's address with an upload link beside its label. Typing goes
 * straight to `onChange`; a chosen file goes through `upload` first and, if that succeeds, its
 * address goes to the newest `onChange`. The value itself stays with the parent in both cases.
 */
import { Upload } from 'lucide-preact';
import { useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { PICTURE_TYPES, uploadAsset, whenOk } from './site-data.ts';

interface PictureFieldProps {
  label: string;
  value: string;
  onChange: (address: string) => void;
  /**
   * Answers the address to put in the field; a failed result leaves the field as it was.
   */
  upload?: (file: File) => Promise<Result<string>>;
  success?: string;
}

/** A picture's address, typed or uploaded. */
export function PictureField({ upload = uploadAsset, success, ...field }: PictureFieldProps) {
  // Others are typed in during an upload, and the first `onChange` knows nothing of that.
  const latest = useRef(field.onChange);
  latest.current = field.onChange;
  // Takes the first file alone, and with an empty choice `file` is undefined, so no request
  // starts.
  const send = ([file]: File[]) =>
    file && runRequest({ request: () => whenOk(upload(file), (address) => latest.current(address)), success });
  const chooser = (
    <ChooseFiles accept={PICTURE_TYPES} onFiles={send}>
      {(open) => (
        <Button size="small" variant="link" icon={Upload} onClick={open}>
          {lang('Upload', 'Pakia')}
        </Button>
      )}
    </ChooseFiles>
  );
  return <TextField {...field} placeholder="https://…" labelAction={chooser} />;
}
