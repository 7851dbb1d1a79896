/*
 * Lets the user choose, upload or generate the media of an ad, and edit what hangs on that choice:
 * carousel cards and the picture for Stories. A click or a finished upload becomes a new list of
 * media ids, which the slot helpers turn into draft changes. Drafts that take several items keep
 * an ordered list, while others hold a single choice. Tiles are checked against the specs of the
 * draft, and the worst problem found is shown as a badge.
 */
import { Sparkles } from 'lucide-preact';
import { useRef } from 'preact/hooks';
import { platformLabel } from '#contract/ads-manager/account.ts';
import { blocks } from '#contract/ads-manager/media-rules.ts';
import { type AdsMedia, mediaLabel, mediaWithIds } from '#contract/ads-manager/media.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { PlatformMark } from '../../frame/marks.tsx';
import { FormPart } from '../../frame/tick-chips.tsx';
import { fitCodes, limitsLine, problemText } from '../../media/fit-words.ts';
import { idsOf, mediaLibrary, uploadMedia } from '../../media/media-library.ts';
import { LibraryTile, Thumbnail, TileGrid, UploadZone } from '../../media/media-tiles.tsx';
import { drawPicture } from '../assist/compose.ts';
import type { Draft } from '../draft/draft.ts';
import { specsOf, worstFit } from '../draft/media-fit.ts';
import { addMedia, chooseMedia, mayUse, takesSeveral } from '../draft/slots.ts';
import { chooseArrived, type OfFlow } from '../flow.ts';

const MOST_TILES = 30;

export function MediaStrip({ flow }: OfFlow) {
  const { draft } = flow;
  const { mediaIds } = draft;
  const specs = specsOf(draft);
  const isMulti = takesSeveral(draft);
  // The index is the position in the whole library, so items that mayUse rejects still count
  // toward the 30. Chosen media stay visible beyond that limit: if the item at index 35 is chosen,
  // it is offered after the first 30, and the user can still untick it.
  const offered = draft.library.filter(
    (media, index) => mayUse(draft, media) && (index < MOST_TILES || mediaIds.includes(media.mediaId)),
  );

  function toggle({ mediaId }: AdsMedia) {
    // A shorter list after filtering means the item was already chosen. With [a, b], clicking b
    // leaves [a] and stores that; clicking c removes nothing, so c is added.
    const rest = mediaIds.filter((id) => id !== mediaId);
    flow.change(rest.length < mediaIds.length ? chooseMedia(draft, rest) : addMedia(draft, [mediaId]));
  }

  // Remembers the array of the newest upload. Comparing by identity tells uploads apart even when
  // they contain the same files.
  const latestFiles = useRef<File[]>(undefined);
  async function upload(files: File[]) {
    latestFiles.current = files;
    const added = idsOf(await uploadMedia(files));
    // Reads flow.draft rather than the draft of this render, because the format may have changed
    // during the upload. Where several items fit, the results of every upload are added. Where one
    // fits, the last file of the batch is taken, and an upload that yields no ids changes nothing.
    if (takesSeveral(flow.draft)) flow.change(addMedia(flow.draft, added));
    // Of two uploads on their way, the later one was meant, whichever arrives first.
    else if (added.length > 0 && latestFiles.current === files) chooseArrived(flow, draft, added.slice(-1));
  }

  function tileOf(media: AdsMedia) {
    const fit = worstFit(specs, media);
    // Counts from 1, and gives 0 for media that are not chosen because indexOf answers -1. A draft
    // with several items passes the number on to the tile; a single choice passes just true or
    // false.
    const place = mediaIds.indexOf(media.mediaId) + 1;
    // A problem that blocks the media is marked as danger and also makes the tile unfit. Others
    // give a warning.
    const badge = fit && (
      <Badge
        tone={blocks(fit.problem) ? 'danger' : 'warning'}
        title={`${platformLabel(fit.spec.platform)}: ${problemText(fit.problem)}`}
      >
        {fitCodes.label(fit.problem.code)}
      </Badge>
    );
    return (
      <LibraryTile
        key={media.mediaId}
        media={media}
        chosen={isMulti ? place : place > 0}
        badge={badge}
        unfit={fit && blocks(fit.problem)}
        onClick={() => toggle(media)}
      />
    );
  }

  // Loaded waits for the media library, but its child ignores the value and draws from
  // draft.library, which has been filtered above.
  return (
    <FormPart
      title={lang('Picture or video', 'Picha au video')}
      aside={
        <Button
          variant="link"
          size="small"
          icon={Sparkles}
          busyLabel={lang('Making your picture…', 'Inatengeneza picha yako…')}
          onClick={() => drawPicture(flow)}
        >
          {lang('Make a picture with AI', 'Tengeneza picha kwa AI')}
        </Button>
      }
    >
      <UploadZone title={lang('Upload', 'Pakia')} onFiles={upload} />
      <Loaded resource={mediaLibrary()}>{() => <TileGrid small>{offered.map(tileOf)}</TileGrid>}</Loaded>
      {specs.map((spec) => (
        <div key={spec.platform} class="flow-line">
          <PlatformMark platform={spec.platform} />
          <Text size="small" tone="neutral">
            {limitsLine(spec)}
          </Text>
        </div>
      ))}
    </FormPart>
  );
}

/**
 * Draws one row per card, in the order of the cards, and nothing when there are none. Rows are
 * keyed by media id, so a row keeps its inputs when cards move.
 */
export function CarouselCards({ flow }: OfFlow) {
  const { cards, library } = flow.draft;
  return cards.map((card, index) => {
    // Copies the card and the array through with(), leaving the draft's own values untouched.
    // Fields not named in the changes keep what they had.
    const edit = (changes: Partial<Draft['cards'][number]>) =>
      flow.change({ cards: cards.with(index, { ...card, ...changes }) });
    const headline = lang(`Headline of card ${index + 1}`, `Kichwa cha kadi ${index + 1}`);
    return (
      <div key={card.mediaId} class="flow-line">
        <Thumbnail media={mediaWithIds(library, [card.mediaId])[0]} />
        <TextField
          class="flow-grow"
          aria-label={headline}
          placeholder={headline}
          maxLength={40}
          value={card.headline}
          onChange={(text) => edit({ headline: text })}
        />
        <TextField
          class="flow-grow"
          type="url"
          aria-label={lang(`Link of card ${index + 1}`, `Kiungo cha kadi ${index + 1}`)}
          placeholder="https://"
          value={card.url}
          onChange={(url) => edit({ url: url.trim() })}
        />
      </div>
    );
  });
}

/**
 * The empty value stands for no fixed choice. A pick is written to storyMediaId and to the
 * 'meta:story' slot in the same change; writing just one would let the two disagree. The other
 * slots are carried over. Unlike the strip, this list has no limit of 30.
 */
export function StoriesVersion({ flow }: OfFlow) {
  const { draft } = flow;
  const offered = draft.library.filter((media) => mayUse(draft, media));
  return (
    <SelectField
      label={lang('Stories version', 'Toleo la Stories')}
      options={[
        { value: '', label: lang('Whichever fits best', 'Inayofaa zaidi') },
        ...offered.map((media) => ({ value: media.mediaId, label: mediaLabel(media) })),
      ]}
      value={draft.storyMediaId}
      onChange={(storyMediaId) => flow.change({ storyMediaId, slot: { ...draft.slot, 'meta:story': storyMediaId } })}
    />
  );
}
