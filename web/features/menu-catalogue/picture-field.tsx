/*
 * Lets a form choose, preview and remove an item's picture. The picture lives in the field itself
 * as a data URL, so nothing is uploaded from here, and emptying the field removes it.
 */
import { ImagePlus } from 'lucide-preact';
import { MEGABYTE } from '#core/files/file-size.ts';
import { readDataUrl } from '#core/files/pictures.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import type { Field } from '#ui/form/field.ts';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { shrinkToFit } from '#widgets/photo-capture/downscale.ts';
import { ItemPicture, type Pictured } from './item-picture.tsx';

const MOST_PICTURE_BYTES = 5 * MEGABYTE;

export function PictureField({ field, entry }: { field: Field<string>; entry: Pictured }) {
  async function take([chosen]: File[]) {
    // An empty choice leaves the present picture alone.
    if (!chosen) return;
    // Shrinking comes before the check, so a picture above 5 MB is refused only if it is still too
    // large afterwards.
    const file = await shrinkToFit(chosen, MOST_PICTURE_BYTES);
    if (file.size > MOST_PICTURE_BYTES) {
      toast(lang('Image too large (max 5MB)', 'Picha kubwa sana (max 5MB)'), 'error');
      return;
    }
    // If the file can't be read, the earlier picture stays.
    field.value = (await readDataUrl(file)) ?? field.value;
  }

  return (
    <Row>
      {field.value && <ItemPicture item={entry} size="preview" />}
      <ChooseFiles id="catalogImgInput" accept="image/png,image/jpeg,image/webp,image/gif" onFiles={take}>
        {(open) => (
          <Button size="small" icon={ImagePlus} onClick={open}>
            {lang('Choose picture', 'Chagua picha')}
          </Button>
        )}
      </ChooseFiles>
      {field.value && (
        <Button size="small" variant="ghost" onClick={() => (field.value = '')}>
          {WORDS.remove()}
        </Button>
      )}
    </Row>
  );
}
