/*
 * Lists the sizes that the draft's platforms ask for, shows how well its media fills each, and
 * offers to make or upload what is lacking. Making sends all wanted shapes to the AI in one
 * request and uploading sends the user's file, but both end in `pick`, which ties the result to a
 * size in the draft's `slot` map. This work can outlast the choice of main picture, so `pick`
 * checks that the choice still stands. Busy rows are tracked by key, which lets several work at
 * once.
 */
import { useSignal } from '@preact/signals';
import { ADS_MEDIA_ACCEPT, type AdsMedia, isVideo } from '#contract/ads-manager/media.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Text } from '#ui/display/text.tsx';
import { Spinner } from '#ui/feedback/spinner.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { adsData } from '../../ads-data.ts';
import { answerOf } from '../../frame/failures.ts';
import { PlatformMark } from '../../frame/marks.tsx';
import { FormPart } from '../../frame/tick-chips.tsx';
import { shapeNames } from '../../media/fit-words.ts';
import { addToLibrary, uploadMedia } from '../../media/media-library.ts';
import { Thumbnail } from '../../media/media-tiles.tsx';
import { mainMedia, type Slot, slotFill, type SlotFill, slotsOf } from '../draft/slots.ts';
import { distinct } from '../draft/targets.ts';
import type { Flow, OfFlow } from '../flow.ts';

/**
 * A state other than `ok` and `crop` counts as unfilled, and then only `required` decides the
 * word.
 */
function stateText({ required }: Slot, { state, media }: SlotFill): string {
  if (state === 'ok')
    return media?.aiGenerated ? lang('AI made this size', 'AI imetengeneza ukubwa huu') : lang('Fits', 'Inafaa');
  if (state === 'crop') return lang('The platform will crop it', 'Jukwaa litaikata');
  return required ? lang('Needed', 'Inahitajika') : lang('Optional', 'Si lazima');
}

/** What was made for another main picture only stays in the library. */
function pick(flow: Flow, main: AdsMedia, { key }: Slot, media: AdsMedia | undefined): void {
  // `media` is undefined when the AI did not deliver the shape or the upload brought nothing back;
  // the slot then keeps what it had.
  if (!media || mainMedia(flow.draft)?.mediaId !== main.mediaId) return;
  // Spreads the live map, so that picks made for other slots in the meantime stay. The loop in
  // `makeSizes` depends on this, as it calls `pick` once per slot.
  flow.change({ slot: { ...flow.draft.slot, [key]: media.mediaId } });
}

async function makeSizes(flow: Flow, main: AdsMedia, slots: Slot[]): Promise<void> {
  // Only the first accepted shape of a slot is asked for, and each shape once: slots that want A,
  // A and B send A and B, and the one picture in A then fills both slots.
  const shapes = distinct(slots.map(({ accepts }) => accepts[0]));
  const reply = await answerOf(
    adsData.call('POST /ads-manager/media/:mediaId/repurpose', { params: main, body: { shapes } }),
  );
  // Without a reply both lists are empty, so nothing is picked and no count is reported.
  const { media = [], failed = [] } = reply ?? {};
  // The library takes all the new pictures, including those that `pick` then declines.
  addToLibrary(media);
  for (const slot of slots)
    pick(
      flow,
      main,
      slot,
      media.find(({ shape }) => shape === slot.accepts[0]),
    );
  const count = failed.length;
  if (count > 0) {
    toast(
      lang(
        `AI could not make ${count} of the sizes. Try again or upload them.`,
        `AI imeshindwa kutengeneza vipimo ${count}. Jaribu tena au uvipakie.`,
      ),
      'error',
    );
  }
}

/**
 * A slot that is for images only takes JPEG and PNG, and its link speaks of a picture even when
 * the main media is a video.
 */
function UploadLink({
  slot,
  forVideo,
  onFiles,
}: {
  slot: Slot;
  forVideo: boolean;
  onFiles: (files: File[]) => unknown;
}) {
  const shape = shapeNames.label(slot.accepts[0]);
  return (
    <ChooseFiles accept={slot.imageOnly ? 'image/jpeg,image/png' : ADS_MEDIA_ACCEPT} onFiles={onFiles}>
      {(open) => (
        <Button variant="link" size="small" onClick={open}>
          {forVideo && !slot.imageOnly
            ? lang(`Upload a ${shape} video`, `Pakia video ${shape}`)
            : lang(`Upload a ${shape} picture`, `Pakia picha ${shape}`)}
        </Button>
      )}
    </ChooseFiles>
  );
}

export function Sizes({ flow }: OfFlow) {
  const busyKeys = useSignal<string[]>([]);
  const { draft } = flow;
  const main = mainMedia(draft);
  const rows = slotsOf(draft).map((slot) => ({ slot, fill: slotFill(draft, slot) }));
  if (!main || rows.length === 0) return null;
  // `imageAi` is unknown until the AI has first replied, so making is offered unless a reply has
  // said no. A video cannot be remade into other shapes here.
  const mayMake = !isVideo(main) && draft.ai?.imageAi !== false;
  // Slots that the platform would crop count as lacking too, not just the empty ones.
  const lacking = rows.filter(({ fill }) => fill.state !== 'ok').map(({ slot }) => slot);

  // `work` has already started when it is passed in; this only marks its rows until it ends. Keys
  // are added to and taken from the current list, so if A and then B start, the end of A leaves B
  // marked.
  async function whileBusy(slots: Slot[], work: Promise<void>) {
    const keys = slots.map(({ key }) => key);
    busyKeys.value = [...busyKeys.value, ...keys];
    await work;
    busyKeys.value = busyKeys.value.filter((key) => !keys.includes(key));
  }

  const makeLink = (label: string, slots: Slot[]) => (
    <Button
      variant="link"
      size="small"
      busyLabel={lang('Making…', 'Inatengeneza…')}
      onClick={() => whileBusy(slots, makeSizes(flow, main, slots))}
    >
      {label}
    </Button>
  );
  // One slot takes one file, so only the first result is used; an empty result gives undefined,
  // which `pick` ignores.
  const upload = async (slot: Slot, files: File[]) => pick(flow, main, slot, (await uploadMedia(files))[0]);

  return (
    <FormPart
      title={lang('Sizes for each platform', 'Vipimo vya kila jukwaa')}
      aside={
        mayMake &&
        lacking.length > 1 &&
        makeLink(lang('Make all sizes with AI', 'Tengeneza vipimo vyote kwa AI'), lacking)
      }
    >
      {rows.map(({ slot, fill }) => (
        <div key={slot.key} class="flow-line">
          <Thumbnail media={fill.media} />
          <PlatformMark platform={slot.platform} />
          <div class="flow-grow">
            <Text strong block>
              {slot.label}
            </Text>
            <Text size="small" tone={fill.state === 'missing' && slot.required ? 'danger' : 'neutral'}>
              {slot.accepts.map((shape) => shapeNames.label(shape)).join(' / ')} · {stateText(slot, fill)}
            </Text>
            {fill.state !== 'ok' && !busyKeys.value.includes(slot.key) && (
              <Row gap="medium">
                {mayMake && makeLink(lang('Make with AI', 'Tengeneza kwa AI'), [slot])}
                <UploadLink
                  slot={slot}
                  forVideo={isVideo(main)}
                  onFiles={(files) => whileBusy([slot], upload(slot, files))}
                />
              </Row>
            )}
          </div>
          {busyKeys.value.includes(slot.key) && <Spinner />}
        </div>
      ))}
      {isVideo(main) && lacking.length > 0 && (
        <Text size="small" tone="neutral">
          {lang(
            'AI does not re-cut videos. Upload the shape a platform needs, or let the platform crop.',
            'AI haikati video upya. Pakia umbo ambalo jukwaa linahitaji, au acha jukwaa likate.',
          )}
        </Text>
      )}
    </FormPart>
  );
}
