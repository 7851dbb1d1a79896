import { Camera } from 'lucide-preact';
import { base64ToBytes } from '#core/files/base64.ts';
import { openUploadedFile } from '#core/files/open-uploaded-file.ts';
import { loadPicture, readDataUrl } from '#core/files/pictures.ts';
import { lang } from '#core/language.ts';
import { openExternal } from '#core/outside-text/safe-url.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import type { Field } from '#ui/form/field.ts';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { toDataUrl } from '#widgets/photo-capture/downscale.ts';
import './activity-photos.css';

// Photos travel with every save of the farm records, so they are few and small.
const MOST_PHOTOS = 4;
const LONGEST_SIDE = 640;

const photoName = (position: number) => lang(`Photo ${position + 1}`, `Picha ${position + 1}`);

async function shrink(file: File): Promise<string | undefined> {
  const picture = await loadPicture(await readDataUrl(file));
  return picture && toDataUrl(picture, picture.naturalWidth, picture.naturalHeight, { longestSide: LONGEST_SIDE });
}

function openPhoto(source: string): unknown {
  const base64 = /^data:image\/[\w+.-]+;base64,([\w+/]+=*)$/u.exec(source)?.[1];
  return base64 ? openUploadedFile(new Blob([base64ToBytes(base64)]), 'photo') : openExternal(source);
}

export function PhotoGrid({ images }: { images: readonly string[] }) {
  return (
    <div class="farm-photos">
      {images.map((source, position) => (
        <button key={position} type="button" class="farm-photo-link" onClick={() => openPhoto(source)}>
          <img src={source} alt={photoName(position)} />
        </button>
      ))}
    </div>
  );
}

export function PhotosField({ field }: { field: Field<string[]> }) {
  async function add(files: File[]) {
    const photos = await Promise.all(files.map(shrink));
    const all = [...field.value, ...photos.filter((photo) => photo !== undefined)];
    field.value = all.slice(0, MOST_PHOTOS);
    if (photos.includes(undefined)) toast(lang('That file is not a picture.', 'Faili hilo si picha.'), 'error');
    else if (all.length > MOST_PHOTOS) {
      toast(lang(`An activity keeps ${MOST_PHOTOS} photos.`, `Shughuli huhifadhi picha ${MOST_PHOTOS}.`), 'warning');
    }
  }

  return (
    <Stack gap="small" class="is-wide">
      <div class="farm-photos">
        {field.value.map((source, position) => (
          <Stack key={position} gap="tight">
            <img src={source} alt={photoName(position)} />
            <Button variant="ghost" size="small" onClick={() => (field.value = field.value.toSpliced(position, 1))}>
              {WORDS.remove()}
            </Button>
          </Stack>
        ))}
      </div>
      <ChooseFiles accept="image/*" multiple onFiles={add}>
        {(choose) => (
          <Row>
            <Button icon={Camera} disabled={field.value.length >= MOST_PHOTOS} onClick={choose}>
              {lang('Add photos', 'Ongeza picha')}
            </Button>
          </Row>
        )}
      </ChooseFiles>
    </Stack>
  );
}
