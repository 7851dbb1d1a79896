/*
 * Draws the creative library and lets a user add, inspect and push its pictures and videos. `View`
 * hands the loaded rows to `Assets`, which shows them in batches and opens an `AssetDrawer` for a
 * clicked tile; the drawer offers `PushControls` once there are accounts that may take the asset.
 * Uploads take another path: the file chooser passes files to `uploadMedia`, which changes the
 * shared library and `uploadsInFlight`, and the grid redraws from those. A successful push
 * invalidates the library and closes the drawer.
 */
import { useSignal } from '@preact/signals';
import { Images, RefreshCw, Upload } from 'lucide-preact';
import { useState } from 'preact/hooks';
import { type AdAccount, accountName, canAdvertise, platformLabel } from '#contract/ads-manager/account.ts';
import { ADS_MEDIA_ACCEPT, type AdsMedia, storedName } from '#contract/ads-manager/media.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { saveOnce } from '#core/saves/save.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { MainButton } from '#ui/screen/screen-actions.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { accounts, adsData } from '../ads-data.ts';
import { clientNameOf, isFor } from '../frame/account-options.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { answerOf } from '../frame/failures.ts';
import { InfoDrawer, stampText } from '../frame/info-drawer.tsx';
import { mediaLibrary, uploadMedia, uploadsInFlight } from './media-library.ts';
import { LibraryTile, MediaPreview, TileGrid } from './media-tiles.tsx';

/**
 * Both the first batch and the step of "Show more": 48, then 96, then 144.
 */
const TILES_AT_ONCE = 48;

/**
 * Typed for any string because the kind is read from the asset's own data. `media` is the word
 * used when an asset has neither `kind` nor `type`.
 */
const mediaKinds = vocabulary<string>({
  image: ['Picture', 'Picha'],
  video: ['Video', 'Video'],
  media: ['Media', 'Faili'],
});

/**
 * Expects at least one offered account; the drawer leaves these controls out otherwise.
 */
function PushControls({ media, offered, onPushed }: { media: AdsMedia; offered: AdAccount[]; onPushed: () => void }) {
  // The first account is only the starting choice. `useSignal` keeps its value across renders, so
  // a later change of `offered` does not reset what the user picked.
  const chosen = useSignal(offered[0]?.adAccountId ?? '');

  async function push() {
    const body = { adAccountId: chosen.value };
    const reply = await answerOf(
      saveOnce(() => adsData.call('POST /ads-manager/media/:mediaId/upload', { params: media, body })),
    );
    // Without a reply the push ends here, with the drawer still open and the choice kept for
    // another try.
    if (!reply) return;
    const { skipped, reason = '', platform } = reply;
    // A skipped push comes back as an ordinary reply, not as a failed request. It is shown as an
    // error, and neither the library nor the drawer changes. `reason` defaults to empty text so
    // that the message cannot read "undefined".
    if (skipped) return toast(lang(`Not pushed: ${reason}`, `Haijatumwa: ${reason}`), 'error');
    toast(lang(`Pushed to ${platformLabel(platform)}`, `Imetumwa ${platformLabel(platform)}`));
    // The drawer holds the `media` object it was opened with, so it would go on showing the old
    // platform references. It is closed once the library has been marked for a new read.
    mediaLibrary().invalidate();
    onPushed();
  }

  const options = offered.map((account) => ({
    value: account.adAccountId,
    label: dotted(`${platformLabel(account.platform)} - ${accountName(account)}`, clientNameOf(account)),
  }));
  return (
    <>
      <SelectField aria-label={ADS_WORDS.account()} field={chosen} options={options} />
      <Button variant="primary" icon={RefreshCw} onClick={push}>
        {lang('Push', 'Tuma')}
      </Button>
    </>
  );
}

function AssetDrawer({ media, close }: { media: AdsMedia; close: () => void }) {
  const { state } = accounts();
  // The default lets `Object.keys` below count 0 for an asset that was never pushed; it would
  // throw on undefined.
  const { width, height, durationSec, platformRefs = {} } = media;
  const mayTake = (account: AdAccount) => canAdvertise(account) && isFor(account.clientId, media);
  // Until the accounts are loaded the list is empty and the footer is left out. Reading
  // `state.value` during the render subscribes the drawer, so the push controls appear when the
  // accounts arrive, with their first option taken from the loaded list.
  const offered = state.value.status === 'loaded' ? state.value.data.filter(mayTake) : [];
  return (
    <InfoDrawer
      kind={lang('Creative asset', 'Faili la tangazo')}
      title={storedName(media)}
      lead={<MediaPreview media={media} />}
      rows={[
        [WORDS.type(), mediaKinds.label(media.kind ?? media.type ?? 'media')],
        [lang('Dimensions', 'Vipimo'), width ? `${width} x ${height}` : media.dims],
        [lang('Duration', 'Urefu'), durationSec ? lang(`${durationSec} sec`, `sekunde ${durationSec}`) : ''],
        [lang('Storage key', 'Jina la hifadhi'), media.storageKey ?? media.key],
        [lang('Uploaded', 'Ilipakiwa'), stampText(media.createdAt)],
        [lang('Platform refs', 'Nakala kwenye majukwaa'), Object.keys(platformRefs).length],
      ]}
      raw={platformRefs}
      rawLabel={lang('Platform references', 'Marejeo ya majukwaa')}
      footer={offered.length > 0 && <PushControls media={media} offered={offered} onPushed={close} />}
    />
  );
}

export function chooseFilesForLibrary(): void {
  // The input is never put into the page; it only serves to open the browser's chooser. `accept`
  // merely filters what is offered there, and `sendMedia` checks the types again.
  const chooser = Object.assign(document.createElement('input'), {
    type: 'file',
    multiple: true,
    accept: ADS_MEDIA_ACCEPT,
  });
  chooser.addEventListener('change', () => void uploadMedia([...(chooser.files ?? [])]));
  chooser.click();
}

/**
 * A function, so that the label is looked up in the current language on each render.
 */
const upload = () => ({ label: lang('Upload', 'Pakia'), icon: Upload, run: chooseFilesForLibrary });

function Assets({ items }: { items: AdsMedia[] }) {
  const [shown, setShown] = useState(TILES_AT_ONCE);
  // Uploads in flight count as content. During the very first upload the sum is 0 + 1, so the grid
  // with its placeholder is drawn instead of the empty state.
  if (items.length + uploadsInFlight.value.size === 0) {
    return (
      <EmptyState icon={Images} action={<MainButton repeated action={upload()} />}>
        {lang('No pictures or videos yet. Upload your first.', 'Bado hakuna picha wala video. Pakia ya kwanza.')}
      </EmptyState>
    );
  }
  // With 50 items, 48 tiles and the button are drawn; one press raises the limit to 96, all 50
  // appear and the button goes.
  return (
    <>
      <TileGrid>
        {items.slice(0, shown).map((media) => (
          <LibraryTile
            key={media.mediaId}
            media={media}
            deletable
            onClick={() => openDialog((close) => <AssetDrawer media={media} close={close} />)}
          />
        ))}
      </TileGrid>
      {items.length > shown && (
        <Button onClick={() => setShown(shown + TILES_AT_ONCE)}>{lang('Show more', 'Onyesha zaidi')}</Button>
      )}
    </>
  );
}

export function View() {
  useFresh(mediaLibrary());
  return (
    <Screen
      title={lang('Creative library', 'Maktaba ya picha')}
      description={lang('The pictures and videos that your ads are made of.', 'Picha na video za matangazo yako.')}
      mainAction={upload()}
    >
      <Loaded resource={mediaLibrary()}>{(items) => <Assets items={items} />}</Loaded>
    </Screen>
  );
}
