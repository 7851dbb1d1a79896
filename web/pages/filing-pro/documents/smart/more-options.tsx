/*
 * Renders the folding panel with the finer choices of a smart draft, and for administrators the
 * actions that reach beyond it. The fields are bound to the draft's own signals, so a change there
 * takes effect without a separate save. The seal and the defaults per document type are stored for
 * the whole tenant instead, through runRequest, which is given the messages for success and
 * failure. Designing, uploading and removing a seal all end in the same save call, which takes an
 * image together with its design.
 */
import { Stamp, Upload } from 'lucide-preact';
import { isAdministrator } from '#contract/auth/role-access.ts';
import { needsAttendees } from '#contract/filing-pro/document-types.ts';
import { MEGABYTE } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';
import { actor } from '#core/session/session-store.ts';
import { changeTenantSettings, settingText } from '#core/tenant-settings.ts';
import { openSealStudio, saveToTenant } from '#documents/seal-studio.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import { toOptions } from '#ui/form/options/options.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { ACCEPT_MIME, readTransparentImage } from '#widgets/transparent-image/transparent-image.tsx';
import { DesignPicker } from '../design-picker.tsx';
import { typeName } from '../document-data.ts';
import { recordIn, splitAddress } from '../letterhead-settings.ts';
import { currentSettings } from '../signatures.ts';
import { PeoplePicker } from './directory-pickers.tsx';
import type { SmartDraft } from './smart-state.ts';

/**
 * These keys are also looked up in MANDATES in drafting-prompts.ts. A mode added only here could
 * be chosen, but the prompt would leave the mandate out.
 */
const signingModes = vocabulary({
  single: ['Any one signs', 'Yeyote mmoja asaini'],
  two: ['Any two sign together', 'Wawili wasaini pamoja'],
  all: ['All sign together', 'Wote wasaini pamoja'],
});

function designSeal() {
  // The seal is designed from the tenant's saved settings, not from the draft, so header or
  // signatory changes made in this panel do not show in it. The legal name stands in when no
  // company name is set.
  const { companyName, legalName, tin, address, email, phone, website, logoUrl, sealSpec } = currentSettings();
  return openSealStudio({
    profile: {
      companyName: companyName || legalName,
      legalName,
      tin,
      email,
      phone,
      website,
      logoUrl,
      ...splitAddress(address),
    },
    spec: sealSpec,
    // Image and design are saved in one call, so the stored design belongs to the stored picture.
    onSave: (dataUrl, spec) =>
      runRequest({
        request: () => saveToTenant({ dataUrl, spec }),
        success: lang(
          'Seal saved — Settings and every document use it now',
          'Muhuri umehifadhiwa — Mipangilio na hati zote zinautumia sasa',
        ),
        failure: () => lang('Could not save the seal', 'Imeshindwa kuhifadhi muhuri'),
      }),
  });
}

/**
 * Uses the first file and ignores others. An empty selection passes the size check, yields no
 * image and ends quietly.
 */
async function uploadSeal([file]: File[]) {
  // Checked before the image is read, so an oversized file is refused without that work. A file of
  // exactly 2 MB still passes.
  if (file && file.size > 2 * MEGABYTE)
    return toast(lang('Seal must be under 2 MB', 'Muhuri uwe chini ya MB 2'), 'error');
  const dataUrl = file && (await readTransparentImage(file, lang('Company seal', 'Muhuri wa kampuni')));
  // Without image data there is nothing to save, so neither a request nor a message follows.
  if (!dataUrl) return;
  await runRequest({
    // An uploaded picture has no studio design behind it, hence the null.
    request: () => saveToTenant({ dataUrl, spec: null }),
    success: lang('Seal saved — visible in Settings too', 'Muhuri umehifadhiwa — unaonekana pia kwenye Mipangilio'),
    failure: () => lang('Could not save seal', 'Imeshindwa kuhifadhi muhuri'),
  });
}

/**
 * Asks for confirmation first, because the seal is shared with the PDF settings and does not
 * belong to this draft alone.
 */
function removeSeal() {
  return runRequest({
    confirm: lang(
      'Remove the company seal? It will be cleared from PDF Settings too.',
      'Ondoa muhuri wa kampuni? Utaondolewa pia kwenye Mipangilio ya PDF.',
    ),
    request: () => saveToTenant({ dataUrl: '', spec: null }),
    success: lang('Seal removed', 'Muhuri umeondolewa'),
    failure: () => lang('Could not remove seal', 'Imeshindwa kuondoa muhuri'),
  });
}

function saveDefault({ documentType, template, headerText, footerText, signatureName }: SmartDraft) {
  // Holds layout and wording only. The recipient, the people picked and the signing mandate belong
  // to a single document and are left out of the default.
  const entry = {
    template: template.value,
    headerText: headerText.value,
    footerText: footerText.value,
    signatureName: signatureName.value,
    updatedAt: new Date().toISOString(),
  };
  const name = typeName(documentType.value);
  return runRequest({
    // The new settings are worked out from those handed to the callback. Spreading the existing
    // record keeps the defaults of other document types, while the entry for this type is replaced
    // as a whole, not merged field by field.
    request: () =>
      changeTenantSettings((settings) => ({
        filingProDefaults: { ...recordIn(settings.filingProDefaults), [documentType.value]: entry },
      })),
    success: lang(`Default saved for ${name}`, `Chaguo la kawaida limehifadhiwa kwa ${name}`),
    failure: () => lang('Could not save default', 'Imeshindwa kuhifadhi chaguo la kawaida'),
  });
}

/**
 * Removal is offered only when one of the three setting names holds a seal, so the button does not
 * appear where there is nothing to remove.
 */
function SealControls() {
  return (
    <Row>
      <Button size="small" icon={Stamp} onClick={() => void designSeal()}>
        {lang('Design seal', 'Buni muhuri')}
      </Button>
      <ChooseFiles accept={ACCEPT_MIME} onFiles={uploadSeal}>
        {(open) => (
          <Button size="small" icon={Upload} onClick={open}>
            {lang('Upload seal', 'Pakia muhuri')}
          </Button>
        )}
      </ChooseFiles>
      {settingText(currentSettings(), 'sealImageUrl', 'sealUrl', 'mfCompanySeal') && (
        <Button size="small" variant="ghost" onClick={removeSeal}>
          {lang('Remove seal', 'Ondoa muhuri')}
        </Button>
      )}
    </Row>
  );
}

export function MoreOptions({ draft }: { draft: SmartDraft }) {
  // One test drives three things: the panel starts unfolded, and the attendee picker and the
  // resolution type appear. These are needed for such documents, so they should not stay hidden
  // behind the fold. For other types the two controls are not rendered, but hiding them does not
  // itself clear what the draft holds.
  const isResolution = needsAttendees(draft.documentType.value);
  return (
    <details class="smart-options" open={isResolution}>
      <summary>{lang('More options', 'Machaguo zaidi')}</summary>
      <Stack>
        {isResolution && <PeoplePicker draft={draft} kind="attendee" people={draft.attendees} />}
        {isResolution && (
          <SuggestField
            field={draft.resolutionType}
            label={lang('Resolution type', 'Aina ya azimio')}
            options={toOptions(['Ordinary Resolution', 'Special Resolution', 'Written Resolution'])}
          />
        )}
        <PeoplePicker draft={draft} kind="signatory" people={draft.signatories} />
        <SelectField<string>
          field={draft.signatoryMode}
          label={lang('Signing mandate', 'Mamlaka ya kusaini')}
          options={signingModes.options()}
        />
        <TextField field={draft.signatureName} label={lang('Default signatory', 'Msaini wa kawaida')} />
        <TextField field={draft.headerText} label={lang('Header text', 'Maandishi ya juu')} />
        <TextField field={draft.footerText} label={lang('Footer text', 'Maandishi ya chini')} />
        <DesignPicker
          compact
          documentType={draft.documentType.value}
          value={draft.template.value}
          onChange={(design) => (draft.template.value = design)}
        />
        {isAdministrator(actor.value) && <SealControls />}
        {isAdministrator(actor.value) && (
          <Button onClick={() => saveDefault(draft)}>
            {lang('Save as the default for this type', 'Hifadhi kama chaguo la kawaida la aina hii')}
          </Button>
        )}
      </Stack>
    </details>
  );
}
