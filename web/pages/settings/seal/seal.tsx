/*
 * Lets a company design, upload, view or remove its one seal. The Seal Creator, the upload and the
 * removal all end in `saveCompanySeal`, where an empty picture stands for removal and a missing
 * design marks an uploaded picture. The hub draws its preview, status text and remove button from
 * the loaded tenant settings, so what is on screen follows those settings and not the outcome of a
 * single save.
 */
import { Stamp, Trash2 } from 'lucide-preact';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { MEGABYTE } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';
import { settingText, tenantSettings } from '#core/tenant-settings.ts';
import { openSealStudio, saveToTenant } from '#documents/seal-studio.ts';
import type { SealSpec } from '#documents/seal/seal-spec.ts';
import { PicturePreview } from '#features/workspace-images/picture-preview.tsx';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DropZone } from '#ui/form/files/drop-zone.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { ACCEPT_MIME, readTransparentImage, TransparencyHint } from '#widgets/transparent-image/transparent-image.tsx';
import { datedPictureNote } from './dated-picture-note.ts';
import { sealProfile } from './seal-profile.ts';

/**
 * The seal may be stored under any of three setting names. Reading it only through this function
 * keeps the preview, the status and the remove button in agreement.
 */
const sealOf = (settings: TenantSettings) => settingText(settings, 'sealImageUrl', 'sealUrl', 'mfCompanySeal');

/**
 * An upload leaves `spec` at null, so that no earlier design is sent along with a picture it does
 * not describe. The returned boolean comes from `runRequest`, and the studio receives this
 * function as its save handler.
 */
function saveCompanySeal(dataUrl: string, spec: SealSpec | null = null): Promise<boolean> {
  return runRequest({
    request: () => saveToTenant({ dataUrl, spec }),
    success: dataUrl
      ? lang('Seal saved — every module uses it now.', 'Muhuri umehifadhiwa — kila moduli inautumia sasa.')
      : lang('Seal removed.', 'Muhuri umeondolewa.'),
    failure: lang('Could not save the seal.', 'Imeshindwa kuhifadhi muhuri.'),
  });
}

function openSealCreator(settings: TenantSettings): Promise<void> {
  return openSealStudio({
    profile: sealProfile(settings),
    spec: settings.sealSpec,
    onSave: saveCompanySeal,
    onDelete: sealOf(settings) ? () => saveCompanySeal('') : null,
  });
}

/**
 * Takes only the first of the dropped files; the rest are ignored, and an empty drop does nothing.
 */
async function uploadCompanySeal([file]: File[]): Promise<void> {
  if (!file) return;
  // The limit applies to the chosen file, before it is read and turned into a data URL. A file of
  // exactly 2 MB passes.
  if (file.size > 2 * MEGABYTE) return toast(lang('Seal must be under 2 MB.', 'Muhuri uwe chini ya MB 2.'), 'error');
  // Reading can end without a picture, in which case nothing is saved. This check matters because
  // an empty string passed on to `saveCompanySeal` would remove the present seal.
  const dataUrl = await readTransparentImage(file, lang('Company seal', 'Muhuri wa kampuni'));
  if (dataUrl) await saveCompanySeal(dataUrl);
}

async function removeSeal(): Promise<void> {
  const question = lang(
    'Remove the seal? Documents will print without a stamp.',
    'Ondoa muhuri? Hati zitachapishwa bila muhuri.',
  );
  // Only a confirmed question leads to the empty save that removes the seal.
  if (await vxConfirm(question, { danger: true, okText: WORDS.remove() })) await saveCompanySeal('');
}

function SealStatus({ settings }: { settings: TenantSettings }) {
  const seal = sealOf(settings);
  // Past this point `seal` is a text with content, which the size estimate below depends on.
  if (!seal)
    return <p>{lang('Your documents currently print without a stamp.', 'Hati zako huchapishwa bila muhuri.')}</p>;
  return (
    <p id="seal-hub-status">
      <strong>
        {settings.sealSpec
          ? lang('Designed in the Seal Creator', 'Umebuniwa kwenye Kitengeneza Muhuri')
          : lang('Uploaded', 'Umepakiwa')}
      </strong>
      {` · ~${Math.round((seal.length * 0.75) / 1024)} KB`}
      <Text block tone="neutral">
        {lang('In use on every document your business prints.', 'Unatumika kwenye hati zote za biashara yako.')}
        {!settings.sealSpec && ` ${datedPictureNote()}`}
      </Text>
    </p>
  );
}

/**
 * Receives settings that `Loaded` has already resolved, so it needs no loading state of its own.
 */
function SealHub({ settings }: { settings: TenantSettings }) {
  return (
    <Card>
      <Row gap="large">
        <PicturePreview
          id="seal-hub-preview"
          shape="seal"
          address={sealOf(settings)}
          alt={lang('Company seal', 'Muhuri wa kampuni')}
          empty={lang('No seal yet', 'Bado hakuna muhuri')}
        />
        <Stack>
          <SealStatus settings={settings} />
          <Row>
            <Button variant="primary" icon={Stamp} onClick={() => openSealCreator(settings)}>
              {lang('Open the Seal Creator', 'Fungua Kitengeneza Muhuri')}
            </Button>
            {sealOf(settings) && (
              <Button id="seal-hub-remove" icon={Trash2} onClick={removeSeal}>
                {WORDS.remove()}
              </Button>
            )}
          </Row>
        </Stack>
      </Row>
      <DropZone
        accept={ACCEPT_MIME}
        title={lang('Or upload a picture of your seal', 'Au pakia picha ya muhuri wako')}
        onFiles={(files) => void uploadCompanySeal(files)}
      />
      <TransparencyHint />
    </Card>
  );
}

export function View() {
  return (
    <Screen
      narrow
      title={lang('Company Seal', 'Muhuri wa Kampuni')}
      description={lang('One stamp for invoices, letters and payslips.', 'Muhuri mmoja kwa ankara, barua na payslip.')}
    >
      <Loaded resource={tenantSettings}>{(settings) => <SealHub settings={settings} />}</Loaded>
    </Screen>
  );
}
