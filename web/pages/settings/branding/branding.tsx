/*
 * Edits the company's look: logo, brand colour, portal domain and invoice style. SettingsForm
 * calls readBranding to fill the fields and writeBranding to turn them back into settings. A
 * colour being tried is painted on the whole app at once through applyBrandColors, and on leaving
 * the page restoreSavedColour puts the saved one back. The invoice style is really part of the
 * document templates, so it is derived from them on reading and merged into them on writing.
 */
import { useEffect } from 'preact/hooks';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { applyBrandColors } from '#core/brand/paint-brand.ts';
import { lang } from '#core/language.ts';
import { companyName } from '#core/session/session-store.ts';
import { writeStored } from '#core/storage/storage.ts';
import { settingText, tenantSettings } from '#core/tenant-settings.ts';
import { readableTextColor } from '#documents/letterhead/colours.ts';
import { safeImageUrl } from '#documents/letterhead/safe-image-url.ts';
import { getTemplateOptions } from '#documents/templates/design-library.ts';
import { RadioField } from '#ui/form/choice-field.tsx';
import { ColourField } from '#ui/form/colour/colour-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { SettingsForm } from '../frame/settings-form.tsx';
import { designOf, entryOf, templatesOf, withInvoiceStyle } from '../templates/template-entries.ts';
import { keepTemplates } from '../templates/use-template-editor.ts';
import { LogoField } from './image-fields.tsx';
import { SWATCHES } from './swatches.ts';
import './branding.css';

const DEFAULT_BRAND_COLOUR = '#D4273B';

/**
 * The style is not read from a setting of its own: the invoice entry names a template, and the
 * family of that design is the style. A template without a known design counts as "classic".
 */
function readBranding(settings: TenantSettings) {
  const invoice = entryOf(templatesOf(settings), 'invoice');
  return {
    brandColor: settings.brandColor || DEFAULT_BRAND_COLOUR,
    /** The design that invoices are printed in, which Document Templates may have changed. */
    invoiceStyle: designOf('invoice', invoice.template)?.family ?? 'classic',
    customDomain: settingText(settings, 'customDomain'),
    logoUrl: settingText(settings, 'logoUrl'),
  };
}

type Branding = ReturnType<typeof readBranding>;

/**
 * Compares with the values from before the edit so that untouched parts stay out of the result. If
 * only the colour changes, the logo is left out and the templates are not rewritten, which keeps
 * an invoice template chosen elsewhere.
 */
function writeBranding(
  { logoUrl, customDomain, ...look }: Branding,
  before: Branding,
  stored: TenantSettings,
): TenantSettings {
  // Spreading false adds nothing, so an unchanged part leaves no key behind. The template changes
  // come last and win over a key of the same name above them.
  return {
    ...look,
    customDomain: customDomain.trim(),
    ...(logoUrl !== before.logoUrl && { logoUrl }),
    ...(look.invoiceStyle !== before.invoiceStyle && withInvoiceStyle(stored, look.invoiceStyle)),
  };
}

/** A colour that was only tried must not stay on the page after the section is left. */
function restoreSavedColour(): void {
  // Clearing has to come before painting, or it could remove the colour just applied. It also
  // matters when no colour is saved: with the inline properties gone, the stylesheet's own values
  // take over.
  globalThis.__vexlaBrand = undefined;
  for (const property of ['--brand', '--brand-hue', '--on-brand'])
    document.documentElement.style.removeProperty(property);
  applyBrandColors(tenantSettings.data?.brandColor);
}

/**
 * Sets the tried colour under property names of its own, with a text colour worked out to be
 * readable on it. When safeImageUrl yields nothing for the logo, the first letter of the company
 * name takes its place.
 */
function BrandPreview({ brandColor, logoUrl }: Branding) {
  const logo = safeImageUrl(logoUrl);
  return (
    <div
      class="brand-preview"
      style={{ '--tried': brandColor, '--on-tried': readableTextColor(brandColor) }}
      aria-hidden="true"
    >
      {logo ? <img id="preview-logo" src={logo} alt="" /> : <span id="preview-logo">{companyName().charAt(0)}</span>}
      <strong id="preview-name" class="truncate">
        {companyName()}
      </strong>
      <span class="brand-preview-tab is-active">{lang('Invoices', 'Ankara')}</span>
      <span class="brand-preview-tab">{lang('Payments', 'Malipo')}</span>
    </div>
  );
}

export function View() {
  // The effect does nothing on arrival; it returns restoreSavedColour as its cleanup. The empty
  // list makes that run once, when the page is left, and not after each render while a colour is
  // being tried.
  useEffect(() => restoreSavedColour, []);
  return (
    <Screen
      narrow
      title={lang('Branding', 'Chapa')}
      description={lang(
        'Your look, across the app and the customer portal.',
        'Mwonekano wako, kwenye programu na portal ya wateja.',
      )}
    >
      <SettingsForm
        submitLabel={lang('Save branding', 'Hifadhi chapa')}
        read={readBranding}
        write={writeBranding}
        afresh
        onSaved={({ invoiceStyle }) => {
          // Brings what is kept outside the form into line after a save: the invoice style in
          // browser storage, and the templates, taken from the tenant settings and not from the
          // form's values.
          writeStored('vexla-invoice-style', invoiceStyle);
          keepTemplates(tenantSettings.data?.templateSettings);
        }}
        failure={lang('Failed to save branding.', 'Imeshindwa kuhifadhi chapa.')}
      >
        {({ fields, values }) => (
          <>
            <BrandPreview {...values} />
            <LogoField field={fields.logoUrl} label={lang('Logo', 'Nembo')} />
            <ColourField
              required
              id="custom-color"
              field={fields.brandColor}
              label={lang('Brand colour', 'Rangi ya chapa')}
              swatches={SWATCHES}
              onChange={applyBrandColors}
            />
            <TextField
              field={fields.customDomain}
              label={lang('Customer portal domain', 'Kikoa cha portal ya wateja')}
              placeholder="portal.example.co.tz"
            />
            <RadioField
              layout="cards"
              field={fields.invoiceStyle}
              label={lang('Invoice style', 'Mtindo wa ankara')}
              options={getTemplateOptions('invoice').map(({ family, name, description }) => ({
                value: family,
                label: name,
                sub: description,
              }))}
            />
          </>
        )}
      </SettingsForm>
    </Screen>
  );
}
