import { useSignal } from '@preact/signals';
import { X } from 'lucide-preact';
import { useEffect } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { api } from '#core/request.ts';
import { tenantId } from '#core/session/session-store.ts';
import { pictureAddress } from '#features/item-catalogue/catalogue.ts';
import { Badge } from '#ui/badge.tsx';
import { DropZone } from '#ui/form/drop-zone.tsx';
import { FieldFrame } from '#ui/form/field-frame.tsx';
import type { Field } from '#ui/form/field.ts';
import { useControl } from '#ui/form/use-control.ts';
import './item-pictures-field.css';

const MOST_PICTURES = 10;
const MAX_BYTES = 5 * 1024 * 1024;

const isPicture = (file: File) => file.type.startsWith('image/');

async function uploadPicture(file: File): Promise<string | undefined> {
  if (file.size > MAX_BYTES) return undefined;
  const body = new FormData();
  body.set('file', file);
  const result = await api.post<{ url?: string }>('/inventory/item-images/upload', body, {
    query: { tenantId: tenantId() },
  });
  return result.ok ? result.data.url : undefined;
}

/** An item's pictures, the first being the primary one. Each is uploaded as it is chosen, dropped or pasted. */
export function ItemPicturesField({ field }: { field: Field<string[]> }) {
  const batchesRunning = useSignal(0);
  const failedCount = useSignal(0);
  const failed = failedCount.value;
  const uploading = lang('Uploading…', 'Inapakia…');
  const look = {
    label: lang('Pictures', 'Picha'),
    wide: true,
    error:
      failed > 0 &&
      lang(
        `${failed} image(s) failed to upload (max 5MB each).`,
        `Picha ${failed} hazikupakiwa (kila moja isizidi 5MB).`,
      ),
  };
  // A save in the middle of an upload would leave that picture out.
  const control = useControl({ ...look, field }, { problem: () => (batchesRunning.value > 0 ? uploading : undefined) });

  async function upload(files: readonly File[]) {
    failedCount.value = 0;
    batchesRunning.value += 1;
    for (const file of files.filter(isPicture)) {
      if (field.value.length >= MOST_PICTURES) break;
      const url = await uploadPicture(file);
      if (url) field.value = [...field.value, url].slice(0, MOST_PICTURES);
      else failedCount.value += 1;
    }
    batchesRunning.value -= 1;
  }

  useEffect(() => {
    function takePasted(event: ClipboardEvent) {
      const pictures = [...(event.clipboardData?.files ?? [])].filter(isPicture);
      if (pictures.length === 0) return;
      event.preventDefault();
      void upload(pictures);
    }
    document.addEventListener('paste', takePasted);
    return () => document.removeEventListener('paste', takePasted);
  }, []);

  return (
    <FieldFrame of={look} control={control}>
      <DropZone
        accept="image/*"
        multiple
        input={{ id: control.attributes.id }}
        title={batchesRunning.value > 0 ? uploading : undefined}
        note={lang(
          'Up to 10 pictures of 5 MB each. You can also paste one.',
          'Hadi picha 10 za MB 5 kila moja. Unaweza pia kubandika.',
        )}
        onFiles={(files) => void upload(files)}
      />
      {field.value.length > 0 && (
        <ul class="item-pictures">
          {field.value.map((address, index) => (
            <li key={address}>
              <img
                src={pictureAddress(address)}
                alt={lang(`item image ${index + 1}`, `picha ya bidhaa ${index + 1}`)}
              />
              {index === 0 && <Badge tone="accent">{lang('Primary', 'Kuu')}</Badge>}
              <button
                type="button"
                title={lang('Remove', 'Ondoa')}
                aria-label={lang('Remove', 'Ondoa')}
                onClick={() => control.set(field.value.toSpliced(index, 1))}
              >
                <X size={14} />
              </button>
            </li>
          ))}
        </ul>
      )}
    </FieldFrame>
  );
}
