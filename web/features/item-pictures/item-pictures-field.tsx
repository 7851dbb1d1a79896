/*
 * Lets a form hold up to ten picture addresses, uploading files one after another and keeping the
 * address that comes back for each. Dropped, chosen and pasted files take the same path: shrink,
 * check against the limits, upload, append to the field, then report the batch in a toast and
 * under the field. While a batch runs, the control is given a problem to report. The order of the
 * array carries meaning, since the first address is marked as the primary picture.
 */
import { useSignal } from '@preact/signals';
import { X } from 'lucide-preact';
import { counted } from '#contract/wording.ts';
import { MEGABYTE } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { tenantId } from '#core/session/session-store.ts';
import { pictureAddress } from '#features/item-catalogue/catalogue.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { FieldFrame } from '#ui/form/field-frame.tsx';
import type { Field } from '#ui/form/field.ts';
import { DropZone, usePastedPictures } from '#ui/form/files/drop-zone.tsx';
import { useControl } from '#ui/form/use-control.ts';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { shrinkToFit } from '#widgets/photo-capture/downscale.ts';
import './item-pictures-field.css';

const MOST_PICTURES = 10;

/** A picture that is only uploaded changes no item yet. */
const uploads = createModuleData({
  supplies: () => ({ tenantId: tenantId() }),
  alwaysInQuery: true,
  changes: { '/inventory/item-images': [] },
});

const MOST_BYTES = 5 * MEGABYTE;

/**
 * Returns the reason for refusing a file, or undefined to let it through. The count is tested
 * first, so with 10 pictures held even an oversized file gets the message about the maximum. A
 * browser leaves the type empty when it cannot tell it, and such a file is refused as not an
 * image.
 */
function refusalOf(file: File, held: number): string | undefined {
  if (held >= MOST_PICTURES) {
    return lang(`Maximum ${MOST_PICTURES} images per item.`, `Picha zisizidi ${MOST_PICTURES} kwa bidhaa.`);
  }
  if (file.size > MOST_BYTES) return lang('Image too large (max 5 MB).', 'Picha ni kubwa mno (isizidi MB 5).');
  if (!file.type.startsWith('image/'))
    return lang('Only image files are accepted.', 'Mafaili ya picha pekee yanakubaliwa.');
  return undefined;
}

/**
 * A failed request becomes undefined, which the caller counts before going on with the next file.
 */
async function upload(file: File): Promise<string | undefined> {
  const result = await uploads.call('POST /inventory/item-images/upload', { form: { file } });
  return result.ok ? result.data.url : undefined;
}

/**
 * Stays silent when both counts are zero, as when the whole batch was refused before upload.
 * Refusals are left to the field's error line.
 */
function reportBatch(done: number, failed: number): void {
  if (failed > 0)
    toast(lang(`${done} uploaded, ${failed} failed.`, `${done} zimepakiwa, ${failed} zimeshindwa.`), 'error');
  else if (done === 1) toast(lang('Image uploaded.', 'Picha imepakiwa.'));
  else if (done > 1) toast(lang(`${counted(done, 'image')} uploaded.`, `Picha ${done} zimepakiwa.`));
}

function invPreviewImage(address: string) {
  const title = lang('Item image preview', 'Mwonekano wa picha ya bidhaa');
  return openDialog((close) => (
    <Dialog id="invImageLightbox" title={title} size="wide">
      <img class="item-picture-full" src={pictureAddress(address)} alt={title} onClick={() => close()} />
    </Dialog>
  ));
}

function failuresText(failed: number): string {
  return lang(
    `${failed} image(s) failed to upload (max 5MB each).`,
    `Picha ${failed} hazikupakiwa (kila moja isizidi 5MB).`,
  );
}

/** An item's pictures, the first being the primary one. Each is uploaded as it is chosen, dropped or pasted. */
export function ItemPicturesField({ field }: { field: Field<string[]> }) {
  const batchesRunning = useSignal(0);
  const problem = useSignal('');
  // This text serves twice, as the control's problem and as the drop zone's title.
  const uploading = batchesRunning.value > 0 ? lang('Uploading…', 'Inapakia…') : undefined;
  const look = { id: 'itemImageInput', label: lang('Pictures', 'Picha'), wide: true, error: problem.value };
  // A save in the middle of an upload would leave that picture out.
  const control = useControl({ ...look, field }, { problem: () => uploading });

  async function addPictures(files: File[]) {
    let [done, failed, tooLarge, refusal] = [0, 0, 0, ''];
    problem.value = '';
    // A counter rather than a flag, because a paste can start while dropped files are still going
    // up. With two batches running, the first to end takes it from 2 to 1 and the field still
    // counts as uploading.
    batchesRunning.value += 1;
    for (const chosen of files) {
      const file = await shrinkToFit(chosen, MOST_BYTES);
      // The result of the shrinking is what gets checked, not the chosen file. The held count is
      // read anew for each file: with 9 held, once the first of three files is uploaded the other
      // two are refused.
      const refused = refusalOf(file, field.value.length);
      const url = refused ? undefined : await upload(file);
      // Overlapping batches can both pass the check at 9 held and then both append, so the cut
      // keeps the list at 10. The field is read again after the upload, which preserves a removal
      // made meanwhile.
      if (url) field.value = [...field.value, url].slice(0, MOST_PICTURES);
      if (url) done += 1;
      else if (refused) refusal = refused;
      else failed += 1;
      if (file.size > MOST_BYTES) tooLarge += 1;
    }
    batchesRunning.value -= 1;
    const lost = failed + tooLarge;
    // Only the last refusal is kept, so several refused files give one sentence. A file still over
    // 5 MB sets the refusal and also counts as lost, and both sentences are then joined.
    problem.value = [refusal, lost > 0 && failuresText(lost)].filter(Boolean).join(' ');
    reportBatch(done, failed);
  }

  usePastedPictures((pictures) => void addPictures(pictures));

  const invitation = lang('Drop, paste or choose pictures', 'Dondosha, bandika au chagua picha');
  return (
    <FieldFrame of={look} control={control}>
      {field.value.length > 0 && (
        <ul id="itemImagePreviews" class="item-pictures plain-list">
          {field.value.map((address, index) => (
            <li key={address}>
              <button
                type="button"
                class="item-picture"
                title={lang('Click to preview', 'Bofya kuona')}
                onClick={() => void invPreviewImage(address)}
              >
                <img
                  src={pictureAddress(address)}
                  alt={lang(`item image ${index + 1}`, `picha ya bidhaa ${index + 1}`)}
                />
              </button>
              {index === 0 && <Badge tone="accent">{lang('Primary', 'Kuu')}</Badge>}
              <IconButton
                icon={X}
                size="small"
                variant="secondary"
                label={WORDS.remove()}
                onClick={() => {
                  problem.value = '';
                  // Assigns a new array instead of changing the held one. Removing index 0 makes
                  // the next picture the primary one.
                  field.value = field.value.toSpliced(index, 1);
                }}
              />
            </li>
          ))}
        </ul>
      )}
      <DropZone
        id="itemImageDropZone"
        input={{ id: control.attributes.id }}
        accept="image/*"
        multiple
        title={uploading ?? invitation}
        note={lang(
          'Up to 10, of 5 MB each. The first is shown on documents.',
          'Hadi 10, MB 5 kila moja. Ya kwanza huonekana kwenye hati.',
        )}
        onFiles={(files) => void addPictures(files)}
      />
    </FieldFrame>
  );
}
