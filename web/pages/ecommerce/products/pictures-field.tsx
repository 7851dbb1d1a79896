/*
 * Edits a product's list of picture addresses and uploads new files as they arrive. Chosen,
 * dropped and pasted files take the same path: each is checked, sent, and its address added to the
 * end of the field. Two signals carry the progress, and while an upload runs the control reports a
 * problem. Removing a picture only takes its address out of the field; no request is sent.
 */
import { useSignal } from '@preact/signals';
import { X } from 'lucide-preact';
import { MAX_PICTURE_BYTES } from '#contract/ecommerce/records.ts';
import { uploadWithProgress } from '#core/files/upload.ts';
import { lang } from '#core/language.ts';
import { failureText, type Result } from '#core/requests/request.ts';
import { tenantId } from '#core/session/session-store.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { FieldFrame } from '#ui/form/field-frame.tsx';
import type { Field } from '#ui/form/field.ts';
import { DropZone, usePastedPictures } from '#ui/form/files/drop-zone.tsx';
import { useControl } from '#ui/form/use-control.ts';
import { Thumbnail } from './thumbnail.tsx';

/** The bar's last tenth is the wait for the reply. */
const SENDING_SHARE = 90;

/**
 * Kept outside the component, so a picture uploaded earlier still shows its file name when the
 * editor is opened again. Other pictures show the last part of their address.
 */
const fileNames = new Map<string, string>();

/**
 * Gives undefined for a file that may be sent. A file of exactly the maximum size passes.
 */
function refusalOf({ type, size }: File): string | undefined {
  if (!type.startsWith('image/')) return lang('Only image files are allowed', 'Mafaili ya picha pekee yanaruhusiwa');
  return size > MAX_PICTURE_BYTES ? lang('File too large (max 10MB)', 'Faili ni kubwa mno (isizidi 10MB)') : undefined;
}

/**
 * Meant for a reply that brought no address. A successful one is therefore called invalid, and
 * status 0 means that no answer came.
 */
function reasonOf(result: Result): string {
  if (result.ok || result.status === 200) return lang('invalid response', 'jibu lisilo sahihi');
  return result.status === 0 ? lang('network error', 'hitilafu ya mtandao') : failureText(result);
}

/** The first picture is the main one. Each is uploaded as it is chosen, dropped or pasted. */
export function PicturesField({ field }: { field: Field<string[]> }) {
  // Counts running groups of files, not single files. A second drop during an upload makes it 2,
  // and the field is free again only when both are done.
  const waiting = useSignal(0);
  const sending = useSignal({ name: '', percent: 0 });
  const { name, percent } = sending.value;
  const uploading = waiting.value > 0 ? lang(`Uploading ${name}...`, `Inapakia ${name}...`) : undefined;
  const look = { label: lang('Pictures', 'Picha'), wide: true };
  // A save in the middle of an upload would leave that picture out.
  const control = useControl({ ...look, field }, { problem: () => uploading });

  async function upload(file: File): Promise<void> {
    const refusal = refusalOf(file);
    if (refusal) return toast(refusal, 'error');
    // The bar starts at 20 so that something shows before the first progress report.
    sending.value = { name: file.name, percent: 20 };
    const result = await uploadWithProgress('POST /ecommerce/product-images/upload', {
      query: { tenantId: tenantId() },
      form: { file },
      // With 5 of 10 MB sent the bar stands at 45. With everything sent it stops at 90 until the
      // reply ends the upload.
      onProgress: ({ sent, total }) =>
        (sending.value = { name: file.name, percent: Math.round((sent / total) * SENDING_SHARE) }),
    });
    const url = result.ok && result.data.url;
    if (!url) return toast(lang('Upload failed: ', 'Imeshindwa kupakia: ') + reasonOf(result), 'error');
    fileNames.set(url, file.name);
    // Reads the field after the upload, so a picture removed or added meanwhile is not undone.
    field.value = [...field.value, url];
    return toast(lang('Image uploaded', 'Picha imepakiwa'));
  }

  async function uploadAll(files: File[]): Promise<void> {
    waiting.value += 1;
    // One after another, so the pictures keep the order in which they were chosen and the first
    // can be the main one. A refused or failed file ends only its own turn.
    for (const file of files) await upload(file);
    waiting.value -= 1;
  }

  usePastedPictures((files) => void uploadAll(files));
  return (
    <FieldFrame of={look} control={control}>
      {field.value.length > 0 && (
        <ItemList>
          {field.value.map((picture, index) => (
            <Item
              key={picture}
              leading={<Thumbnail large picture={picture} />}
              title={fileNames.get(picture) ?? picture.split('/').at(-1)}
              trailing={
                <IconButton
                  icon={X}
                  label={WORDS.remove()}
                  onClick={() => (field.value = field.value.toSpliced(index, 1))}
                />
              }
            />
          ))}
        </ItemList>
      )}
      {uploading && <Progress label={uploading} value={percent} detail={`${percent}%`} />}
      <DropZone
        multiple
        id="prodImageDropZone"
        input={{ id: control.attributes.id }}
        accept="image/*"
        title={lang('Drop, paste or choose pictures', 'Dondosha, bandika au chagua picha')}
        note={lang(
          'Up to 10 MB each. The first is the main picture.',
          'Hadi MB 10 kila moja. Ya kwanza ndiyo picha kuu.',
        )}
        onFiles={(files) => void uploadAll(files)}
      />
    </FieldFrame>
  );
}
