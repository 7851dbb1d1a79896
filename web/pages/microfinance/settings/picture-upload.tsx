/*
 * Shows the current picture above a drop zone and stores a newly chosen one in two steps: `upload`
 * yields an address, then `keep` saves it. The caller supplies both steps, so the same component
 * serves different kinds of picture.
 */
import { useSignal } from '@preact/signals';
import { lang } from '#core/language.ts';
import { failureText, type Result } from '#core/requests/request.ts';
import { markLetterheadChanged } from '#documents/letterhead/tenant-context.ts';
import { PicturePreview } from '#features/workspace-images/picture-preview.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DropZone } from '#ui/form/files/drop-zone.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { notSaved } from './settings-form.ts';

interface PictureUploadProps {
  label: string;
  shape: 'wide' | 'signature';
  address: string;
  empty: string;
  success: string;
  upload: (file: File) => Promise<Result<string>>;
  /** Stores the address of the uploaded picture. */
  keep: (address: string) => Promise<Result>;
}

/** A logo, a seal or a signature. It is saved as soon as it is chosen, apart from the form around it. */
export function PictureUpload({ label, shape, address, empty, success, upload, keep }: PictureUploadProps) {
  const status = useSignal('');

  async function take(file: File) {
    status.value = lang('Uploading…', 'Inapakia…');
    const uploaded = await upload(file);
    // A failed upload is passed on as the result, so `keep` is skipped and the single check below
    // covers both steps.
    const saved = uploaded.ok ? await keep(uploaded.data) : uploaded;
    // Emptied on failure, or the note would go on saying that the upload is running.
    status.value = saved.ok ? `${file.name} • ${lang('uploaded', 'imepakiwa')}` : '';
    if (!saved.ok) return toast(failureText(saved, notSaved()), 'error');
    // Comes after the check, so the letterhead is marked as changed once the new address has been
    // stored.
    markLetterheadChanged();
    toast(success);
  }

  return (
    <Stack gap="small">
      <PicturePreview shape={shape} address={address} alt={label} empty={empty} />
      <DropZone accept="image/*" title={label} note={status.value} onFiles={([file]) => file && void take(file)} />
    </Stack>
  );
}
