/*
 * Draws the button, preview and remove link with which a form takes one picture and keeps it in
 * the record as a data URL. A chosen file passes a size limit, is read into text and is checked by
 * isPhoto before set stores it under PHOTO_KEY. The stored address comes back as the value prop,
 * which drives the preview.
 */
import { Camera } from 'lucide-preact';
import { readDataUrl } from '#core/files/pictures.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import type { FieldControlProps } from '../../forms/plain-form.ts';
import './delivery-photo.css';

export const PHOTO_KEY = 'Photo';

const MOST_BYTES = 5 * 1024 * 1024;

/** Only a raster picture that is held in the record itself is ever drawn. */
export const isPhoto = (address: string) => /^data:image\/(png|jpeg|webp|gif);base64,/.test(address);

export function DeliveryPhoto({ label, value, set }: FieldControlProps) {
  async function take([file]: File[]) {
    if (!file) return;
    // The size is tested first, so a file over the limit is never read; address is then false and
    // the size message follows.
    const address = file.size <= MOST_BYTES && (await readDataUrl(file));
    if (address && isPhoto(address)) set({ [PHOTO_KEY]: address });
    else if (file.size > MOST_BYTES) toast(lang('Image too large (max 5MB)', 'Picha kubwa sana (max 5MB)'), 'error');
    else toast(lang('Choose a JPEG, PNG or WebP picture.', 'Chagua picha ya JPEG, PNG au WebP.'), 'error');
  }
  return (
    <Stack gap="small">
      <Row>
        <ChooseFiles accept="image/*" onFiles={take}>
          {(open) => (
            <Button icon={Camera} onClick={open}>
              {label}
            </Button>
          )}
        </ChooseFiles>
        {value && (
          <Button variant="link" onClick={() => set({ [PHOTO_KEY]: '' })}>
            {WORDS.remove()}
          </Button>
        )}
      </Row>
      {value && <img id="crushingDeliveryPhotoPreview" class="delivery-photo" src={value} alt={label} />}
    </Stack>
  );
}
