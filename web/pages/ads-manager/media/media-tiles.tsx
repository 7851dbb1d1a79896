/*
 * Supplies the pieces that show media: thumbnail, preview, library tile, grid and upload zone,
 * along with deletion from a tile. Addresses pass through `mediaAddress`, and the components fall
 * back to an icon or a name when it yields none. `TileGrid` and `UploadZone` read
 * `uploadsInFlight`, so they redraw as uploads progress. Deleting first works out which
 * unpublished ads use the asset, then asks, sends the request and names the library for reloading.
 */
import { Check, Image, Play, Trash2 } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { useState } from 'preact/hooks';
import { ADS_MEDIA_ACCEPT, type AdsMedia, isVideo, mediaLabel, storedName } from '#contract/ads-manager/media.ts';
import { lang } from '#core/language.ts';
import { safeWebUrl } from '#core/outside-text/safe-url.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { classNames } from '#ui/class-names.ts';
import { WORDS } from '#ui/common-words.ts';
import { Spinner } from '#ui/feedback/spinner.tsx';
import { DropZone } from '#ui/form/files/drop-zone.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { adsData, adsScope } from '../ads-data.ts';
import { campaignTree } from '../campaigns/campaign-tree.ts';
import { friendlyError } from '../frame/failures.ts';
import { durationText } from './fit-words.ts';
import { mediaLibrary, uploadsInFlight } from './media-library.ts';
import './media.css';

/**
 * `url` is preferred to `publicUrl`. An address that `safeWebUrl` turns down ends up as undefined,
 * so callers need to test for just one kind of absence.
 */
export const mediaAddress = (media: AdsMedia | undefined) => safeWebUrl(media?.url ?? media?.publicUrl) ?? undefined;

export function Thumbnail({ media }: { media: AdsMedia | undefined }) {
  // Used for pictures only. The flag belongs to the component instance and is not reset for
  // another `media`; the library keys its tiles by `mediaId`, so a failure there stays with its
  // asset.
  const [hasFailed, setFailed] = useState(false);
  const src = mediaAddress(media);
  if (media && isVideo(media)) {
    return (
      <span class="ads-thumb">
        {src && <video src={src} muted playsInline preload="metadata" />}
        <Play class="ads-thumb-play" aria-hidden="true" />
      </span>
    );
  }
  // The icon covers three cases: no media, no usable address and a picture that failed to load.
  // `alt` is empty since the tile prints the name next to it.
  return (
    <span class="ads-thumb">
      {src && !hasFailed ? (
        <img src={src} alt="" loading="lazy" onError={() => setFailed(true)} />
      ) : (
        <Image aria-hidden="true" />
      )}
    </span>
  );
}

export function MediaPreview({ media }: { media: AdsMedia }) {
  const src = mediaAddress(media);
  // Without a usable address the stored name takes the place of the preview.
  if (!src) return <p class="ads-media-preview">{storedName(media)}</p>;
  return isVideo(media) ? (
    <video class="ads-media-preview" src={src} controls muted preload="metadata" />
  ) : (
    <img class="ads-media-preview" src={src} alt={mediaLabel(media)} />
  );
}

/** An ad that is still to be published would go out without it. */
async function deletionQuestion({ mediaId }: AdsMedia): Promise<string> {
  const question = lang('Delete this media from your library?', 'Futa faili hili kwenye maktaba yako?');
  // If the tree cannot be read, the question says that the effect is unknown instead of implying
  // that no ad is affected.
  const tree = await campaignTree().load();
  if (!tree.ok) {
    const unknown = lang(
      'The ads could not be read, so it is not known which of them lose it.',
      'Matangazo hayakusomeka, hivyo haijulikani ni yapi yatalikosa.',
    );
    return `${question} ${unknown}`;
  }
  // An ad without an `externalId` counts as not published. If four such ads exist and two list
  // this `mediaId`, the warning speaks of 2; published ads are left out of the count.
  const waiting = tree.data.flatMap(({ ads }) => ads).filter(({ externalId }) => !externalId);
  const count = waiting.filter(({ creative }) => creative?.mediaIds?.includes(mediaId)).length;
  if (count === 0) return question;
  const losing = lang(
    count === 1 ? '1 ad that is not published yet loses it.' : `${count} ads that are not published yet lose it.`,
    `Matangazo ${count} ambayo hayajachapishwa yatalikosa.`,
  );
  return `${question} ${losing}`;
}

async function deleteMedia(media: AdsMedia) {
  // The question has to wait for the campaign tree, so it is awaited before `runRequest` can show
  // it. An empty result ends the deletion with nothing sent.
  const message = await forDialog(deletionQuestion(media));
  if (!message) return false;
  const [{ mediaId }, body] = [media, adsScope()];
  return runRequest({
    confirm: { message, danger: true },
    // The scope travels both in the query and in the body, while `mediaId` fills the path.
    request: () => adsData.call('DELETE /ads-manager/media/:mediaId', { params: { mediaId }, query: body, body }),
    success: lang('Media deleted', 'Faili limefutwa'),
    failure: friendlyError,
    reload: mediaLibrary(),
  });
}

interface MediaTileProps {
  media: AdsMedia;
  onClick: () => unknown;
  /** Left out for a tile that only opens. A number is its place among several. */
  chosen?: boolean | number;
  badge?: ComponentChildren;
  /**
   * Changes only the look, through the `is-unfit` class; the tile can still be clicked.
   */
  unfit?: boolean | undefined;
  deletable?: boolean;
}

/**
 * `chosen` has several readings: undefined leaves `aria-pressed` off, false marks an unpressed
 * toggle, true shows a tick and 2 shows the number 2. Numbering must start at 1, because 0 counts
 * as not chosen. The delete button stands beside the main button, not within it: HTML forbids
 * nested buttons, and its click would bubble up and open the asset too.
 */
export function LibraryTile({ media, onClick, chosen, badge, unfit, deletable }: MediaTileProps) {
  const { width, height, durationSec } = media;
  const label = mediaLabel(media);
  const kind = isVideo(media) ? `Video ${durationSec ? durationText(durationSec) : ''}` : lang('Image', 'Picha');
  return (
    <li class={classNames('ads-tile', unfit && 'is-unfit')}>
      <button
        type="button"
        title={label}
        aria-pressed={chosen === undefined ? undefined : Boolean(chosen)}
        onClick={onClick}
      >
        <Thumbnail media={media} />
        <strong>{label}</strong>
        <small>
          {kind} · {width && height ? `${width}×${height}` : lang('size unknown', 'ukubwa haujulikani')}
        </small>
        {badge}
        {Boolean(chosen) && <span class="ads-tile-tick">{chosen === true ? <Check size={14} /> : chosen}</span>}
      </button>
      {deletable && (
        <IconButton
          class="ads-tile-delete"
          icon={Trash2}
          size="small"
          variant="secondary"
          label={WORDS.delete()}
          onClick={() => deleteMedia(media)}
        />
      )}
    </li>
  );
}

/** The tiles, after a placeholder for each upload in flight. */
export function TileGrid({ small, children }: { small?: boolean; children: ComponentChildren }) {
  // Placeholders follow the order in which uploads began and hold no state, so the index will do
  // as a key when one finishes and the rest move up. A share of 0.426 reads 43%.
  return (
    <ul class={classNames('ads-tiles', small && 'is-small')}>
      {[...uploadsInFlight.value.values()].map((share, index) => (
        <li key={index} class="ads-tile is-pending">
          <span class="ads-thumb">
            <Spinner />
          </span>
          <small>
            {lang('uploading…', 'inapakia…')} {Math.round(share * 100)}%
          </small>
        </li>
      ))}
      {children}
    </ul>
  );
}

export function UploadZone({ title, onFiles }: { title: string; onFiles: (files: File[]) => unknown }) {
  // The count covers uploads started anywhere on the page, not just in this zone. At zero
  // `busyTitle` is false and the given title returns; the zone accepts more files meanwhile.
  const count = uploadsInFlight.value.size;
  const busyTitle = count > 0 && lang(`Uploading ${count}…`, `Inapakia ${count}…`);
  return <DropZone multiple accept={ADS_MEDIA_ACCEPT} title={busyTitle || title} onFiles={onFiles} />;
}
