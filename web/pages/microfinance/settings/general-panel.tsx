/*
 * Edits the institution's details, head office, financial year and report colours in one form,
 * with the logo and seal in a second card. generalValues turns the stored settings into texts for
 * the form, and patchOf turns the texts back into a patch to save. The pictures stay outside that
 * form, and each is stored by its own request. When the panel opens, it can also scroll to the
 * head office block if the page's query asks for it.
 */
import { useEffect } from 'preact/hooks';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { lang } from '#core/language.ts';
import { sectionQuery } from '#core/page-navigation.ts';
import { tenantId } from '#core/session/session-store.ts';
import { saveTenantSettings, settingText } from '#core/tenant-settings.ts';
import { monthName } from '#core/time/dates.ts';
import { textsOf } from '#features/microfinance/form-values.ts';
import { rememberedInstitution } from '#features/microfinance/papers/branding.ts';
import { PlaceFields } from '#features/place/place-fields.tsx';
import { uploadFile } from '#features/workspace-images/upload-file.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { ColourField } from '#ui/form/colour/colour-field.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { Form } from '#ui/form/form.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { PictureUpload } from './picture-upload.tsx';
import { type PanelProps, useSettingsForm } from './settings-form.ts';

/**
 * The field set carries this id and pointAtHeadOffice looks it up, so both must use the same one.
 */
const HEAD_OFFICE_ID = 'hq-location-block';
const OUTLINE_MS = 4000;

/**
 * Texts listed here are both read by generalValues and trimmed by patchOf. Colours, place names
 * and the month are left out, so they are saved just as the form holds them.
 */
const TEXT_KEYS = [
  'mfInstitutionName',
  'mfBotLicenseNumber',
  'mfOfficeAddress',
  'mfInstitutionPhone',
  'mfInstitutionEmail',
  'mfInstitutionTin',
] as const;

/**
 * Every value is a text, including the month. With no month stored it starts at '1', January,
 * because an empty text would match none of the twelve options.
 */
function generalValues(settings: TenantSettings) {
  const stored = (key: string) => settingText(settings, key);
  return {
    ...textsOf(TEXT_KEYS, Object.fromEntries(TEXT_KEYS.map((key) => [key, stored(key)]))),
    mfFiscalYearStartMonth: stored('mfFiscalYearStartMonth') || '1',
    mfPrimaryColor: stored('mfPrimaryColor'),
    mfAccentColor: stored('mfAccentColor'),
    mfHqRegion: stored('mfHqRegion'),
    mfHqDistrict: stored('mfHqDistrict'),
    mfHqWard: stored('mfHqWard'),
    mfHqStreet: stored('mfHqStreet'),
    mfHqKitongoji: stored('mfHqKitongoji'),
  };
}

/**
 * Besides building the patch, this writes the name, licence number and address to
 * rememberedInstitution. Calling it therefore has an effect even if the result is not used.
 */
function patchOf(values: ReturnType<typeof generalValues>): TenantSettings {
  rememberedInstitution.name.write(values.mfInstitutionName);
  rememberedInstitution.license.write(values.mfBotLicenseNumber);
  rememberedInstitution.address.write(values.mfOfficeAddress);
  // The trimmed texts are spread last so that they replace the typed ones: ' Umoja ' is sent as
  // 'Umoja'. In the other order the spaces would be kept.
  return { ...values, ...Object.fromEntries(TEXT_KEYS.map((key) => [key, values[key].trim()])) };
}

/**
 * For each picture, upload sends the file and keep stores the resulting address. The seal is
 * looked up under three keys and kept under all three, so none of them still points to the picture
 * before.
 */
function Artwork({ settings }: PanelProps) {
  return (
    <Card
      title={lang('Logo and seal', 'Nembo na muhuri')}
      description={lang('They are printed on reports and forms.', 'Huchapishwa kwenye ripoti na fomu.')}
    >
      <Grid>
        <PictureUpload
          label={lang('Upload the logo', 'Pakia nembo')}
          shape="wide"
          address={settingText(settings, 'logoUrl')}
          empty={lang('No logo yet', 'Hakuna nembo')}
          success={lang('Logo uploaded!', 'Nembo imepakiwa!')}
          upload={(file) => uploadFile(file, 'logo')}
          keep={(logoUrl) => saveTenantSettings({ logoUrl })}
        />
        <PictureUpload
          label={lang('Upload the seal', 'Pakia muhuri')}
          shape="wide"
          address={settingText(settings, 'sealImageUrl', 'sealUrl', 'mfCompanySeal')}
          empty={lang('No seal yet', 'Hakuna muhuri')}
          success={lang('Company seal uploaded!', 'Muhuri umepakiwa!')}
          upload={(file) => uploadFile(file, 'seal')}
          keep={(url) => saveTenantSettings({ sealImageUrl: url, sealUrl: url, mfCompanySeal: url })}
        />
      </Grid>
    </Card>
  );
}

/** For whoever a return has sent here. It waits a frame, since a section that opens starts at its top. */
function pointAtHeadOffice() {
  // The query is peeked at, which reads it without subscribing to later changes. Without this
  // focus value there is nothing to clean up, so the effect gets undefined.
  if (sectionQuery.peek().get('focus') !== 'hq-location') return undefined;
  const frame = requestAnimationFrame(() => {
    const block = document.getElementById(HEAD_OFFICE_ID);
    // Start and end are the same keyframe, so the outline stays steady for the four seconds
    // instead of fading. When the animation ends, the block goes back to its own style with
    // nothing to remove.
    const outlined = { outline: '2px solid var(--accent-text)', outlineOffset: '6px' };
    block?.scrollIntoView({ behavior: 'smooth', block: 'center' });
    block?.animate([outlined, outlined], OUTLINE_MS);
  });
  // If the panel closes before the frame comes, the scroll is called off.
  return () => cancelAnimationFrame(frame);
}

/**
 * The company name is only a placeholder for the institution name. Leaving that field empty saves
 * an empty name, not the company's.
 */
export function GeneralPanel({ settings }: PanelProps) {
  // The empty list makes this run once, when the panel appears. Later renders, such as those
  // caused by typing, do not scroll the page again.
  useEffect(pointAtHeadOffice, []);
  const form = useSettingsForm(
    settings,
    generalValues,
    patchOf,
    lang('Settings saved successfully!', 'Mipangilio imehifadhiwa!'),
  );
  const { fields } = form;
  // The index starts at 0 and months at 1, so the first option has the value '1' and the last
  // '12'. The values are strings because the form holds the month as one.
  const months = Array.from({ length: 12 }, (_, index) => ({ value: String(index + 1), label: monthName(index + 1) }));
  // PlaceFields has its own names for the parts of a place. Its village is bound to mfHqStreet, so
  // what is entered there is stored as the street.
  const headOffice = {
    region: fields.mfHqRegion,
    district: fields.mfHqDistrict,
    ward: fields.mfHqWard,
    village: fields.mfHqStreet,
    kitongoji: fields.mfHqKitongoji,
  };
  return (
    <>
      <Card>
        <Form form={form} columns={1}>
          <FieldSet
            legend={lang('Institution', 'Taasisi')}
            description={`${lang('Company ID', 'Kitambulisho cha kampuni')}: ${tenantId()}`}
          >
            <TextField
              label={lang('Institution name', 'Jina la taasisi')}
              placeholder={settings.companyName}
              field={fields.mfInstitutionName}
            />
            <TextField label={lang('BOT licence number', 'Namba ya leseni ya BOT')} field={fields.mfBotLicenseNumber} />
            <TextField label={WORDS.phone()} type="tel" field={fields.mfInstitutionPhone} />
            <TextField label={WORDS.email()} type="email" field={fields.mfInstitutionEmail} />
            <TextField label="TIN" field={fields.mfInstitutionTin} />
            <SelectField<string>
              label={lang('Financial year starts in', 'Mwaka wa fedha huanza')}
              options={months}
              field={fields.mfFiscalYearStartMonth}
            />
          </FieldSet>
          <FieldSet id={HEAD_OFFICE_ID} legend={lang('Head office', 'Makao makuu')} columns={3}>
            <PlaceFields fields={headOffice} />
            <TextField label={lang('Office address', 'Anwani ya ofisi')} field={fields.mfOfficeAddress} />
          </FieldSet>
          <FieldSet legend={lang('Colours of reports and forms', 'Rangi za ripoti na fomu')}>
            <ColourField label={lang('Brand colour', 'Rangi ya chapa')} field={fields.mfPrimaryColor} />
            <ColourField label={lang('Second colour', 'Rangi ya pili')} field={fields.mfAccentColor} />
          </FieldSet>
        </Form>
      </Card>
      <Artwork settings={settings} />
    </>
  );
}
