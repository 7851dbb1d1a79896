/*
 * Edits one format slot of a campaign channel: its media, headline and primary text. The form
 * starts from the stored slot, filled up with the channel's first copy, and saves through one
 * PATCH while staying open. An upload joins the same path, as it puts the new media into the form
 * and submits it. For Meta, previews can be fetched on request and are drawn as mock-ups below the
 * form.
 */
import { useSignal } from '@preact/signals';
import { Upload } from 'lucide-preact';
import { ADS_MEDIA_ACCEPT, type AdsMedia, mediaLabel, mediaWithIds } from '#contract/ads-manager/media.ts';
import type { SlotPreview } from '#contract/ads-manager/omni-requests.ts';
import type { FormatSlot, OmniChannel } from '#contract/ads-manager/omni.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import { FormMessage } from '#ui/form/form.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { adsData } from '../ads-data.ts';
import { answerOf, savedText, worded } from '../frame/failures.ts';
import { FormPart } from '../frame/tick-chips.tsx';
import { uploadMedia, uploadsInFlight } from '../media/media-library.ts';
import { MediaPreview } from '../media/media-tiles.tsx';
import { AdMockUp } from '../preview/ad-mock-up.tsx';
import { advertiserName } from '../preview/stored-ad.tsx';
import { StateBadge } from './omni-words.tsx';

interface SlotEditorProps {
  omniId: string;
  channel: OmniChannel;
  slot: FormatSlot;
  library: AdsMedia[];
}

export function SlotEditor({ omniId, channel, slot, library }: SlotEditorProps) {
  const [firstCopy] = channel.copy ?? [];
  const params = { omniId, slotKey: slot.slotKey };
  // A stored media id counts only if the library holds it; otherwise the slot starts without
  // media. Texts fall back to the channel's first copy only when the slot has none stored, so a
  // headline saved as empty stays empty. With no stored headline and a first copy of "Sale", the
  // field starts with "Sale".
  const valuesOf = (stored: FormatSlot) => ({
    mediaId: mediaWithIds(library, [stored.mediaId ?? ''])[0]?.mediaId ?? '',
    headline: stored.headline ?? firstCopy?.headline ?? '',
    primaryText: stored.primaryText ?? firstCopy?.primaryText ?? '',
  });
  // Reads the whole campaign, but keeps only the slots of this channel's platform, so a slot of
  // another platform with the same key cannot be taken for this one. Missing channels or slots
  // count as empty lists.
  const readSlots = async () =>
    mapResult(await adsData.call('GET /ads-manager/omni/:omniId/detail', { params: { omniId } }), ({ channels = [] }) =>
      channels.flatMap(({ platform, slots = [] }) => (platform === channel.platform ? slots : [])),
    );
  // valuesOf serves both the first values and the stored record. Using another mapping for one of
  // them would make the inherited copy look like a difference between the form and the stored
  // slot.
  const form = useForm({
    initial: valuesOf(slot),
    record: editedRecord(readSlots, 'slotKey', slot, valuesOf),
    submit: (body) => worded(adsData.call('PATCH /ads-manager/omni/:omniId/slots/:slotKey', { params, body })),
    staysOpen: true,
    onSaved: () => toast(savedText()),
  });
  useUnsavedGuard(() => form.dirty.value);
  const previews = useSignal<SlotPreview[]>([]);
  const { fields } = form;
  // Looked up from the form and not from the slot, so the picture follows a new choice before it
  // is saved.
  const [media] = mediaWithIds(library, [form.values.mediaId]);

  async function upload(files: File[]) {
    // A slot holds one media item, so only the first uploaded file is used. If nothing was added,
    // the form is neither changed nor saved.
    const [added] = await uploadMedia(files);
    if (!added) return;
    fields.mediaId.value = added.mediaId;
    // The id must be in the field before this runs, or the old media would be saved. The submit
    // covers the whole form, so unsaved changes to the texts are saved along with the upload.
    await form.submit();
  }

  // A failed request leaves an empty list, which also removes previews loaded earlier. Saving does
  // not load them again, so the previews on screen stay as they were until the button is pressed.
  async function loadPreviews() {
    previews.value =
      (await answerOf(adsData.rows('GET /ads-manager/omni/:omniId/slots/:slotKey/previews', 'previews', { params }))) ??
      [];
  }

  // The upload button is busy while any upload in the shared set is running, including one started
  // elsewhere. The preview button appears for the meta channel only.
  return (
    <>
      <Row>
        <Text tone="neutral">{dotted(slot.requirement, slot.note)}</Text>
        <StateBadge state={slot.status} />
      </Row>
      <FormPart title={lang('Media', 'Picha au video')}>
        {media ? (
          <MediaPreview media={media} />
        ) : (
          <p class="ads-media-preview">{lang('No media assigned', 'Hakuna picha iliyowekwa')}</p>
        )}
        <SelectField
          aria-label={lang('Media', 'Picha au video')}
          options={[
            { value: '', label: '—' },
            ...library.map((item) => ({ value: item.mediaId, label: mediaLabel(item) })),
          ]}
          field={fields.mediaId}
        />
        <ChooseFiles accept={ADS_MEDIA_ACCEPT} onFiles={upload}>
          {(open) => (
            <Button size="small" icon={Upload} busy={uploadsInFlight.value.size > 0} onClick={open}>
              {lang('Upload for this format', 'Pakia kwa muundo huu')}
            </Button>
          )}
        </ChooseFiles>
      </FormPart>
      <FormPart title={lang('Copy for this format', 'Maandishi ya muundo huu')}>
        <TextField label={lang('Headline', 'Kichwa')} maxLength={120} field={fields.headline} />
        <TextAreaField label={lang('Primary text', 'Maandishi makuu')} field={fields.primaryText} />
      </FormPart>
      <FormMessage form={form} />
      <Row>
        <Button variant="primary" busy={form.busy.value} onClick={form.submit}>
          {WORDS.save()}
        </Button>
        {channel.platform === 'meta' && (
          <Button onClick={loadPreviews}>{lang('Load real Meta previews', 'Onyesha mwonekano halisi wa Meta')}</Button>
        )}
      </Row>
      {previews.value.map(({ name, frame, mediaId = '', ...words }) => (
        <Stack key={name} gap="tight" align="center">
          <Text strong>{name}</Text>
          <AdMockUp
            platform="meta"
            frame={frame}
            advertiser={advertiserName()}
            creative={{ ...words, mediaIds: [mediaId] }}
            library={library}
          />
        </Stack>
      ))}
    </>
  );
}
