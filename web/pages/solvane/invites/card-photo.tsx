import { useSignal } from '@preact/signals';
import { useRef } from 'preact/hooks';
import { PHOTO_STYLES } from '#contract/solvane/card-catalogue.ts';
import type { CardStatus } from '#contract/solvane/card.ts';
import { loadPicture, readDataUrl } from '#core/files/pictures.ts';
import { lang } from '#core/language.ts';
import { RadioField } from '#ui/form/choice-field.tsx';
import type { Field } from '#ui/form/field.ts';
import { FileField } from '#ui/form/files/file-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { eventData, signed, type Workspace } from '../event-data.ts';
import { EVENT_WORDS } from '../words.ts';
import { catalogOptions } from './card-data.ts';

const LONGEST_SIDE = 1100;

/** A data address, small enough to send. A PNG stays one, for the sake of cut-out portraits. */
async function readPhotoFile(file: File): Promise<string | undefined> {
  const picture = await loadPicture(await readDataUrl(file));
  if (!picture) return undefined;
  const scale = Math.min(1, LONGEST_SIDE / Math.max(picture.width, picture.height));
  const [width, height] = [Math.round(picture.width * scale), Math.round(picture.height * scale)];
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  canvas.getContext('2d')?.drawImage(picture, 0, 0, width, height);
  return /png$/i.test(file.type) ? canvas.toDataURL('image/png') : canvas.toDataURL('image/jpeg', 0.85);
}

/** Stands in for a photo that is still being read, so that no form is saved without it. */
const UNREAD = 'unread';

export const photoProblem = (photo: string) => photo === UNREAD && lang('Reading photo…', 'Inasoma picha…');

export const couplePhotoLabel = () => lang('Photo of the couple', 'Picha ya wachumba');

export function PhotoFields({ label, photo, style }: { label: string; photo: Field<string>; style: Field<string> }) {
  const [files, hint, problem] = [useSignal<File[]>([]), useSignal(''), useSignal('')];
  const latest = useRef<File>(undefined);

  async function choose(chosen: File[]) {
    const [file] = (files.value = chosen);
    latest.current = file;
    photo.value = file ? UNREAD : '';
    hint.value = photoProblem(photo.value) || '';
    problem.value = '';
    const read = file && (await readPhotoFile(file).catch(() => undefined));
    if (!file || latest.current !== file) return;
    photo.value = read ?? '';
    if (read) hint.value = lang('Photo loaded ✓', 'Picha imepakiwa ✓');
    else problem.value = lang('Could not read that photo', 'Imeshindwa kusoma picha');
  }

  return (
    <>
      <FileField
        label={label}
        accept="image/*"
        value={files.value}
        onChange={choose}
        hint={hint.value}
        error={problem.value || false}
        wide
      />
      <RadioField
        field={style}
        label={lang('Photo style', 'Mtindo wa picha')}
        options={catalogOptions(PHOTO_STYLES)}
        wide
      />
    </>
  );
}

export function showCardPhoto({ params }: Workspace, { hasPhoto, photoStyle = 'round' }: CardStatus): void {
  void openFormDialog({
    title: lang('Photo on the cards', 'Picha kwenye kadi'),
    initial: { photo: '', photoStyle },
    validate: ({ photo }) =>
      photoProblem(photo) || (!photo && !hasPhoto && lang('Choose a photo first.', 'Chagua picha kwanza.')),
    submit: ({ photo, ...style }) =>
      eventData.call('PUT /solvane/events/:eventId/cards/photo', {
        params,
        body: signed({ photoBase64: photo || undefined, ...style }),
      }),
    success: EVENT_WORDS.saved(),
    body: ({ fields }) => <PhotoFields label={couplePhotoLabel()} photo={fields.photo} style={fields.photoStyle} />,
  });
}
