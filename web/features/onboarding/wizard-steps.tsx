/*
 * Defines what each step of the setup wizard shows: an icon, a title, a line of explanation and a
 * form body. The bodies receive the wizard's shared fields and bind their inputs to them, so they
 * neither load nor save company settings themselves. The backup step differs, as it shows the live
 * state of the Google Drive connection and starts connecting from a button. wizardSteps gathers
 * all of this under the step keys that setup-progress.ts counts.
 */
import { useSignal } from '@preact/signals';
import { Building2, CloudUpload, Landmark, LayoutTemplate, type LucideIcon, MapPin, Palette } from 'lucide-preact';
import type { ComponentType } from 'preact';
import { lang } from '#core/language.ts';
import { getTemplateOptions } from '#documents/templates/design-library.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import { ColourField } from '#ui/form/colour/colour-field.tsx';
import type { Fields } from '#ui/form/field.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { connectDrive } from '../cloud-backup/drive-requests.ts';
import { driveStatus } from '../cloud-backup/drive-status.ts';
import { booksInShillings } from '../currency/currency-field.tsx';
import { PictureField } from '../workspace-images/picture-field.tsx';
import { logoColours } from './logo-colours.ts';
import type { StepKey } from './setup-progress.ts';
import type { WizardValues } from './wizard-values.ts';

type StepProps = { fields: Fields<WizardValues> };

/**
 * Reading a logo also fills the swatches of the colour field below it. They are only suggestions:
 * brandColor changes when the user picks a colour, not when the logo is read.
 */
function BrandStep({ fields }: StepProps) {
  // Undefined until a logo has been read, which also keeps the hint hidden. It belongs to this
  // component and not to the wizard's values, so a newly mounted step starts without swatches,
  // even if a logo is already stored.
  const palette = useSignal<string[]>();
  return (
    <>
      <PictureField
        purpose="logo"
        field={fields.logoUrl}
        label={lang('Logo', 'Nembo')}
        tooLarge={lang('Logo must be under 2 MB', 'Nembo iwe chini ya MB 2')}
        onRead={async (dataUrl) => (palette.value = await logoColours(dataUrl))}
      />
      <ColourField
        required
        id="vxob-color-hex"
        field={fields.brandColor}
        label={lang('Brand colour', 'Rangi ya chapa')}
        swatches={palette.value}
        hint={palette.value && lang('Colours from your logo', 'Rangi kutoka kwenye nembo yako')}
      />
    </>
  );
}

/**
 * Collects the company's name, currency, tax numbers and contacts. For the progress figure, a TIN
 * or a company name is enough; the other inputs here do not count towards it. The currency options
 * store the three-letter code, and only their labels change with the language.
 */
function CompanyStep({ fields }: StepProps) {
  return (
    <>
      <TextField
        id="vxob-company"
        field={fields.companyName}
        label={lang('Company Name', 'Jina la Kampuni')}
        placeholder="Amani Traders Ltd"
      />
      <SelectField
        id="vxob-currency"
        field={fields.currency}
        label={WORDS.currency()}
        hint={booksInShillings()}
        options={[
          { value: 'TZS', label: lang('TZS — Tanzania Shilling', 'TZS — Shilingi ya Tanzania') },
          { value: 'USD', label: lang('USD — US Dollar', 'USD — Dola ya Marekani') },
          { value: 'KES', label: lang('KES — Kenya Shilling', 'KES — Shilingi ya Kenya') },
          { value: 'EUR', label: lang('EUR — Euro', 'EUR — Yuro') },
          { value: 'GBP', label: lang('GBP — British Pound', 'GBP — Pauni ya Uingereza') },
        ]}
      />
      <TextField
        id="vxob-tin"
        field={fields.tin}
        label={lang('TIN (Tax ID)', 'TIN (Namba ya Mlipakodi)')}
        placeholder={lang('e.g. 100-234-567', 'mf. 100-234-567')}
      />
      <TextField
        id="vxob-vrn"
        field={fields.vrn}
        label={lang('VRN (optional)', 'VRN (si lazima)')}
        placeholder={lang('e.g. 40-011234-B', 'mf. 40-011234-B')}
      />
      <TextField id="vxob-phone" type="tel" field={fields.phone} label={WORDS.phone()} placeholder="+255 7XX XXX XXX" />
      <TextField
        id="vxob-email"
        type="email"
        field={fields.email}
        label={WORDS.email()}
        placeholder="info@example.co.tz"
      />
    </>
  );
}

/**
 * The address is a text area because it runs over several lines, as the placeholder shows. The
 * step counts as complete once there is an address; the website has no part in that.
 */
function AddressStep({ fields }: StepProps) {
  return (
    <>
      <TextAreaField
        id="vxob-address"
        field={fields.address}
        label={lang('Business Address', 'Anwani ya Biashara')}
        placeholder={'Plot 14, Nyerere Road\nP.O. Box 1234, Dar es Salaam'}
      />
      <TextField
        wide
        id="vxob-website"
        type="url"
        field={fields.website}
        label={lang('Website (optional)', 'Tovuti (si lazima)')}
        placeholder="https://example.co.tz"
      />
    </>
  );
}

/**
 * Edits the instructions as plain text, not as markup. The hint's advice agrees with
 * payment-text.ts: a blank line becomes a div of its own and is read back as one blank line, so
 * the groups for bank and mobile money stay apart. Leaving several blank lines gains nothing,
 * since they are folded into one on reading.
 */
function BankStep({ fields }: StepProps) {
  return (
    <TextAreaField
      id="vxob-bank"
      rows={8}
      field={fields.paymentText}
      label={lang('Payment Instructions', 'Maelekezo ya Malipo')}
      placeholder={lang(
        'Bank:\nAccount:\nName:\nBranch:\nSWIFT:\n\nM-Pesa:\nName:',
        'Benki:\nAkaunti:\nJina:\nTawi:\nSWIFT:\n\nM-Pesa:\nJina:',
      )}
      hint={lang(
        'Tip: Press Enter for a new line. Leave a blank line between bank, mobile money, or other payment methods.',
        'Kidokezo: Bonyeza Enter kwa mstari mpya. Acha mstari mtupu kati ya benki, pesa kwa simu au njia nyingine za malipo.',
      )}
    />
  );
}

/**
 * Offers the designs available for invoices and stores the id of the chosen one. The group has no
 * visible label, so the aria-label names it for screen readers.
 */
function TemplateStep({ fields }: StepProps) {
  return (
    <RadioField
      layout="cards"
      field={fields.template}
      aria-label={lang('Design', 'Muundo')}
      options={getTemplateOptions('invoice').map(({ id, name, description }) => ({
        value: id,
        label: name,
        sub: description,
      }))}
    />
  );
}

/**
 * Takes no fields, because connecting a drive is an action of its own and not a value in the form.
 */
function BackupStep() {
  // The arrow function keeps the click event from being passed to connectDrive as an argument.
  const connect = (
    <Button onClick={() => connectDrive()}>{lang('Connect Google Drive', 'Unganisha Google Drive')}</Button>
  );
  // Reads the same driveStatus as setup-progress.ts, so the notice here and the progress figure
  // judge the connection from one source.
  return (
    <Loaded resource={driveStatus}>
      {({ connected }) =>
        connected ? (
          <Notice tone="success">{lang('Google Drive connected.', 'Google Drive imeunganishwa.')}</Notice>
        ) : (
          <Notice actions={connect}>
            {lang('No backup is connected yet.', 'Bado hakuna nakala rudufu iliyounganishwa.')}
          </Notice>
        )
      }
    </Loaded>
  );
}

interface Step {
  icon: LucideIcon;
  title: string;
  line: string;
  /**
   * A component and not a finished element, so whoever shows the step can hand it the fields.
   */
  Body: ComponentType<StepProps>;
}

/**
 * A function, not a constant, so the texts are looked up at each call and not fixed when the
 * module loads. The return type demands an entry for each StepKey, so a key added to STEP_KEYS
 * fails to compile until it has a step here.
 */
export function wizardSteps(): Record<StepKey, Step> {
  return {
    branding: {
      icon: Palette,
      title: lang('Your Brand', 'Chapa Yako'),
      line: lang(
        'Your logo and colour appear in the app and on documents',
        'Nembo na rangi yako huonekana kwenye programu na hati',
      ),
      Body: BrandStep,
    },
    company: {
      icon: Building2,
      title: lang('Company & Tax Details', 'Taarifa za Kampuni na Kodi'),
      line: lang('Your TIN and contact info appear on invoices', 'TIN na mawasiliano yako huonekana kwenye ankara'),
      Body: CompanyStep,
    },
    address: {
      icon: MapPin,
      title: lang('Office Location', 'Mahali pa Ofisi'),
      line: lang('Your business address appears on documents', 'Anwani ya biashara yako huonekana kwenye hati'),
      Body: AddressStep,
    },
    bank: {
      icon: Landmark,
      title: lang('Bank / Payment Details', 'Taarifa za Benki / Malipo'),
      line: lang('These details appear on invoices and quotations', 'Taarifa hizi huonekana kwenye ankara na nukuu'),
      Body: BankStep,
    },
    template: {
      icon: LayoutTemplate,
      title: lang('Document Template', 'Kiolezo cha Hati'),
      line: lang(
        'Choose a design. You can fine-tune it later in Settings',
        'Chagua muundo. Unaweza kuuboresha baadaye kwenye Mipangilio',
      ),
      Body: TemplateStep,
    },
    backup: {
      icon: CloudUpload,
      title: lang('Cloud Backup', 'Nakala Rudufu'),
      line: lang(
        'Keep a copy of your records in your own Google Drive',
        'Hifadhi nakala ya rekodi zako kwenye Google Drive yako',
      ),
      Body: BackupStep,
    },
  };
}
